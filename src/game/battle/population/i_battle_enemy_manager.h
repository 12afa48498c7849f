#pragma once
#include "engine/base/pool.h"
#include "game/core/names.h"

#include <memory>
#include <vector>

namespace game {

class Enemy;
class EnemyData;
using Enemies = engine::PooledVector<Enemy*>; // found hundreds of times a step

struct GuidePoint { // where somebody or something is that the player is shown the way to
    int Id = 0;     // the entity's
    Vec3 Place;
    int Look = 0; // a recruit's hero, or what a crate holds (AirDropItemTypeEnum)
};
using GuidePoints = engine::PooledVector<GuidePoint>;

// The enemies of a battle: those that stand there and wait, and those that are awake. Searches look at the awake
// ones, in the order in which they woke.
class IBattleEnemyManager {
public:
    virtual ~IBattleEnemyManager() = default;

    virtual int TargetEnemyNumber() const = 0; // still to be killed

    virtual void CreateSingleEnemy(std::shared_ptr<EnemyData> enemyData) = 0; // where its data says
    virtual bool AddEnemy(Enemy* enemy) = 0;                                  // it has appeared
    virtual bool RemoveEnemy(int entityId) = 0;
    virtual void ClearAllActiveEnemy() = 0; // they die

    virtual Enemies GetValidEnemyBySight(const Vec3& center, float sight) const = 0; // for all who look for a target
    // All bodies, also of dead, airborne and untouchable enemies: only for stopping time, never to find a target.
    virtual Enemies GetEnemyBySight(const Vec3& center, float sight) const = 0;
    virtual int GetValidEnemyBySightCount(const Vec3& center, float sight) const = 0;
    virtual bool IsFindActiveEnemyBySight(const Vec3& center, float sight) const = 0;
    virtual Enemies GetAllEnemy() const = 0; // the waiting ones first
    virtual int GetActivatedEnemyNumber() const = 0;
    virtual const std::vector<Vec3>& GetEnemyBornPointUsableList() const = 0;
};

}
