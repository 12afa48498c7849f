#include "engine/base/random.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/searches.h"
#include "game/battle/enemies/agent_link_mover.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/queries.h"
#include "game/battle/register.h"
#include "game/battle/tree_tasks.h"

// Movement tasks for the behaviour trees of enemies: walking, off-mesh links and reactions to hits.
namespace game {

namespace {

// ---- Walking

struct EnemySeekPlayer : Action<Enemy, engine::Seek> {
    bool IsWander = false;
    void Fields(Archive& a) override
    {
        Seek::Fields(a);
        a("IsWander", IsWander);
    }
    void OnStart() override
    {
        if (Self().IsDead()) return;
        Seek::OnStart();
        UpdateSpeed();
        m_Ticks = 0;
        if (!m_HasRoared && (m_HasRoared = The<engine::VisualRandom>().Percent(30))) Self().PlayRoarSound();
        if (SceneObject* goal = target.Get().Get()) Self().FindTarget(goal, IsWander);
    }
    Status OnUpdate() override
    {
        const SceneObject* goal = target.Get().Get();
        if (Self().IsDead() || !Self().IsActive() || !goal || !goal->IsActive()) return Status::Success;
        if (!AIUtility::IsEnemyCanSeek(++m_Ticks, Self().GetEnemyData().EnemyType)) return Status::Running;
        m_Ticks = 0;
        UpdateSpeed();
        return Seek::OnUpdate();
    }

private:
    void UpdateSpeed()
    {
        Self().SetPlaySpeed(1);
        Agent().SetSpeed(speed * Self().GetEnemyData().MoveSpeedMultiple());
    }
    int m_Ticks = 0;
    bool m_HasRoared = false; // an enemy roars at most once in its life
};

struct EnemyCharmSeekTarget : Action<Enemy, engine::Seek> {
    Status OnUpdate() override
    {
        const SceneObject* goal = target.Get().Get();
        if (!goal || !goal->IsActive()) return Status::Failure;
        Owner().LookAt(goal->Position());
        return Seek::OnUpdate();
    }
};

// Walks to a point. Sets the destination in every update, because an agent forgets it when ice or a stun disables the
// agent.
struct WalkToPoint : Action<Enemy, engine::NavMovement> {
    void OnStart() override
    {
        NavMovement::OnStart();
        Self().SetPlaySpeed(1);
        m_Goal = ChooseGoal();
        SetDestination(m_Goal);
    }
    Status OnUpdate() override
    {
        if (HasArrived()) return Status::Success;
        SetDestination(m_Goal);
        return Status::Running;
    }
    void OnEnd() override { StopAgent(); }
    virtual Vec3 ChooseGoal() = 0;

private:
    Vec3 m_Goal;
};

// Walks to the next patrol point.
struct EnemyPatrol : WalkToPoint {
    Shared<Targets> PatrolPoints;
    void Fields(Archive& a) override
    {
        a("PatrolPoints", PatrolPoints);
        NavMovement::Fields(a);
    }
    Vec3 ChooseGoal() override
    {
        const Targets& points = PatrolPoints.Get();
        const SceneObject* next = points.empty() ? nullptr : points[m_Next++ % points.size()].Get();
        return next ? next->Position() : Owner().Position();
    }

private:
    size_t m_Next = 0;
};

// Walks to a random point near the centre of its cluster.
struct EnemyWander : WalkToPoint {
    Shared<Vec3> ClusterPoint;
    float Radius = 4;
    void Fields(Archive& a) override
    {
        a("ClusterPoint", ClusterPoint)("Radius", Radius);
        NavMovement::Fields(a);
    }
    Vec3 ChooseGoal() override { return ClusterPoint.Get() + SkillUtility::FindRadomPositonInSphere(Radius, 1, 0); }
};

// If a skill has ended with the enemy too close to a hero, moves the enemy away from that hero.
struct EnemyStepBack : Action<Enemy> {
    static constexpr float Room = 1.4f, Speed = 4; // minimum distance to the hero in metres; metres per second
    void OnStart() override { m_Remaining = Room / Speed; }
    Status OnUpdate() override
    {
        m_Remaining -= DeltaTime();
        if (m_Remaining < 0) return Status::Success; // heroes on all sides leave no space
        const Vec3 position = Owner().Position();
        const TargetableObject* hero = NearestOf(AllAliveRoles(), position);
        const Vec3 away = hero ? (position - hero->Object().Position()).Horizontal() : Vec3{};
        if (!hero || Self().IsDead() || Length(away) >= Room) return Status::Success;
        const Vec3 offset = Normalize(away == Vec3{} ? -Owner().Forward() : away) * (Speed * DeltaTime());
        // If the path is blocked, the enemy does not move and the task ends with Success.
        return Length(Self().Agent().Move(offset)) > 0.001f ? Status::Running : Status::Success;
    }

private:
    float m_Remaining = 0; // seconds until the enemy stops stepping back
};

// ---- Off-mesh links

struct EnemyCross : Action<Enemy> {
    OffMeshLinkMoveMethod moveMethod = OffMeshLinkMoveMethod::NormalSpeed;
    void Fields(Archive& a) override { a("moveMethod", moveMethod); }
    void OnStart() override { Self().LinkMover().LinkMove(Self(), moveMethod); }
    Status OnUpdate() override
    {
        const bool isOver = !Self().IsOffLink() || Self().IsDropDownHeight(false) || Self().IsActive();
        return isOver ? Status::Success : Status::Running;
    }
};

struct EnemyDrop : Action<Enemy> {
    void OnStart() override { Self().LinkMover().LinkMove(Self(), OffMeshLinkMoveMethod::Parabola); }
    Status OnUpdate() override
    {
        const bool isFalling = Self().IsOffLink() && Self().IsDropDownHeight(true);
        if (isFalling && !Self().IsActive()) return Status::Running;
        Self().DropDownEffect();
        if (!isFalling) Self().PlayDropDownSound();
        return Status::Success;
    }
};

// ---- Reactions

struct EnemyHurt : Action<Enemy> { // pushes the enemy back for 5 ticks after a hit
    Shared<Hit> DamageInfo;
    void Fields(Archive& a) override { a("DamageInfo", DamageInfo); }
    void OnStart() override
    {
        m_Ticks = 0;
        m_Distance = DamageInfo.Get() ? DamageInfo.Get()->BackDis / 5 : 0;
    }
    Status OnUpdate() override
    {
        if (Self().IsDead()) return Status::Failure;
        Self().BackToAttack(m_Distance);
        return ++m_Ticks < 5 ? Status::Running : Status::Success;
    }
    void OnEnd() override { Self().IsHurtting = GetTree().IsRunning(); }

private:
    int m_Ticks = 0;
    float m_Distance = 0;
};

// After a hit that throws it into the air, the enemy rises for 5 ticks, stays up while an effect holds
// StatusEffect::InAir, then falls down.
struct EnemyInAir : Action<Enemy> {
    Shared<Hit> DamageInfo;
    void Fields(Archive& a) override { a("DamageInfo", DamageInfo); }
    void OnStart() override
    {
        m_Ticks = 0;
        const Hit& hit = DamageInfo.Get();
        if (!hit || hit->DamageType != DamageType::FLOATING) return;
        m_Rise = hit->UpDis > 0 ? hit->UpDis / 5 : 0.2f;
        m_Feet = Self().Hold(StatusEffect::NoAgent);
        m_InAir = Self().Hold(StatusEffect::InAir);
    }
    Status OnUpdate() override
    {
        if (m_InAir) Self().UpToAir(m_Rise, 6);
        if (Self().IsDead() || ++m_Ticks >= 5) m_InAir.End();
        return !Self().IsInAir() && Self().BackToGround() ? Status::Success : Status::Running;
    }
    void OnEnd() override
    {
        m_InAir.End();
        m_Feet.End();
        Self().IsHurtting = GetTree().IsRunning();
    }

private:
    int m_Ticks = 0;
    float m_Rise = 0;
    engine::NotCopied<StatusHold> m_InAir, m_Feet;
};

}

void RegisterEnemyMoves(engine::Tasks& tasks)
{
    tasks.Add<EnemySeekPlayer, EnemyCharmSeekTarget, EnemyPatrol, EnemyWander, EnemyStepBack, EnemyCross, EnemyDrop,
              EnemyHurt, EnemyInAir>();
    tasks.Add<EnemyInAir>("SpecialEnemyInAir");
}

}
