#pragma once
#include "game/battle/population/battle_enemy_manager.h"

#include <span>

// Searches for targets.
namespace game {

class TargetableObject;

// Returns the fighter that is nearest to `place`; of several, the first in the list. null: empty list.
template <class List>
typename List::value_type NearestOf(const List& fighters, Vec3 place)
{
    typename List::value_type nearest = nullptr;
    float least = 0;
    for (const auto& fighter : fighters) {
        const float distance = DistanceSquared(fighter->Object().Position(), place);
        if (!nearest || distance < least) nearest = fighter, least = distance;
    }
    return nearest;
}

namespace SkillUtility {

// Returns enemies that can be aimed at, nearest first.
Enemies FindEnemyListSortByDistance(Vec3 position, float radius, bool includeBoss, bool includeFrozen);
Enemy* FindNearlyTargetEnemy(Vec3 position, float radius, bool includeBoss, bool includeFrozen);
Enemy* FindBossTarget(Vec3 position, float radius); // returns the nearest elite or boss

engine::PooledVector<TargetableObject*> GetTargetGameObject(Vec3 point, float radius); // living, active enemies

// Returns the target that has the most enemies around it; of several, the first in the list. null: empty list.
Enemy* FindMaxHitEnemy(std::span<Enemy* const> targetList, float radius, bool includeBoss);
// Returns the target that has the most enemies within radius / 2. null: empty list.
TargetableObject* FindMaxHitTarget(std::span<TargetableObject* const> targetList, float radius);
TargetableObject* FindMaxHitTarget(Vec3 position, float radius); // enemy within `radius` with most enemies near it

}

}
