#pragma once
#include "game/core/enums/modes.h"

#include <optional>
#include <string>

// What the lobby, the battle and the change between them tell each other.
namespace game {

enum class FormSkipTargetType;

struct EnterToBattle { // on the stage that is current for this mode
    BattleModeEnum Mode;
};
struct BackToMenu {
    std::optional<FormSkipTargetType> Target; // where the player wants to go; none: where the mode began
};
struct LeadBackToLobby { // the battle cannot go on; told there
    std::string Message;
};
struct Rechallenge {}; // the same battle once more

struct LoadSceneResCompleteArgs { // what a scene fetches for itself is there
    std::string SceneAssetName;
    bool IsLoadSuccess;
};
struct LoadingFormUpdateProgressEventArgs {
    int Progress; // whole percent
};

enum class ShutdownType { None, Restart, Quit };
struct ShutdownRequest { // of the whole game
    ShutdownType Type;
};

}
