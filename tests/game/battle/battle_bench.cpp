#include "engine/base/fields.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/core/test_component.h"
#include "game/data/rows/battles.h"
#include "game/data/tables.h"
#include "game/dev/player.h"
#include "game/dev/self_play.h"
#include "game/run/procedures.h"
#include "tests/allocations.h"
#include "tests/game/data/put_rows.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <malloc.h>

namespace {

// Runs the program without a display: from the start to the lobby, through a stage with its boss, and back.
void WholeBattle(benchmark::State& state)
{
    double played = 0, took = 0;
    for (auto _ : state) {
        const auto since = std::chrono::steady_clock::now();
        double seconds = 0;
        if (game::PlayBattle(game::Headless(), int(state.range(0)), {}, &seconds) != 0)
            return state.SkipWithError("the battle did not end");
        played += seconds;
        took += std::chrono::duration<double>(std::chrono::steady_clock::now() - since).count();
    }
    state.counters["times real time"] = played / took;
}
BENCHMARK(WholeBattle)->Arg(1011)->Arg(1051)->Unit(benchmark::kMillisecond)->Iterations(3);
// Battles of the daily missions. They must run at least a third as fast as the battles of chapters.
BENCHMARK(WholeBattle)
    ->Name("Battle/missions")
    ->Arg(100001)
    ->Arg(200001)
    ->Arg(300001)
    ->Arg(400001)
    ->Arg(500001)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1);

// Starts stage 1-1 with other waves, without a display and with invincible heroes. `columns`: values of the battle's
// row, beginning with the column NaturalRefresh.
struct WaveBattle : game::Player {
    explicit WaveBattle(const std::string& columns) : Player(game::Headless())
    {
        using namespace game;
        WaitForLobby();
        DRBattleBase row;
        engine::ReadTextRow("\t1\t\t" + columns, row);
        Edit(GetDRBattleBase(1)) = row;
        The<Test::TestComponent>().IsRoleInvincible = true;
        EnterStage(1011);
        WaitFor("the battle", [this] { return App->Procedures().IsIn<ProcedureBattle>(); });
    }
};

// Measures a frame of the escape from the town with 300 attackers, including the search for the path to the end of
// the road and the arrows at the edge of the screen. Must take less than 3 ms.
void Runaway(benchmark::State& state)
{
    using namespace game;
    Player player(Headless());
    player.WaitForLobby();
    auto& row = Edit(GetDRBattleBaseRunaway(400001));
    row.TriggerRefresh = {{"S1", std::to_string(state.range(0)), "5"}};
    The<Test::TestComponent>().IsRoleInvincible = The<Test::TestComponent>().RoleStopFire = true;
    EnterStage(400001);
    const auto enemies = [] { return The<BattleManager>().BattleEnemyManager().GetActivatedEnemyNumber(); };
    for (int frame = 0; !The<BattleManager>().GetMainRole() || enemies() < int(state.range(0)); ++frame) {
        ActInBattle(frame);
        player.Frame();
    }
    for (auto _ : state) player.Frame();
    state.counters["enemies"] = double(enemies());
}
BENCHMARK(Runaway)->Name("Battle/a step of the runaway")->Arg(300)->Unit(benchmark::kMillisecond)->Iterations(600);

// Endless waves: the time and memory that a long battle needs.
void LongBattle(benchmark::State& state)
{
    using namespace game;
    std::string waves = "[6,0,0,0,0,0,0]", zombies = "[1101,100]", elites = "[3101,100]";
    for (int i = 0; i < 1000; ++i) {
        waves += i < 9 ? "[80,8,4,0,1,0,0]" : "[19,1,12,0,3,0,0]"; // nine crowded waves, then smaller ones
        zombies += "*[1101,50][1102,30][1103,20]";
        elites += "*[3101,100]";
    }
    WaveBattle battle(waves + "\t" + zombies + "\t" + elites + "\t0\t\t");
    int64_t stepsWithoutAllocations = 0; // steps that allocated no memory
    const auto minutes = [&](int count) {
        for (int i = 0; i < count * 3600; ++i) {
            const int64_t before = Allocations();
            battle.Frame();
            stepsWithoutAllocations += Allocations() == before;
        }
        return double(mallinfo2().uordblks) / 1e6;
    };
    for (auto _ : state) {
        const int third = int(state.range(0)) / 3;
        state.counters["MB after a third"] = minutes(third);
        const int64_t before = Allocations();
        stepsWithoutAllocations = 0;
        const int killedBefore = The<BattleManager>().BattleEnemyManager().KillNumber();
        state.counters["MB at the end"] = minutes(2 * third);
        state.counters["allocations a step"] = double(Allocations() - before) / (2 * third * 3600);
        state.counters["% of steps without allocations"] =
            100. * double(stepsWithoutAllocations) / (2 * third * 3600);
        state.counters["kills per minute"] =
            double(The<BattleManager>().BattleEnemyManager().KillNumber() - killedBefore) / (2 * third);
    }
    if (The<BattleManager>().IsBattleFinish()) state.SkipWithError("the battle ended too early");
}
BENCHMARK(LongBattle)->Name("Battle/minutes")->Arg(60)->Unit(benchmark::kSecond)->Iterations(1);

}
