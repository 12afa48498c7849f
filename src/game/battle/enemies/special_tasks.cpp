#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/elites.h"
#include "game/battle/enemies/special_kinds.h"
#include "game/battle/register.h"
#include "game/battle/tree_tasks.h"

// Tree tasks for single kinds of special enemies and elites.
namespace game {

namespace {

// Makes the flower dive and returns true if all heroes are beyond its SensingRange. Because of this side effect it
// must be the last condition of its branch.
struct SpecialEnemyFlowerDown : engine::Condition<Special_Flower> {
    bool Check() override
    {
        const SceneObject* target = Self().GetNearlyTarget(9999);
        const float senses = Self().GetEnemyData().SensingRange();
        if (!target || Distance(target->Position(), Owner().Position()) <= senses) return false;
        Self().SetMovingUnderGround(true);
        Self().Body().Play(Self().GetAnimationName(AnimName::Down), 0.2f);
        return true;
    }
};

struct SpecialEnemyFlowerUp : Action<Special_Flower> {
    void OnStart() override
    {
        const std::string show = Self().GetAnimationName(AnimName::Show);
        m_Remaining = Self().Body().ClipSeconds(show);
        Self().UpToGroundNearByTarget();
        Self().Body().Play(show, 0.2f);
    }
    Status OnUpdate() override
    {
        m_Remaining -= DeltaTime();
        return m_Remaining > 1e-4f ? Status::Running : Status::Success;
    }
    void OnEnd() override { Self().SetMovingUnderGround(false); }

private:
    float m_Remaining = 0;
};

struct EnemyBigManOpenShield : Action<Elite_BigMan> { // the enemy raises its shield again
    Status OnUpdate() override
    {
        Self().OpenShield();
        return Status::Success;
    }
};

}

void RegisterSpecialTasks(engine::Tasks& tasks)
{
    tasks.Add<SpecialEnemyFlowerDown, SpecialEnemyFlowerUp, EnemyBigManOpenShield>();
}

}
