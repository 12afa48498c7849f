#include "engine/app/app.h"
#include "engine/base/clock.h"
#include "engine/base/fields.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/core/scene_events.h"
#include "game/core/test_component.h"
#include "game/data/rows/battles.h"
#include "game/data/tables.h"
#include "game/dev/follow_guide.h"
#include "game/dev/self_play.h"
#include "game/lobby/chapter_manager.h"
#include "game/run/procedures.h"
#include "tests/allocations.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <malloc.h>

namespace {

// From the start to the lobby, through a stage with its boss and back, without a display.
void WholeBattle(benchmark::State& state)
{
    double played = 0, took = 0;
    for (auto _ : state) {
        engine::RunOptions run;
        run.HasWindow = false;
        run.Seed = 1;
        run.Content = {"build/assets"};
        run.Begin = game::BeginUnguided;
        const auto since = std::chrono::steady_clock::now();
        double seconds = 0;
        if (game::PlayBattle(run, int(state.range(0)), {}, &seconds) != 0)
            return state.SkipWithError("it did not end");
        played += seconds;
        took += std::chrono::duration<double>(std::chrono::steady_clock::now() - since).count();
    }
    state.counters["times real time"] = played / took;
}
BENCHMARK(WholeBattle)->Arg(1011)->Arg(1051)->Unit(benchmark::kMillisecond)->Iterations(3);

// Waves without an end against a hero who cannot fall: what it takes and keeps once it is under way.
void LongBattle(benchmark::State& state)
{
    using namespace game;
    engine::App app({.HasWindow = false, .Seed = 1, .Content = {"build/assets"}, .Begin = BeginUnguided});
    const auto runTo = [&](auto isThere) {
        while (!isThere()) app.Frame(1 / 60.f);
    };
    runTo([&] { return app.Procedures().Is<ProcedureMenu>(); });
    std::string waves = "[6,0,0,0,0,0,0]", zombies = "[1101,100]", elites = "[3101,100]";
    for (int i = 0; i < 1000; ++i) {
        waves += i < 9 ? "[80,8,4,0,1,0,0]" : "[19,1,12,0,3,0,0]"; // the fullest street first
        zombies += "*[1101,50][1102,30][1103,20]", elites += "*[3101,100]";
    }
    DRBattleBase row;
    engine::ReadTextRow("\t1\t\t" + waves + "\t" + zombies + "\t" + elites + "\t0\t\t", row);
    const_cast<DRBattleBase&>(GetDRBattleBase(1)) = row;
    The<Test::TestComponent>().IsRoleInvincible = true;
    The<ChapterManager>().SetCurrentStage(1011);
    Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    runTo([&] { return app.Procedures().Is<ProcedureBattle>(); });

    int64_t frugal = 0; // steps that took no memory at all
    const auto minutes = [&](int count) {
        for (int i = 0; i < count * 3600; ++i) {
            const int64_t before = Allocations();
            app.Frame(1 / 60.f);
            frugal += Allocations() == before;
        }
        return double(mallinfo2().uordblks) / 1e6;
    };
    for (auto _ : state) {
        const int third = int(state.range(0)) / 3;
        state.counters["MB after a third"] = minutes(third);
        const int64_t before = Allocations();
        frugal = 0;
        const int fallen = The<BattleManager>().Battle().BattleEnemyManager().KillNumber();
        state.counters["MB at the end"] = minutes(2 * third);
        state.counters["allocations a step"] = double(Allocations() - before) / (2 * third * 3600);
        state.counters["steps without any %"] = 100. * double(frugal) / (2 * third * 3600);
        state.counters["fallen a minute"] =
            double(The<BattleManager>().Battle().BattleEnemyManager().KillNumber() - fallen) / (2 * third);
    }
    if (The<BattleManager>().IsBattleFinish()) state.SkipWithError("it came to an end");
}
BENCHMARK(LongBattle)->Name("Battle/minutes")->Arg(60)->Unit(benchmark::kSecond)->Iterations(1);

}
