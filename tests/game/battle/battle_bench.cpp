#include "game/core/game_entry.h"
#include "game/core/self_play.h"

#include <benchmark/benchmark.h>
#include <chrono>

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
        run.Begin = game::GameEntry::Begin;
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

}
