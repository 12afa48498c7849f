#include "engine/base/random.h"
#include "engine/sound/sounds.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/core/test_component.h"
#include "tests/allocations.h"
#include "tests/game/battle/hero_field.h"

#include <benchmark/benchmark.h>

using namespace hero_field;

namespace {

constexpr int Costliest[] = {1008, 1004, 1002, 1019, 1009, 1010, 1007}; // ids of the heroes with the most CPU time

// One step of seven heroes among 300 zombies that cannot die. Argument 200: always 200 shots in the air, and all
// skills. Argument 0: no shots; aiming, searching and walking must not allocate memory.
void HeroesAgainstACrowd(benchmark::State& state)
{
    {
        HeroField field;
        const int max = int(state.range(0));
        std::vector<RoleBase*> heroes;
        for (int i = 0; i < 7; ++i)
            // At level 1 the heroes have no skills.
            heroes.push_back(&field.Hero(Costliest[i], {float(i) - 3, 0, 0}, max == 0 ? 1 : 100));
        The<game::Test::TestComponent>().IsRoleInvincible = true;
        The<game::Test::TestComponent>().RoleStopFire = max == 0;
        std::vector<Enemy*> crowd;
        for (int i = 0; i < 300; ++i) {
            const Vec3 position = engine::Euler(0, float(i) * 37, 0) * Vec3{0, 0, 12 + float(i % 20)};
            HeroField::SetHealth(*crowd.emplace_back(&field.Show(1101 + i % 3, position)), 1e9f);
        }
        The<BattleManager>().BattleEnemyManager().ActivationEnemyAll();
        int64_t fired = 0;
        const auto step = [&] {
            for (int shots = int(HeroField::Shots().size()); shots < max; ++shots, ++fired) {
                auto shot = engine::MakePooled<BulletNormalData>(100101);
                shot->Position = Vec3{0, 1, 0};
                shot->Angle = The<engine::VisualRandom>().Float(0, 360);
                shot->Speed = 0.4f;
                shot->LifeTime = 2;
                shot->PenetrateNumber = 3;
                shot->TargetMask = Constant::Layer::MonsterLayerMask;
                shot->Damage = HeroField::NewHit(1, DamageType::NORMAL, heroes[0]);
                The<engine::Entities>().Show<BulletEntity>(shot);
            }
            HeroField::Step();
            The<engine::Sounds>().Frame(1 / 60.f); // removes sounds that have ended
        };
        for (int i = 0; i < 7200; ++i) step(); // two minutes, in which each hero casts every skill
        const int64_t before = Allocations();
        int64_t steps = 0;
        fired = 0;
        for (auto _ : state) {
            step();
            ++steps;
        }
        state.counters["allocations a step"] = double(Allocations() - before) / double(steps);
        // The number of shots varies from 65 to 130. Compare only runs with similar numbers.
        state.counters["new shots a step"] = double(fired) / double(steps);
        state.counters["enemies"] = double(The<BattleManager>().BattleEnemyManager().GetActivatedEnemyNumber());
    }
    engine::EndServices();
}
BENCHMARK(HeroesAgainstACrowd)
    ->Name("Budget/step with 300 zombies, seven heroes and so many shots, at most 1.7 ms")
    ->Arg(200)
    ->Arg(0)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600);

}
