#include "game/battle/combat/searches.h"

#include "game/battle/combat/areas.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/constants.h"

#include <algorithm>

namespace game {

namespace {
bool IsImportant(const Enemy& enemy) { return IsEliteOrBoss(enemy.GetEnemyData().EnemyType); }

int CountActive(Vec3 place, float radius)
{
    int count = 0;
    for (const TargetableObject* target : FindTargets(Ball{place, radius}, Constant::Layer::MonsterLayerMask))
        count += target->IsActive() && !target->IsDead();
    return count;
}
}

Enemies SkillUtility::FindEnemyListSortByDistance(Vec3 position, float radius, bool includeBoss, bool includeFrozen)
{
    const auto isNearer = [position](const Enemy* a, const Enemy* b) {
        return DistanceSquared(a->Object().Position(), position) < DistanceSquared(b->Object().Position(), position);
    };
    Enemies found;
    for (Enemy* enemy : The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(position, radius)) {
        if (!enemy->IsActive() || enemy->IsInvincible() || (!includeBoss && IsImportant(*enemy)) ||
            (!includeFrozen && enemy->Is(Held::Frozen)))
            continue;
        found.insert(std::upper_bound(found.begin(), found.end(), enemy, isNearer), enemy);
    }
    return found;
}

Enemy* SkillUtility::FindNearlyTargetEnemy(Vec3 position, float radius, bool includeBoss, bool includeFrozen)
{
    const auto found = FindEnemyListSortByDistance(position, radius, includeBoss, includeFrozen);
    return found.empty() ? nullptr : found.front();
}

Enemy* SkillUtility::FindBossTarget(Vec3 position, float radius)
{
    const auto found = FindEnemyListSortByDistance(position, radius, true, true);
    const auto boss =
        std::find_if(found.begin(), found.end(), [](const Enemy* enemy) { return IsImportant(*enemy); });
    return boss == found.end() ? nullptr : *boss;
}

Enemy* SkillUtility::FindMaxHitEnemy(std::span<Enemy* const> targetList, float radius, bool includeBoss)
{
    Enemy* chosen = targetList.empty() ? nullptr : targetList.front();
    int most = 0;
    for (Enemy* enemy : targetList) {
        if ((!includeBoss && IsImportant(*enemy)) || enemy->IsInAir()) continue;
        const int count = CountActive(enemy->Object().Position(), radius);
        if (count > most) most = count, chosen = enemy;
    }
    return chosen;
}

TargetableObject* SkillUtility::FindMaxHitTarget(std::span<TargetableObject* const> targetList, float radius)
{
    TargetableObject* chosen = targetList.empty() ? nullptr : targetList.front();
    int most = 0;
    for (TargetableObject* target : targetList) {
        const int count = CountActive(target->Object().Position(), radius * 0.5f);
        if (count > most) most = count, chosen = target;
    }
    return chosen;
}

engine::PooledVector<TargetableObject*> SkillUtility::GetTargetGameObject(Vec3 point, float radius)
{
    engine::PooledVector<TargetableObject*> found;
    for (TargetableObject* target : FindTargets(Ball{point, radius}, Constant::Layer::MonsterLayerMask)) {
        if (target->IsActive() && !target->IsDead()) found.push_back(target);
    }
    return found;
}

TargetableObject* SkillUtility::FindMaxHitTarget(Vec3 position, float radius)
{
    return FindMaxHitTarget(GetTargetGameObject(position, radius), radius);
}

}
