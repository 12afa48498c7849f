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
    bool HasWindow = true;     // without one all goes on but pixels and sound
    bool IsStill = false;      // draws for SavePicture alone
    int Width = 0, Height = 0; // of the window; 0: as the screen allows, 1 : 2
    std::string Title;
    std::string Release;              // of the game: an update of its content serves only the one that fetched it
    std::optional<uint64_t> Seed;     // none: another one each time
    std::optional<DateTime> Date;     // none: the machine's
    std::string DataFolder;           // of the player's files; none: settings stay in memory
    std::vector<std::string> Content; // folders of packed content, later ones win
    std::function<void(App&)> Begin;  // the game puts itself together: at the start and after each restart
};

// One run of the game: its window, its frames and steps, its procedures. What takes part is reached by The<…>().
class App {
public:
    explicit App(RunOptions options);
    ~App();
    App(const App&) = delete;

    bool Frame(float realSeconds);    // false when the run is over
    void Loop();                      // frames with the machine's clock, until the run is over
    void Quit() { Quit(m_ExitCode); } // after the frame
    void Quit(int exitCode);
    void Restart(); // after the frame: a new run in the same window
    int ExitCode() const { return m_ExitCode; }
    void SetExitCode(int code) { m_ExitCode = code; } // of a run that somebody closes from now on

    const RunOptions& Options() const { return m_Options; }
    StateMachine<App>& Procedures() { return *m_Procedures; }
    void SetFrameRate(int framesPerSecond) { m_FrameRate = framesPerSecond; }
    int FrameRate() const { return m_FrameRate; }
    Vec2 WindowSize() const; // pixels; 720 × 1440 without a window
    bool HasWindow() const;
    bool SavePicture(const std::string& file); // of what is shown now; false without a display
    static void Step();                        // of all that takes part; tests without a run take it alone

private:
    void Begin();
    void End();
    void Draw();

    RunOptions m_Options;
    std::unique_ptr<Scope> m_Scope; // the run
    std::unique_ptr<StateMachine<App>> m_Procedures;
    enum class After { GoOn, Quit, Restart } m_After = After::GoOn;
    int m_ExitCode = 0, m_FrameRate = 60;
    bool m_IsOver = false, m_IsDrawing;
};

App& TheApp(); // the run that goes on; none: an error

using Procedure = State<App>;

}
