#include "engine/app/app.h"
#include "engine/app/forms.h"
#include "engine/app/scenes.h"
#include "game/core/form_ids.h"
#include "game/dev/follow_guide.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/reward_utility.h"
#include "game/run/procedures.h"

#include <benchmark/benchmark.h>

#include <chrono>

using namespace game;
using engine::The;

namespace {

engine::RunOptions InMemory()
{
    engine::RunOptions run;
    run.HasWindow = false;
    run.Content = {"build/assets"};
    run.Begin = BeginUnguided;
    return run;
}

bool IsLobbyOpen(engine::App& app)
{
    return app.Procedures().Is<ProcedureMenu>() && The<engine::Forms>().Find(UIFormId::MenuForm);
}

void GrantOfTwentyEntries(benchmark::State& state)
{
    engine::App app(InMemory());
    while (!IsLobbyOpen(app)) app.Frame(1 / 60.f);
    std::vector<VOUIItemInfo> offered;
    for (int i = 0; i < 20; ++i)
        offered.push_back(RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(i % 2 ? 1001 : 2001, 10 + i)));
    for (auto _ : state) benchmark::DoNotOptimize(RewardUtility::Grant(offered, "benchmark"));
}

void UnlockCheck(benchmark::State& state)
{
    engine::App app(InMemory());
    while (!IsLobbyOpen(app)) app.Frame(1 / 60.f);
    for (auto _ : state) The<FunctionUnlockManager>().FunctionUnlockCheck();
}

// From the loaded scene to the first frame with buttons.
void LobbyEntry(benchmark::State& state)
{
    for (auto _ : state) {
        engine::App app(InMemory());
        while (The<engine::Scenes>().Loaded().empty()) app.Frame(1 / 60.f);
        const auto since = std::chrono::steady_clock::now();
        while (!IsLobbyOpen(app)) app.Frame(1 / 60.f);
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - since).count());
    }
}

BENCHMARK(GrantOfTwentyEntries)->Unit(benchmark::kMicrosecond);
BENCHMARK(UnlockCheck)->Unit(benchmark::kMicrosecond);
BENCHMARK(LobbyEntry)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

}
