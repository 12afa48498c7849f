#include "tests/allocations.h"
#include "tests/game/battle/enemies/enemy_field.h"

#include <benchmark/benchmark.h>

using namespace enemy_arena;

namespace {

// 300 zombies close in on five heroes, with their trees, clips, agents and contacts. Which part is timed: all, or the
// trees alone.
void CrowdAttacks(benchmark::State& state)
{
    {
        EnemyField field;
        for (int i = 0; i < 5; ++i) field.Hero({float(i) * 1.5f - 3, 0, 0}).Hits.reserve(10000);
        for (int i = 0; i < 300; ++i)
            field.Show(1101 + i % 3, engine::Euler(0, float(i) * 37, 0) * engine::Vec3{0, 0, 15 + float(i % 20)});
        EnemyField::Wait(3);
        const int64_t before = Allocations();
        int64_t steps = 0;
        for (auto _ : state) {
            if (state.range(0) == 0) {
                EnemyField::Step();
            } else {
                state.PauseTiming();
                EnemyField::Step();
                state.ResumeTiming();
                The<engine::Trees>().Step();
            }
            ++steps;
        }
        state.counters["allocations a step"] = double(Allocations() - before) / double(steps);
    }
    engine::EndServices();
}
BENCHMARK(CrowdAttacks)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->Iterations(600);

}
