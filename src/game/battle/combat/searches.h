#pragma once
#include "game/battle/population/battle_enemy_manager.h"

// Searches for targets.
namespace game {

class FoundTargets;
class TargetableObject;
struct Sector;

// Returns the fighter that is nearest to `position`; of several, the first in the list. null: empty list.
template <class List>
typename List::value_type NearestOf(const List& fighters, Vec3 position)
{
    typename List::value_type nearest = nullptr;
    float min = 0;
    for (const auto& fighter : fighters) {
        const float distance = DistanceSquared(fighter->Object().Position(), position);
        if (!nearest || distance < min) {
            nearest = fighter;
            min = distance;
        }
    }
    return nearest;
}

namespace SkillUtility {

// Returns the enemies in the sector at which heroes can aim.
Enemies FindEnemiesInSector(const Sector& sector);
// Returns the enemies at which heroes can aim and that are not invincible, nearest first.
Enemies FindEnemyListSortByDistance(Vec3 position, float radius, bool includeBoss, bool includeFrozen);
Enemy* FindNearlyTargetEnemy(Vec3 position, float radius, bool includeBoss, bool includeFrozen);
Enemy* FindBossTarget(Vec3 position, float radius); // returns the nearest elite or boss

// Both return the target that has the most enemies around it: FindMaxHitEnemy within `radius`, FindMaxHitTarget
// within half of it. Of several, they return the first in the list. null: empty list.
Enemy* FindMaxHitEnemy(const Enemies& targets, float radius);
TargetableObject* FindMaxHitTarget(const FoundTargets& targets, float radius);
TargetableObject* FindMaxHitTarget(Vec3 position, float radius); // enemy within `radius` with most enemies near it

}

}
