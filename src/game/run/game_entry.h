#pragma once
#include "game/core/scene_events.h"

namespace engine {
class App;
}

namespace game {

// Starts and ends the game.
struct GameEntry {
    static void Begin(engine::App& app); // starts the game; to be used as RunOptions::Begin
    static void Register();              // registers the classes that scenes and forms use; needs no running game
    static void Shutdown(ShutdownType shutdownType); // quits or restarts the game after the current frame

private:
    struct GameEvents;
};

}
