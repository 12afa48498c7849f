/*
 * Holds a group of enemies on one target by setting that target again every 0.1 s, except on
 * enemies with IsCharm set. Add enrols an enemy and gives it the buffs; the destructor takes both
 * away again.
 */
#include "game/battle/combat/taunt.h"

#include "game/battle/enemies/enemy.h"
#include "game/battle/queries.h"

#include <algorithm>

namespace game {

Taunt::Taunt(engine::SceneObject& target, std::span<const int> buffs)
    : m_Target(&target), m_Buffs(buffs.begin(), buffs.end())
{
    // Another taunt or a corpse may attract an enemy later and release it while this taunt continues.
    m_Scope.Every(0.1f, [this] {
        for (const Ref<Enemy>& enemy : m_Enemies) {
            if (enemy && !enemy->IsCharm) enemy->RidiculeEnemy(m_Target.Get());
        }
    });
}

void Taunt::Add(Enemy& enemy)
{
    const auto isSame = [&enemy](const Ref<Enemy>& other) { return other.Get() == &enemy; };
    if (!m_Target || IsBattleFinish() || std::any_of(m_Enemies.begin(), m_Enemies.end(), isSame)) return;
    enemy.RidiculeEnemy(m_Target.Get());
    for (const int buff : m_Buffs) enemy.AddBuff(&enemy, buff);
    m_Enemies.emplace_back(&enemy);
}

Taunt::~Taunt()
{
    for (const Ref<Enemy>& enemy : m_Enemies) {
        if (!enemy) continue;
        // An enemy that meanwhile follows another target keeps it; only a hold on this target is
        // released.
        if (enemy->CharmObject.Get() == m_Target.Get()) enemy->RidiculeEnemy(nullptr);
        for (const int buff : m_Buffs) enemy->RemoveBuff(buff);
    }
}

}
