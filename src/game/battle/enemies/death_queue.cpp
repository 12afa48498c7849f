/*
 * Runs postponed death effects in the battle's update, and lets a corpse draw zombies to itself in
 * timed searches until its quota is used up.
 */
#include "game/battle/enemies/death_queue.h"

#include "game/battle/combat/areas.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/constants.h"

namespace game {

void BoomDeathEffectManager::Update()
{
    // The exchange empties the queue first, so a death added by showDeath waits for the next
    // update and cannot disturb this loop.
    for (const EnemyDeathData& death : std::exchange(m_EnemyDataList, {})) {
        if (death.enemy) death.showDeath();
    }
}

void Corpse::Fields(engine::Archive& a)
{
    a("CharmRadius", CharmRadius)("charm_cd", charm_cd)("charm_max_cd", charm_max_cd);
    a("charm_max_number", charm_max_number);
}

void Corpse::OnStep(float elapsed)
{
    // With a used-up quota, the timer stops as well.
    if (charm_max_number < 1 || (charm_cd -= elapsed) >= 0) return;
    charm_cd = charm_max_cd;
    const Sphere around{Object().Position(), float(CharmRadius)};
    for (TargetableObject* target : FindTargets(around, Constant::Layer::MonsterLayerMask)) {
        auto* enemy = dynamic_cast<Enemy*>(target);
        if (!enemy || charm_max_number < 1 || engine::Contains(m_Attracted, engine::Ref(enemy))) continue;
        --charm_max_number;
        m_Attracted.emplace_back(enemy);
        enemy->CharmEnemy(&Object());
        // The corpse stops attracting the zombie after this time, because a zombie that stays here could block the
        // victory.
        m_Scope.After(AttractionSeconds, [this, drawn = engine::Ref(enemy)] {
            // Another object may have charmed the zombie meanwhile; that attraction must continue.
            if (drawn && drawn->CharmObject == &Object()) drawn->RidiculeEnemy(nullptr);
        });
    }
}

}
