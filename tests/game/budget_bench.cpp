#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/base/clock.h"
#include "engine/draw/drawing.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/core/launch_page.h"
#include "game/core/loading_page.h"
#include "game/core/scene_events.h"
#include "game/core/test_component.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/dev/player.h"
#include "game/dev/press.h"
#include "game/dev/sample_player.h"
#include "game/dev/self_play.h"
#include "game/lobby/chapter_manager.h"
#include "game/run/procedures.h"
#include "tests/game/data/put_rows.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <epoxy/gl.h>
#include <malloc.h>
#include <thread>

// Limits for time and memory on the player's machine. Each benchmark has its limit in its name. `./run budget`
// runs all whose name begins with "Budget".
namespace {

using namespace game;

double Seconds(const std::function<void()>& work)
{
    const auto since = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - since).count();
}

// A battle in stage 1-1 with many enemies and invincible heroes.
struct CrowdedBattle : Player {
    explicit CrowdedBattle(bool hasPicture = false)
        : Player(hasPicture ? WithPictures(Headless(), 720, 1440) : Headless())
    {
        WaitForLobby();
        DRBattleBase row;
        engine::ReadTextRow(
            "\t1\t\t[80,4,0,0,0,0,0][80,4,1,0,0,0,0]\t[1101,50][1102,50]*[1103,100]\t[3101,100]*[3101,"
            "100]\t0\t\t",
            row);
        Edit(GetDRBattleBase(1)) = row;
        auto& test = The<Test::TestComponent>();
        test.IsRoleInvincible = test.RoleStopFire = true;
        ToStage(1011);
        Run(30);
    }
    static double Enemies() { return The<BattleManager>().BattleEnemyManager().GetActivatedEnemyNumber(); }
};

// Measures the part of a frame outside the game's steps: HUD, arrows at the edge of the screen, red dots, saves. To
// separate this part, compares frames that contain one step with frames that contain two.
void RestOfAFrame(benchmark::State& state)
{
    CrowdedBattle battle;
    double one = 0, two = 0;
    int frames = 0;
    for (auto _ : state) {
        one += Seconds([&] { battle.Frame(); });
        two += Seconds([&] { battle.App->Frame(2 / 60.f); });
        ++frames;
    }
    state.counters["ms"] = (2 * one - two) / frames * 1000;
    state.counters["ms a step"] = (two - one) / frames * 1000;
    state.counters["enemies"] = CrowdedBattle::Enemies();
}
BENCHMARK(RestOfAFrame)->Name("Budget/frame beside its step, at most 0.2 ms")->Iterations(1200);

// Skips the work of the graphics card, so that only the time of the game's main thread is measured.
void WithoutCard()
{
    epoxy_glDrawArrays = [](GLenum, GLint, GLsizei) {};
    epoxy_glDrawArraysInstanced = [](GLenum, GLint, GLsizei, GLsizei) {};
    epoxy_glDrawElements = [](GLenum, GLsizei, GLenum, const void*) {};
    epoxy_glDrawElementsInstanced = [](GLenum, GLsizei, GLenum, const void*, GLsizei) {};
    epoxy_glClear = [](GLbitfield) {};
    epoxy_glBlitFramebuffer = [](GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLint, GLbitfield, GLenum) {};
}

// Collects, sorts and submits everything to draw.
void DrawingAFrame(benchmark::State& state)
{
    WithoutCard();
    CrowdedBattle battle(true);
    if (!battle.App->HasWindow()) return state.SkipWithError("no graphics driver");
    for (auto _ : state) The<engine::Drawing>().Draw();
    state.counters["enemies"] = CrowdedBattle::Enemies();
    state.counters["calls"] = benchmark::Counter(engine::DrawCalls(), benchmark::Counter::kAvgIterations);
}
BENCHMARK(DrawingAFrame)->Name("Budget/drawing, at most 1 ms")->Unit(benchmark::kMillisecond)->Iterations(600);

void StartOfAnOldPlayer(benchmark::State& state)
{
    Player player;
    WriteSamplePlayer("content/samples/player", player.Folder());
    for (auto _ : state) {
        player.App = nullptr;
        player.Start(Headless());
        player.WaitForLobby();
    }
}
BENCHMARK(StartOfAnOldPlayer)->Name("Budget/start to the lobby, at most 200 ms")->Unit(benchmark::kMillisecond);

// A player at 60 frames per second who remembers the longest frame of each part of the game. Ignores frames behind
// a loading page, where players cannot do anything.
struct TimedPlayer : Player {
    std::vector<std::pair<double, std::string>> Longest; // milliseconds and name of the part, the current part last

