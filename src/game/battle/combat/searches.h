#pragma once
#include "game/battle/population/battle_enemy_manager.h"

#include <span>

// Whom to aim at.
namespace game {

class TargetableObject;

// Of a list of fighters the nearest, the first of equals; none of none.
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

// Enemies that can be aimed at, the nearest first.
Enemies FindEnemyListSortByDistance(Vec3 position, float radius, bool includeBoss, bool includeFrozen);
Enemy* FindNearlyTargetEnemy(Vec3 position, float radius, bool includeBoss, bool includeFrozen);
Enemy* FindBossTarget(Vec3 position, float radius); // the nearest elite or boss

engine::PooledVector<TargetableObject*> GetTargetGameObject(Vec3 point, float radius); // living ones that are awake

// Around whom most of them stand; the first of equals, none of none.
Enemy* FindMaxHitEnemy(std::span<Enemy* const> targetList, float radius, bool includeBoss);
TargetableObject* FindMaxHitTarget(std::span<TargetableObject* const> targetList, float radius); // within half of it
TargetableObject* FindMaxHitTarget(Vec3 position, float radius);                                 // of all in it

}

}
