#include "engine/motion/animator.h"
#include "engine/world/navigation.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_common_cd_manager.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/register.h"
#include "game/battle/tree_tasks.h"
#include "game/core/enums/fighting.h"
#include "game/core/test_component.h"

// Actions for the behaviour trees of heroes.
namespace game {

namespace {

// ---- Shooting and casting

// Shoots once per attack interval. Excess time counts towards the next shot.
struct RoleAttackAction : Action<RoleBase> {
    Shared<Target> target;
    bool isAttackNeedTarget = true;
    void Fields(Archive& a) override { a("target", target)("isAttackNeedTarget", isAttackNeedTarget); }

    void OnAwake() override { m_FireTimer = Self().GetRoleData().AttackSpeed(); }
    Status OnUpdate() override
    {
        TargetableObject* enemy = FighterOf(target);
        if (isAttackNeedTarget && (!enemy || !Self().CanReach(*enemy))) return Status::Failure;
        if (!Self().IsCanAttack() || Self().m_attack_time > 0) return Status::Failure;
        const float interval = Interval();
        m_FireTimer += DeltaTime();
        if (m_FireTimer <= interval) return Status::Success;
        m_FireTimer = CarryOver(m_FireTimer - interval);
        enemy&& isAttackNeedTarget ? Self().Fire(*enemy) : Self().Fire();
        return Status::Success;
    }

protected:
    virtual float Interval() const { return Self().GetRoleData().AttackSpeed(); }
    virtual float CarryOver(float excess) const { return excess; }

private:
    float m_FireTimer = 0;
};

struct RoleAttackAction1018 : RoleAttackAction { // Orissa's attack interval is fixed; excess time is discarded
protected:
    float Interval() const override { return Self().GetAttributes().GetBaseAttackSpeed(); }
    float CarryOver(float) const override { return 0; }
};

struct ResetBattleCommonCDAction : Action<SceneObject> {
    Status OnUpdate() override
    {
        The<BattleManager>().CommonCD().ResetCD();
        return Status::Success;
    }
};

// ---- Moving and standing

struct RoleMoveAction : Action<RoleBase> {
    int moveType = MoveType::Run;
    void Fields(Archive& a) override { a("moveType", moveType); }
    Status OnUpdate() override
    {
        if (!Self().IsCanMove()) return Status::Failure;
        Self().SetIsMoving(true);
        Self().MoveType = Self().IsUsingSkill() ? MoveType::RunAndShoot : moveType;
        return Status::Success;
    }
};

struct RoleMoveAction1002 : Action<RoleBase> { // moves the hero; can also change his turning speed permanently
    int moveType = MoveType::Run;
    float runRotationSpeed = 0; // 0: keeps the turning speed
    void Fields(Archive& a) override { a("moveType", moveType)("runRotationSpeed", runRotationSpeed); }
    Status OnUpdate() override
    {
        Self().SetIsMoving(true);
        Self().MoveType = Self().IsUsingSkill() ? MoveType::RunAndShoot : moveType;
        if (moveType == MoveType::RunAndShoot && runRotationSpeed != 0)
            Self().MotionController().SetRotateSpeed(runRotationSpeed);
        return Status::Success;
    }
};

struct RoleStopNavAction : Action<engine::NavAgent> {
    Status OnUpdate() override
    {
        Self().Stop();
        return Status::Success;
    }
};

template <auto Does>
struct RoleDoes : Action<RoleBase> {
    Status OnUpdate() override
    {
        (Self().*Does)();
        return Status::Success;
    }
};

// Walks to the hero's position in the formation, faster if it is farther away. If an obstacle or another hero blocks
// the last metres, the task fails until this position changes.
struct RoleFollowMainRoleAction : Action<RoleBase, engine::NavMovement> {
    Shared<float> moveDistance{2.f}; // set by trees, but not used
    void Fields(Archive& a) override
    {
        NavMovement::Fields(a);
        a("moveDistance", moveDistance);
    }

