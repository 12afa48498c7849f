/*
 * Runs a game from start to end: the constructor opens the window and calls Begin, Loop measures
 * time and calls Frame, and the destructor closes what is still open. Frame feeds input to the
 * services, takes as many steps as the clock asks for, updates the interface and draws. Quit and
 * Restart only set m_NextAction; Frame acts on it at its end, when the services have finished
 * their work for the frame. A restart is End followed by Begin, in the same window.
 */
#include "engine/app/app.h"

#include "engine/app/entity.h"
#include "engine/app/forms.h"
#include "engine/app/scenes.h"
#include "engine/app/settings.h"
#include "engine/app/updates.h"
#include "engine/app/window_events.h"
#include "engine/base/asset_readers.h"
#include "engine/base/assets.h"
#include "engine/base/calendar.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/draw/context.h"
#include "engine/draw/drawing.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/sound/sounds.h"
#include "engine/trees/tree.h"
#include "engine/world/world.h"

#include <chrono>
#include <random>
#include <thread>

namespace engine {

namespace {
struct CurrentApp { // service with the running App, for TheApp()
    App* Value = nullptr;
};
}

App& TheApp()
{
    // Has comes first, because The would create the service if it did not exist.
    App* app = Has<CurrentApp>() ? The<CurrentApp>().Value : nullptr;
    if (!app) Fail("no App exists");
    return *app;
}

static constexpr const char *WindowWidth = "Setting.WindowWidth", *WindowHeight = "Setting.WindowHeight";

// Returns the size that the window had at the end of the last run; 0, 0: unknown.
static Vec2 LastWindowSize(const std::string& dataFolder)
{
    Settings settings; // not the service: Begin creates it, after the window has opened
    settings.SetFolder(dataFolder);
    return {settings.Get(WindowWidth, 0.0f), settings.Get(WindowHeight, 0.0f)};
}

App::App(RunOptions options) : m_Options(std::move(options)), m_IsDrawing(!m_Options.DrawsOnlySavedPictures)
{
    if (m_Options.HasWindow) {
        // One missing side replaces both: 400 by 0 gives the fitting size, not a width of 400.
        if (m_Options.Width == 0 || m_Options.Height == 0) {
            const Vec2 size = FittingWindowSize(LastWindowSize(m_Options.DataFolder));
            m_Options.Width = int(size.X);
            m_Options.Height = int(size.Y);
        }
        OpenWindow({.Title = m_Options.Title, .Width = m_Options.Width, .Height = m_Options.Height});
        Sounds::OpenDevice();
    }
    // Begin asks HasWindow, so the window has to be open by now.
    Begin();
}

App::~App()
{
    // m_IsOver is true after Frame has ended the run, also if Begin threw during the restart that
    // followed; End must not run a second time.
    if (!m_IsOver) End();
    if (!m_Options.HasWindow) return;
    Sounds::CloseDevice();
    CloseWindow();
}

Vec2 App::WindowSize() const { return engine::WindowSize(); }
bool App::HasWindow() const { return HasDisplay(); }

void App::Begin()
{
    m_NextAction = NextAction::Continue;
    m_ExitCode = 0;
    m_FrameRate = 60;
    ResetLogOnce();
    // Services are destroyed in reverse order, so services that others need until their end are created first.
    The<CurrentApp>().Value = this;
    The<Clock>();
    The<Events>();
    const uint64_t seed = m_Options.Seed ? *m_Options.Seed : std::random_device()();
    The<Random>().Seed(seed);
    // With the seed 7, Random starts from 7 and VisualRandom from 8. As they are two generators,
    // numbers drawn from one do not shift the sequence of the other.
    The<VisualRandom>().Seed(seed + 1);
    if (m_Options.Date)
        The<Calendar>().Set(*m_Options.Date);
    else if (HasWindow())
        The<Calendar>().SetTimeSource(MachineSeconds);
    for (const std::string& folder : m_Options.Content) The<Assets>().Mount(folder);
    if (HasWindow() && !m_Options.DrawsOnlySavedPictures) The<AssetReaders>();
    The<Settings>().SetFolder(m_Options.DataFolder);
    if (!m_Options.DataFolder.empty()) The<Updates>().SetFolder(m_Options.DataFolder, m_Options.Release);
    The<Timers>();
    The<Routines>();
    The<Tweens>();
    The<World>();
    The<Gui>();
    The<Input>().SetTouchHandler([](const Touch& touch) { return The<Gui>().HandleTouch(touch); });

    m_Scope = std::make_unique<Scope>();
    m_Procedures = std::make_unique<StateMachine<App>>(*this, *m_Scope);
    m_Procedures->SetPreviousStateKey("LastProcedureType");
    // Comes last, so that the game's setup finds the services above and the procedures in place.
    if (m_Options.Begin) m_Options.Begin(*this);
}

void App::End()
{
    // The scope, the forms and the entities end while the other services still exist, because
    // their closing code may use them.
    m_Scope->End();
    The<Forms>().End();
    The<Entities>().End();
    // Has to come before Save, or LastWindowSize would not find the size at the next start.
    if (const auto size = NormalWindowSize()) {
        The<Settings>().Set(WindowWidth, size->X);
        The<Settings>().Set(WindowHeight, size->Y);
    }
    The<Settings>().Save();
    // The state machine was given a reference to the scope, so it goes first.
    m_Procedures.reset();
    m_Scope.reset();
    EndServices();
}

void App::Quit(int exitCode)
{
    m_NextAction = NextAction::Quit;
    m_ExitCode = exitCode;
}

void App::Restart()
{
    // Quit wins in either order: it overwrites an earlier Restart, and a Restart after it is
    // ignored.
    if (m_NextAction == NextAction::Continue) m_NextAction = NextAction::Restart;
}

bool App::Frame(float realSeconds)
{
    if (m_IsOver) return false;
    Clock& clock = The<Clock>();
    clock.BeginFrame(realSeconds);
    const float elapsed = clock.RealElapsed();
    // After the player closes the window, the rest of this frame still runs, but the loop below
    // takes no more steps.
    if (HasWindow() && !FeedWindowEvents(The<Input>())) Quit();
    The<Input>().Frame(WindowSize());
    The<Events>().RunGameThreadCalls();
    The<Assets>().Frame();
    The<Scenes>().Frame();
    The<Forms>().OpenPending();
    // Outside a pause, Step shows them.
    if (clock.IsPaused()) The<Entities>().ShowPending();
    The<Events>().Deliver();
    The<World>().Frame(elapsed);
    The<Timers>().Frame();
    The<Tweens>().Frame();
    The<Routines>().Frame();

    // Read before the steps: if a step pauses the game, the machines have already been updated in
    // this frame.
    const bool wasPaused = clock.IsPaused();
    // A Quit or Restart during a step drops the remaining steps of the frame.
    while (m_NextAction == NextAction::Continue && clock.NextStep()) {
        Step();
        if (clock.IsStepDue()) The<Events>().Deliver(); // also deliver between two steps of the same frame
    }
    clock.EndSteps();
    if (wasPaused) The<Machines>().Update(0, elapsed); // in a pause, states are updated without game time

    The<Forms>().Update(clock.Elapsed(), elapsed);
    The<Gui>().Frame(elapsed);
    The<Sounds>().Frame(elapsed);
    Draw(); // also called without a display: it moves the cameras, and the game uses what they see
    if (HasWindow() && m_IsDrawing) ShowFrame();
    The<Routines>().EndFrame();
    The<World>().EndFrame();

    if (m_NextAction == NextAction::Continue) return true;
    const bool isRestart = m_NextAction == NextAction::Restart;
    The<Updates>().ReportNormalExit();
    End();
    m_IsOver = true; // stays true if Begin throws
    // Without a new Begin, which would reset it, m_ExitCode keeps the value for the caller.
    if (!isRestart) return false;
    Begin();
    m_IsOver = false;
    return true;
}

void App::Step()
{
    const float elapsed = The<Clock>().Elapsed(), real = The<Clock>().RealElapsed();
    The<Entities>().ShowPending();
    // Events that are waiting after the showing arrive before the machines and entities are
    // updated.
    The<Events>().Deliver();
    The<Machines>().Update(elapsed, real);
    The<World>().StepPhysics(elapsed);
    The<World>().Step(elapsed);
    The<Entities>().Update(elapsed, real);
    The<Trees>().Step();
    The<Timers>().Step();
    The<Routines>().Step();
    The<Tweens>().Step();
    The<Animators>().Step();
    The<World>().LateStep(elapsed);
}

void App::Draw()
{
    if (!m_IsDrawing) {
        The<Drawing>().Draw(false);
        return The<Gui>().CollectShapes(); // lets forms request the assets that they show
    }
    const Color ground{0.08f, 0.11f, 0.16f, 1};
    Clear(&ground);
    The<Drawing>().Draw();
    The<Gui>().Draw();
}

bool App::SavePicture(const std::string& file)
{
    if (!HasWindow()) return false;
    const bool was = std::exchange(m_IsDrawing, true);
    if (!was) The<Assets>().Frame(); // finish loading the assets that the last, undrawn frame requested
    Draw();
    m_IsDrawing = was;
    return SavePng(ReadPicture(), file);
}

void App::Loop()
{
    using namespace std::chrono;
    auto last = steady_clock::now(), next = last;
    for (float elapsed = 0; Frame(elapsed);) {
        // Starts both times anew, so that the minimized time counts neither as elapsed nor as
        // delay.
        if (HasWindow() && WaitWhileMinimized()) last = next = steady_clock::now();
        // 60 frames per second give 16,666,666 ns; max prevents a division by zero.
        const nanoseconds period(1'000'000'000 / std::max(m_FrameRate, 1));
        next += period; // fixed times, so that delays of single frames do not add up
        std::this_thread::sleep_until(next);
        const auto now = steady_clock::now();
        // With a period of 16 ms, a frame that is 10 ms late leaves 6 ms for the next one; after
        // one that is 40 ms late, the schedule starts again from now.
        if (now > next + period) next = now; // more than a frame late: do not catch up
        elapsed = duration<float>(now - last).count();
        last = now;
    }
}

}