    void Begin(const std::string& part) { Longest.emplace_back(0, part); }
    bool Frame() override
    {
        const bool isFight = App->Procedures().IsIn<ProcedureBattle>();
        if (isFight) ActInBattle(++m_Frame);
        const bool isCovered = The<LaunchPageComponent>().IsShown() || The<LoadingPageComponent>().IsShown();
        bool isRunning = true;
        const double seconds = Seconds([&] { isRunning = Player::Frame(); });
        if (!isCovered) Longest.back().first = std::max(Longest.back().first, seconds * 1000);
        // Outside of battles, threads need real time to load assets.
        if (!isFight) std::this_thread::sleep_for(std::chrono::duration<double>(1 / 60. - seconds));
        return isRunning;
    }

private:
    int m_Frame = 0;
};

// Measures the frames from the start through stage 1-5 and its victory page back to the lobby, and those in which a
// page opens for the first time. The label names the longest frames.
void LongestFrames(benchmark::State& state)
{
    WithoutCard();
    TimedPlayer player;
    player.Timeout = 600;
    WriteSamplePlayer("content/samples/player", player.Folder());
    engine::RunOptions options = WithPictures(Headless(), 720, 1440);
    options.DrawsOnlySavedPictures = false;
    player.Start(options);
    if (!player.App->HasWindow()) return state.SkipWithError("no graphics driver");
    auto& forms = The<engine::Forms>();
    for (auto _ : state) {
        player.Begin("the start");
        player.WaitForLobby();
        player.ClearLobby();
        player.Begin("stage 1-5");
        The<Test::TestComponent>().IsRoleInvincible = true;
        player.ToStage(1051);
        player.WaitFor("the end", [] { return The<BattleManager>().IsBattleFinish(); });
        player.Begin("the victory page");
        player.WaitForForm(UIFormId::FinishForm);
        player.Run(5);
        player.Begin("the way back");
        player.WaitFor("the lobby", [] {
            if (!IsLobbyOpen()) LeaveFinishForm();
            return IsLobbyOpen();
        });
        player.ClearLobby();
        for (const DRUIForm* row : engine::Rows<DRUIForm>().All()) {
            const auto id = UIFormId(row->Id);
            if (!forms.Has(id) || forms.Find(id)) continue;
            player.Begin(row->AssetName);
            forms.Open(id, forms.Sample(id));
            player.Run(1);
            forms.Close(id);
        }
    }
    std::sort(player.Longest.rbegin(), player.Longest.rend());
    state.counters["ms"] = player.Longest.front().first;
    std::string label;
    for (size_t i = 0; i < 5; ++i)
        label +=
            engine::Format("{0}{1}: {2} ms", i ? ", " : "", player.Longest[i].second, int(player.Longest[i].first));
    state.SetLabel(label);
}
BENCHMARK(LongestFrames)->Name("Budget/longest frame, at most 33 ms")->Unit(benchmark::kSecond)->Iterations(1);

// Plays all stages twice and measures memory in the lobby. New stages load pictures and sounds that stay in memory.
// Stages that are played again must add nothing, else memory would grow for ever.
void AllStagesTwice(benchmark::State& state)
{
    Player player(Headless());
    const auto runUntil = [&](const std::function<bool()>& condition) {
        for (int frame = 1; !condition(); ++frame) {
            player.Frame();
            ActInBattle(frame);
            if (frame % 30 == 0 && player.App->Procedures().IsIn<ProcedureBattle>()) LeaveFinishForm();
            if (frame > 60 * 600) return state.SkipWithError("it does not go on");
        }
    };
    const auto megabytes = [] {
        malloc_trim(0);
        const auto memory = mallinfo2();
        return double(memory.uordblks + memory.hblkhd) / 1e6;
    };
    const auto& clock = The<engine::Clock>();
    runUntil(IsLobbyOpen);
    const auto playAll = [&] {
        for (const int stage : AllStages()) {
            if (state.error_occurred()) break;
            EnterStage(stage);
            runUntil([&] { return player.App->Procedures().IsIn<ProcedureBattle>(); });
            // game seconds: stage 1-1 starts again if it is not won by then
            const double until = clock.GameTime() + 90;
            runUntil([&] { return clock.GameTime() > until || The<BattleManager>().IsBattleFinish(); });
            if (!The<BattleManager>().IsBattleFinish()) Fire(BackToMenu{});
            runUntil(IsLobbyOpen);
            player.ClearLobby();
        }
        return megabytes();
    };
    for (auto _ : state) {
        const double once = playAll();
        state.counters["MB"] = once;
        state.counters["MB more"] = playAll() - once;
    }
    state.counters["minutes"] = clock.GameTime() / 60;
}
BENCHMARK(AllStagesTwice)
    ->Name("Budget/all stages, at most 70 MB; played again, at most 1 MB more")
    ->Unit(benchmark::kSecond)
    ->Iterations(1);

}
