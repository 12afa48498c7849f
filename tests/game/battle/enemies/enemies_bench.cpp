#include "game/battle/enemies/skill_enemy.h"
#include "tests/allocations.h"
#include "tests/game/battle/enemies/enemy_field.h"

#include <benchmark/benchmark.h>

using namespace enemy_arena;

namespace {

enum CrowdKind { Everything, Trees, Mixed };

std::vector<int> Crowd(CrowdKind kind)
{
    std::vector<int> all;
    for (int i = 0; i < (kind == Mixed ? 240 : 300); ++i) all.push_back(1101 + i % 3);
    if (kind != Mixed) return all;
    for (int i = 0; i < 50; ++i) all.push_back(2101 + i % 10);
    for (int i = 0; i < 9; ++i) all.push_back(3101 + i);
    all.push_back(4107); // this boss calls no other enemies
    return all;
}

// 300 enemies attack five heroes, with behaviour trees, clips, agents and contacts. Everything: a whole step with
// zombies only. Trees: only their trees. Mixed: a whole step with 50 special enemies, nine elites and a boss among
// them.
void CrowdAttacks(benchmark::State& state)
{
    {
        EnemyField field;
        const auto kind = CrowdKind(state.range(0));
        for (int i = 0; i < 5; ++i) field.Hero({float(i) * 1.5f - 3, 0, 0}).Hits.reserve(10000);
        int i = 0;
        for (const int id : Crowd(kind)) {
            Enemy& enemy =
                field.Show(id, engine::Euler(0, float(i) * 37, 0) * engine::Vec3{0, 0, 15 + float(i % 20)});
            field.SetHealth(enemy);
            if (auto* boss = dynamic_cast<SkillEnemy*>(&enemy); boss && id > 4000) {
                boss->IsShow = true;
                boss->ShowRenderer(true);
            }
            ++i;
        }
        EnemyField::Wait(kind == Mixed ? 70 : 10); // long enough for each enemy to use every skill twice
        const int64_t before = Allocations();
        int64_t steps = 0;
        for (auto _ : state) {
            if (kind != Trees) {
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
BENCHMARK(CrowdAttacks)->Arg(Everything)->Arg(Trees)->Arg(Mixed)->Unit(benchmark::kMicrosecond)->Iterations(600);

}