    Status OnUpdate() override
    {
        RoleBase& role = Action<RoleBase, engine::NavMovement>::Self();
        const Vec3 position = role.GetRoleResetPosition();
        if (!IsProgressing(position, role.Object().Position())) return Status::Failure;
        SetDestination(position);
        const float multiple = role.GetRoleData().MoveSpeedMultiple(), baseSpeed = role.GetRoleData().MoveSpeed();
        const float minSpeed = IsOn(&Test::TestComponent::IsTestRoleMoveSpeed)
                                   ? The<Test::TestComponent>().TestRoleMoveSpeed
                                   : baseSpeed * multiple;
        const float distance = Distance(role.Object().Position(), position);
        const float speed = engine::Lerp(minSpeed, minSpeed * 1.2f, distance * 0.1f);
        Agent().SetSpeed(speed);
        // The speed is divided by `multiple`, because the clips already play faster by this factor.
        role.AnimController().SetMoveRoleSpeed(speed / std::max(multiple, 0.1f));
        return Status::Success;
    }

private:
    bool IsProgressing(Vec3 position, Vec3 heroPosition)
    {
        // Seconds without movement after which the hero gives up walking to `position`. If it is farther away than
        // GiveUpDistance metres, he only gives up at the end of his path.
        constexpr float MaxSecondsStill = 0.4f, GiveUpDistance = 3;
        const bool hasMoved = Distance(m_Goal, position) > (m_SecondsStill > MaxSecondsStill ? 0.3f : 0.01f);
        if (hasMoved || Distance(m_LastPosition, heroPosition) > 0.25f) {
            m_Goal = position;
            m_LastPosition = heroPosition;
            m_SecondsStill = 0;
        }
        m_SecondsStill += DeltaTime();
        const bool isPathFinished = Agent().HasArrived() && Distance(Agent().Destination(), position) < 0.3f;
        return m_SecondsStill <= MaxSecondsStill ||
               (Distance(heroPosition, position) > GiveUpDistance && !isPathFinished);
    }

    Vec3 m_Goal, m_LastPosition;
    float m_SecondsStill = 0; // time that the hero has stayed near this position
};

// ---- Turning

struct RoleTowardsEnemyAction : Action<RoleBase> {
    Shared<Target> target;
    void Fields(Archive& a) override { a("target", target); }
    Status OnUpdate() override
    {
        if (!target.Get() || Self().IsLockingTarget() || Self().IsUsingSkill()) return Status::Failure;
        Self().TowardsTarget(target.Get()->Position());
        return Status::Success;
    }
};

struct RoleTowardsInputAction : Action<RoleBase> {
    Status OnUpdate() override
    {
        if (Self().IsUsingSkill() || Self().IsAttacking()) return Status::Failure;
        Self().TowardsInput();
        return Status::Success;
    }
};

struct RoleTowardsResetPositionAction : Action<RoleBase> {
    Shared<Target> mainRole;
    Shared<int> towards_type;
    void Fields(Archive& a) override { a("mainRole", mainRole)("towards_type", towards_type); }
    Status OnUpdate() override
    {
        if (!mainRole.Get()) return Status::Failure;
        Self().TowardsTarget(Self().GetRoleResetPosition(), towards_type);
        return Status::Success;
    }
};

}

void RegisterRoleActions(engine::Tasks& tasks)
{
    tasks.AddGlobal<Target>("mainRole");
    tasks.AddGlobal<float>("DistanceStartMove");
    tasks.Add<RoleAttackAction, RoleAttackAction1018, ResetBattleCommonCDAction, RoleMoveAction, RoleMoveAction1002,
              RoleStopNavAction>();
    tasks.Add<RoleDoes<&RoleBase::PlayIdle>>("RoleIdleAction");
    tasks.Add<RoleDoes<&RoleBase::PlayIdleAttack>>("RoleIdleAttackAction");
    tasks.Add<RoleFollowMainRoleAction, RoleTowardsEnemyAction, RoleTowardsInputAction,
              RoleTowardsResetPositionAction>();
}

}
