#pragma once
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/tree_tasks.h"

namespace game {

// Common part of all search conditions in heroes' trees. `target` receives the enemy that the search finds.
struct FindCondition : Condition<RoleBase> {
    Shared<Target> target;
    Shared<float> sightRadius, FindEnemyCD;
    Shared<bool> EnableCD;
    void Fields(engine::Archive& a) override
    {
        a("target", target)("sightRadius", sightRadius)("FindEnemyCD", FindEnemyCD)("EnableCD", EnableCD);
    }

protected:
    // Returns the enemies that the hero can reach; if there are none, those that he sees.
    Enemies FindEnemies() const
    {
        const auto& enemies = The<BattleManager>().BattleEnemyManager();
        const Vec3 heroPosition = Owner().Position();
        Enemies found = enemies.GetValidEnemyBySight(heroPosition, Self().AttackRange());
        if (found.empty())
            found =
                enemies.GetValidEnemyBySight(heroPosition, sightRadius * (1 + Self().Bonuses().AttackRoundPercent()));
        return found;
    }
    bool IsBusy() const { return Self().IsLockingTarget() || Self().IsUsingSkill(); } // true: hero keeps his target
    bool IsOnCooldown() const { return EnableCD && target.Get() && FindEnemyCD > 0; } // true: hero keeps his target
};

}
