/*
 * Chooses enemies as targets by area, by distance or by how many others stand around them. The
 * sector and crowd searches collect fighters on the monster layer with FindTargets. The distance
 * searches filter the enemies that the battle's enemy manager reports, and the nearest and boss
 * searches pick from that sorted list.
 */
#include "game/battle/combat/searches.h"

#include "game/battle/combat/areas.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/constants.h"

#include <algorithm>

namespace game {

namespace {
bool IsImportant(const Enemy& enemy) { return IsEliteOrBoss(enemy.GetEnemyData().EnemyType); }

FoundTargets EnemiesAround(Vec3 position, float radius)
{
    return FindTargets(Sphere{position, radius}, Constant::Layer::MonsterLayerMask);
}

// Runs one area query for each candidate. The strict comparison keeps the earlier of equal
// candidates: counts of 2, 5 and 5 choose the second one. The test for null accepts the first
// candidate even if its count is 0.
template <class Target, class List>
Target* FindMostSurrounded(const List& targets, float radius)
{
    Target* chosen = nullptr;
    int max = 0;
    for (Target* target : targets) {
        const int count = EnemiesAround(target->Object().Position(), radius).Count();
        if (!chosen || count > max) {
            max = count;
            chosen = target;
        }
    }
    return chosen;
}
}

Enemies SkillUtility::FindEnemiesInSector(const Sector& sector)
{
    Enemies found;
    for (TargetableObject* target : FindTargets(sector, Constant::Layer::MonsterLayerMask)) {
        auto* enemy = engine::FastCast<Enemy>(target);
        if (enemy && enemy->IsValidTarget()) found.push_back(enemy);
    }
    return found;
}

Enemies SkillUtility::FindEnemyListSortByDistance(Vec3 position, float radius, bool includeBoss, bool includeFrozen)
{
    const auto isNearer = [position](const Enemy* a, const Enemy* b) {
        return DistanceSquared(a->Object().Position(), position) < DistanceSquared(b->Object().Position(), position);
    };
    Enemies found;
    for (Enemy* enemy : The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(position, radius)) {
        if (enemy->IsInvincible() || (!includeBoss && IsImportant(*enemy)) ||
            (!includeFrozen && enemy->Has(StatusEffect::Frozen)))
            continue;
        // Inserting behind enemies at the same distance keeps their order in the source list.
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
    // Includes bosses and frozen enemies. The list is sorted, so the first match is the nearest.
    const auto found = FindEnemyListSortByDistance(position, radius, true, true);
    const auto boss =
        std::find_if(found.begin(), found.end(), [](const Enemy* enemy) { return IsImportant(*enemy); });
    return boss == found.end() ? nullptr : *boss;
}

Enemy* SkillUtility::FindMaxHitEnemy(const Enemies& targets, float radius)
{
    return FindMostSurrounded<Enemy>(targets, radius);
}

TargetableObject* SkillUtility::FindMaxHitTarget(const FoundTargets& targets, float radius)
{
    return FindMostSurrounded<TargetableObject>(targets, radius / 2);
}

TargetableObject* SkillUtility::FindMaxHitTarget(Vec3 position, float radius)
{
    // The radius serves twice: with 8, candidates lie within 8 of the position, and the neighbours
    // of each are counted within 4.
    return FindMaxHitTarget(EnemiesAround(position, radius), radius);
}

}
