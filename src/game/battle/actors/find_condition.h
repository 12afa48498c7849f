#pragma once
#include "game/battle/actors/role_base.h"
#include "game/battle/tree_tasks.h"

namespace game {

// What all searches of the heroes' trees share. They write whom they find into `target`.
struct FindCondition : Condition<RoleBase> {
    Shared<Target> target;
    Shared<float> sightRadius, FindEnemyCD;
    Shared<bool> EnableCD;
    void Fields(engine::Archive& a) override
    {
        a("target", target)("sightRadius", sightRadius)("FindEnemyCD", FindEnemyCD)("EnableCD", EnableCD);
    }

protected:
    bool IsBusy() const { return Self().IsLockingTarget() || Self().IsUsingSkill(); } // and keeps whom he has
    bool IsHeld() const { return EnableCD && target.Get() && FindEnemyCD > 0; }       // too early for another one
};

}
