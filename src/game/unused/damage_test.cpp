/*
 * Fills a scene with test enemies on request: OnCall answers the one operation it knows by
 * building pooled enemy data and showing it.
 */
#include "game/unused/damage_test.h"

#include "game/battle/enemies/normal_enemy.h"
#include "game/core/engine_names.h"

namespace game {

void DamageTest::SpawnEnemy()
{
    constexpr int Shambler = 1101;
    for (int i = 0; i < 4; ++i) {
        const auto zombie = engine::MakePooled<EnemyData>(Shambler);
        zombie->Name = "Enemy";
        // The four stand 0, 1, 2 and 3 units behind the origin.
        zombie->Position = engine::Forward * -float(i);
        zombie->Scale = {4, 4, 4};
        The<engine::Entities>().Show<NormalEnemy>(zombie);
    }
}

bool DamageTest::OnCall(engine::Name operation, const engine::CallValues&)
{
    if (operation != engine::Name("SpawnEnemy")) return false;
    SpawnEnemy();
    return true;
}

}
