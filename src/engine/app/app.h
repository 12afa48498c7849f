#pragma once
#include "engine/app/state.h"
#include "engine/base/date.h"
#include "engine/base/math.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace engine {

class App;

struct RunOptions {
    bool HasWindow = true;               // false: runs without display and sound
    bool DrawsOnlySavedPictures = false; // true: draws only for SavePicture
    int Width = 0, Height = 0; // pixels of the window; 0: as large as fits on the screen, width : height = 1 : 2
    std::string Title;
    std::string Release;          // version of the game; content updates that another version downloaded are ignored
    std::optional<uint64_t> Seed; // seed of the random numbers; nullopt: a random seed
    std::optional<DateTime> Date; // the game's date at the start; nullopt: the machine's date
    std::string DataFolder;       // folder of the player's files; "": settings stay in memory
    std::vector<std::string> Content; // folders or pack files; later ones replace files of earlier ones
    std::function<void(App&)> Begin;  // sets up the game, at the start and after each restart
};

// Runs the game: owns its window, its main loop and the state machine of its procedures. A run lasts until the game
// ends or restarts. All other parts of the game are services, see The<…>().
class App {
public:
    explicit App(RunOptions options);
    ~App();
    App(const App&) = delete;

    bool Frame(float realSeconds);    // false: the game has ended
    void Loop();                      // runs frames in real time until the game ends
    void Quit() { Quit(m_ExitCode); } // ends the game after the current frame
    void Quit(int exitCode);
    void Restart(); // after the current frame: begins a new run in the same window
    int ExitCode() const { return m_ExitCode; }
    void SetExitCode(int code) { m_ExitCode = code; } // exit code if the player closes the window from now on

    const RunOptions& Options() const { return m_Options; }
    StateMachine<App>& Procedures() { return *m_Procedures; }
    void SetFrameRate(int framesPerSecond) { m_FrameRate = framesPerSecond; }
    int FrameRate() const { return m_FrameRate; }
    Vec2 WindowSize() const; // size in pixels; 720 × 1440 without a window
    bool HasWindow() const;
    bool SavePicture(const std::string& file); // saves the current picture as PNG; false: no display, or not written
    static void Step();                        // one step of all services; some tests call it without an App

private:
    void Begin();
    void End();
    void Draw();

    RunOptions m_Options;
    std::unique_ptr<Scope> m_Scope; // ends when the game quits or restarts
    std::unique_ptr<StateMachine<App>> m_Procedures;
    enum class NextAction { Continue, Quit, Restart } m_NextAction = NextAction::Continue;
    int m_ExitCode = 0, m_FrameRate = 60;
    bool m_IsOver = false, m_IsDrawing;
};

App& TheApp(); // throws if no App exists

using Procedure = State<App>;

}
