#pragma once

namespace engine {
class App;
}

namespace game {

enum class ShutdownType { None, Restart, Quit };

// Puts a run of the game together, and ends it.
struct GameEntry {
    static void Begin(engine::App& app);             // for RunOptions::Begin
    static void Shutdown(ShutdownType shutdownType); // after this frame
};

}
