#pragma once
#include "game/core/scene_events.h"

namespace engine {
class App;
}

namespace game {

// Puts a run of the game together, and ends it.
struct GameEntry {
    static void Begin(engine::App& app);             // for RunOptions::Begin
    static void Register();                          // what scenes and forms are made of, without a game
    static void Shutdown(ShutdownType shutdownType); // after this frame

private:
    struct Hearing;
};

}
