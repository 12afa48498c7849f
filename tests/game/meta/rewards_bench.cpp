/*
 * Measures three costs of the lobby: granting a list of rewards, checking unlocks and entering the
 * lobby. Each benchmark uses a headless player. The first two reach the lobby before their timed
 * loop, so the start of the game is not counted.
 */
#include "engine/app/scenes.h"
#include "game/dev/player.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/reward_utility.h"

#include <benchmark/benchmark.h>

#include <chrono>

using namespace game;
using engine::The;

namespace {

void GrantOfTwentyEntries(benchmark::State& state)
{
    Player player(Headless());
    player.ToLobby();
    std::vector<VOUIItemInfo> offered;
    for (int i = 0; i < 20; ++i)
        offered.push_back(RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(i % 2 ? 1001 : 2001, 10 + i)));
    // All iterations grant to the same player, so the amounts in the bag keep growing.
    for (auto _ : state) benchmark::DoNotOptimize(RewardUtility::Grant(offered, "benchmark"));
}

void UnlockCheck(benchmark::State& state)
{
    Player player(Headless());
    player.ToLobby();
    for (auto _ : state) The<FunctionUnlockManager>().FunctionUnlockCheck();
}

// Time from the loaded scene to the first frame with the lobby's buttons.
void LobbyEntry(benchmark::State& state)
{
    for (auto _ : state) {
        Player player(Headless());
        while (The<engine::Scenes>().Loaded().empty()) player.Frame();
        const auto since = std::chrono::steady_clock::now();
        player.WaitForForm(UIFormId::MenuForm);
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - since).count());
    }
}

BENCHMARK(GrantOfTwentyEntries)->Unit(benchmark::kMicrosecond);
BENCHMARK(UnlockCheck)->Unit(benchmark::kMicrosecond);
// Manual time leaves out the creation of the player, which happens inside the loop.
BENCHMARK(LobbyEntry)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

}
