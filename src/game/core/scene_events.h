#pragma once
#include "game/core/enums/modes.h"

#include <optional>
#include <string>

// Events that start or leave battles, report the loading of a scene, or end the game.
namespace game {

enum class FormSkipTargetType;

struct EnterToBattle { // makes ProcedureMenu start the current stage of this mode
    BattleModeEnum Mode;
};
struct BackToMenu {
    // The page that the player wants to open; empty: the page from which the player started the battle.
    std::optional<FormSkipTargetType> Target;
};
struct BattleAborted { // returns to the lobby because the battle cannot continue; the lobby shows Message
    std::string Message;
};
struct Rechallenge {}; // starts the same battle again

struct LoadSceneResCompleteArgs { // the scene has loaded its additional objects
    std::string SceneAssetName;
    bool IsLoadSuccess;
};
struct LoadingFormUpdateProgressEventArgs {
    int Progress; // loading progress in percent, 0–100
};

enum class ShutdownType { None, Restart, Quit };
struct ShutdownRequest { // request to end or restart the whole game
    ShutdownType Type;
};

}
