/*
 * Defines actions and conditions for a hero's behaviour tree and registers them at the end. Nodes
 * do not call each other: they pass data through Shared variables that the tree connects. An area
 * condition can thus fill the target list at which RoleMoreAttackAction fires, and
 * RoleUseSkillAction can supply the time that RoleUseSkillEndAction holds. Plain fields are
 * settings of a single node.
 */
#include "engine/motion/animator.h"
#include "engine/world/physics.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/skill_manager.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/tree_tasks.h"
#include "game/core/constants.h"
#include "game/core/test_component.h"
#include "game/unused/register.h"

// Tasks for the behaviour trees of heroes. No tree uses these tasks yet.
namespace game {

namespace {

// ---- Actions

struct RoleMoreAttackAction : Action<RoleBase> { // attacks a list of targets, for weapons that can hit several
    Shared<Targets> target;
    void Fields(Archive& a) override { a("target", target); }
    Status OnUpdate() override
    {
        // The timer stands still while the hero cannot attack, because this returns before time is
        // added.
        if (!Self().IsCanAttack() || Self().m_attack_time > 0) return Status::Failure;
        m_FireTimer += DeltaTime();
        // Waiting also counts as success, so a tree cannot tell from the result whether a shot was
        // fired. AttackSpeed acts as an interval in seconds: at 0.4 and frames of 0.25, the second
        // update reaches 0.5 and fires. The extra 0.1 is dropped by the reset to 0.
        if (m_FireTimer <= Self().GetRoleData().AttackSpeed()) return Status::Success;
        m_FireTimer = 0;
        Self().Fire(target.Get());
        return Status::Success;
    }

private:
    float m_FireTimer = 0;
};

// Casts a skill and sets StartTime and EndTime, the times for which later tasks wait.
struct RoleUseSkillAction : Action<RoleBase> {
    int skill_id = 0;
    std::string ActionName;
    // Seconds until the cast. Also the share of the animation (0–1) from which StartTime and EndTime are calculated.
    float StartPro = 0.2f;
    Shared<float> StartTime, EndTime;
    void Fields(Archive& a) override
    {
        a("skill_id", skill_id)("ActionName", ActionName)("StartPro", StartPro)("StartTime", StartTime);
        a("EndTime", EndTime);
    }

    // Makes each new run of the node wait for the full StartPro again.
    void OnStart() override { m_Timer = 0; }
    Status OnUpdate() override
    {
        // Tested in each update, so the node also fails in the middle of the wait, before the
        // skill is cast.
        if (Self().IsLockingTarget()) return Status::Failure;
        if (m_Timer < StartPro) {
            // The update that completes the wait still returns Running; the cast follows in the
            // next one.
            m_Timer += DeltaTime();
            return Status::Running;
        }
        const float length = Self().UseSkill(skill_id, ActionName);
        // Both values are durations, not points on one time line. With a length of 2 and StartPro
        // 0.2, StartTime is 0.5 + 0.4 = 0.9 and EndTime is 0.5 + 1.6 = 2.1. Their sum is the
        // length plus 1.
        StartTime = 0.5f + length * StartPro;
        EndTime = 0.5f + length * (1 - StartPro);
        return Status::Success;
    }

private:
    float m_Timer = 0;
};

struct RoleUseSkillEndAction : Action<RoleBase> { // keeps the hero busy for `endTime` seconds
    Shared<float> endTime;
    void Fields(Archive& a) override { a("endTime", endTime); }
    Status OnUpdate() override
    {
        // The routine continues after the node has succeeded, so the tree does not wait for it.
        // The hold is a local variable of the routine and therefore lasts until the wait is over.
        // The time is copied at the start, so later changes of endTime do not affect a hold that
        // is already running.
        Run([this, seconds = endTime.Get()]() -> Routine {
            const StatusHold busy = Self().Hold(StatusEffect::UsingSkill);
            co_await Seconds(seconds);
        });
        return Status::Success;
    }
};

// Plays an animation on the owner's animator.
struct PlayAnimationByAnimator : Action<engine::Animator> {
    // Trees store PlayType as a plain number, so these values must not change.
    enum { UntilEnd = 1, OnlyStart };
    int PlayType = UntilEnd;
    std::string AnimationName;
    void Fields(Archive& a) override { a("PlayType", PlayType)("AnimationName", AnimationName); }
    Status OnUpdate() override
    {
        // A time above 0 means that an earlier update has started the animation and this one only
        // counts down. With a length of 0.5 and frames of 0.2, the time goes to 0.3, 0.1 and 0, so
        // the third update after the start succeeds.
        if (m_AnimatorTime > 0) {
            m_AnimatorTime = std::max(m_AnimatorTime - DeltaTime(), 0.f);
            return m_AnimatorTime > 0 ? Status::Running : Status::Success;
        }
        const Name state(AnimationName);
        Self().Play(state);
        if (PlayType == OnlyStart) return Status::Success;
        // Sends the following updates into the countdown above instead of starting the animation
        // again.
        if (PlayType == UntilEnd) m_AnimatorTime = Self().Length(state);
        return Status::Running;
    }

private:
    float m_AnimatorTime = 0;
};

struct PlayAnimation : Action<SceneObject> { // plays an animation on targetGameObject; null: on the owner
    Shared<Target> targetGameObject;
    Shared<std::string> AnimationName;
    void Fields(Archive& a) override { a("targetGameObject", targetGameObject)("AnimationName", AnimationName); }
    Status OnUpdate() override
    {
        const SceneObject& figure = targetGameObject.Get() ? *targetGameObject.Get() : Owner();
        // The figure needs an Enemy component, even if it is the owner; otherwise the node fails.
        // Success is reported at once, without waiting for the animation to end.
        const Enemy* enemy = figure.Get<Enemy>();
        if (!enemy) return Status::Failure;
        enemy->Body().Play(AnimationName.Get());
        return Status::Success;
    }
};

struct RoleSetFollowAction : Action<SceneObject> { // sets the distances that the team keeps from the leader
    Shared<float> MinStop, MaxStop, MinDistance, MaxDistance;
    float MinStopNumber = 0, MaxStopNumber = 0, MinDistanceNumber = 0;
    float Change_MaxDistanceNumber = 0, Min_MaxDistanceNumber = 0, Max_MaxDistanceNumber = 0;
    void Fields(Archive& a) override
    {
        a("MinStop", MinStop)("MaxStop", MaxStop)("MinDistance", MinDistance)("MaxDistance", MaxDistance);
        a("MinStopNumber", MinStopNumber)("MaxStopNumber", MaxStopNumber)("MinDistanceNumber", MinDistanceNumber);
        a("Change_MaxDistanceNumber", Change_MaxDistanceNumber)("Min_MaxDistanceNumber", Min_MaxDistanceNumber);
        a("Max_MaxDistanceNumber", Max_MaxDistanceNumber);
    }
    Status OnUpdate() override
    {
        // These three are set to fixed values, so running the node again changes nothing about
        // them.
        MinStop = MinStopNumber;
        MaxStop = MaxStopNumber;
        MinDistance = MinDistanceNumber;
        // MaxDistance moves on from its present value with each run. From 10 with a change of -2
        // and a minimum of 5, it becomes 8, 6, 5 and then stays there. The maximum is applied
        // last, so it wins if the two limits contradict each other.
        MaxDistance =
            std::min(std::max(MaxDistance + Change_MaxDistanceNumber, Min_MaxDistanceNumber), Max_MaxDistanceNumber);
        return Status::Success;
    }
};

struct RoleTowardsObjAction : Action<RoleBase> {
    Shared<Target> target;
    void Fields(Archive& a) override { a("target", target); }
    Status OnUpdate() override
    {
        if (!target.Get()) return Status::Failure;
        // Passes on the position of this moment only; to follow a moving target, the node has to
        // run again.
        Self().TowardsTarget(target.Get()->Position());
        return Status::Success;
    }
};

// ---- Conditions

struct IsRoleUsingSkill : Condition<RoleBase> {
    // The state that the node expects, so that one class can test for both: if false, the
    // condition holds while no skill is in use.
    bool isUsingSkill = false;
    void Fields(Archive& a) override { a("isUsingSkill", isUsingSkill); }
    bool Check() override { return Self().IsUsingSkill() == isUsingSkill; }
};

struct IsMainInputMoveCondition : Condition<SceneObject> {
    bool Check() override
    {
        // Asks about the team's leader, whichever object owns the tree. Without a leader the
        // condition is false.
        const RoleBase* leader = The<BattleManager>().GetMainRole();
        return leader && leader->IsInputMove;
    }
};

// Despite its name, true if `Obj` exists and `IsNotNull` is set.
struct IsNullGameObject : Condition<SceneObject> {
    Shared<Target> Obj;
    Shared<bool> IsNotNull;
    void Fields(Archive& a) override { a("Obj", Obj)("IsNotNull", IsNotNull); }
    bool Check() override { return Obj.Get() && IsNotNull; }
};

struct CheckLockedTargetTag : Condition<SceneObject> {
    Shared<Target> Obj;
    Shared<std::string> Tag;
    void Fields(Archive& a) override { a("Obj", Obj)("Tag", Tag); }
    // A missing object gives false, not an error.
    bool Check() override { return Obj.Get() && Obj.Get()->Tag() == Name(Tag.Get()); }
};

struct IsCanUsedSkillByAOE : Condition<RoleBase> { // the skill is ready, and an enemy is within 10 metres
    int skill_id = 0;
    void Fields(Archive& a) override { a("skill_id", skill_id); }
    bool Check() override
    {
        // Room for one collider is enough, because only the existence of an enemy matters. The
        // skill is tested first, which saves the search while it is not ready.
        engine::Collider* one[1];
        return Self().Skills().IsCanUsedSkill(skill_id) &&
               The<engine::Physics>().FindInSphere(Owner().Position(), 10, Constant::Layer::MonsterLayerMask, one) >
                   0;
    }
};

// Tests only that a target is set and that the hero can attack; direction and distance play no
// part here.
struct IsLookEnemyCondition : Condition<RoleBase> {
    Shared<Target> target;
    void Fields(Archive& a) override { a("target", target); }
    bool Check() override { return target.Get() && Self().IsCanAttack(); }
};

// An area around the owner. Updates the list of targets in it while the node runs.
template <class Shape>
struct WithinAttackArea : Condition<SceneObject, Shape> {
    Shared<engine::LayerMask> TargetLayer;
    Shared<Targets> ReturnTarget;
    void Fields(Archive& a) override
    {
        // The shape is a base class, so its sizes are stored as fields of the same node.
        Shape::Fields(a);
        a("TargetLayer", TargetLayer)("ReturnTarget", ReturnTarget);
    }
    // Check adds to this list and does not clear it, so each run has to begin with an empty one.
    void OnStart() override { ReturnTarget = Targets{}; }
    bool Check() override
    {
        SceneObject& owner = this->Owner();
        // Members of Shape need "this->", because the compiler does not look into a base class
        // that depends on a template parameter.
        if (The<Test::TestComponent>().IsShowDebugSkillRange) this->Show(owner);
        engine::Collider* near[50];
        // The sphere is a rough first selection of at most 50 colliders, and Contains then
        // decides. Contains gets the position of the object, so a collider that merely reaches
        // into the area is not enough.
        const int count = The<engine::Physics>().FindInSphere(owner.Position(), this->Reach(), TargetLayer, near);
        Targets found = ReturnTarget;
        for (const engine::Collider* shape : std::span(near, size_t(count))) {
            const Vec3 offset = shape->Object().Position() - owner.Position();
            if (this->Contains(offset, owner)) found.emplace_back(&shape->Object());
        }
        ReturnTarget = found;
        return !found.empty();
    }
};

// A shape for WithinAttackArea, which needs four methods from it: Fields, Reach for the search
// radius, Show for the debug display and Contains for the exact test.
struct Rectangle : engine::Task {
    Shared<float> RectLength{4.f}, RectWeight{2.f}; // RectWeight: half the width
    void Fields(Archive& a) override { a("RectLength", RectLength)("RectWeight", RectWeight); }
    float Reach() const { return std::max(RectLength.Get(), RectWeight.Get()); }
    void Show(const SceneObject& owner) const
    {
        // The display takes the full width, while RectWeight is half of it.
        SkillUtility::ShowSkillRange(0.1f, owner.Position(), SkillDamageCountType::RECTANGLE, RectLength,
                                     2 * RectWeight, owner.Forward());
    }
    bool Contains(Vec3 offset, const SceneObject& owner) const
    {
        // Splits the offset into parts along and across the view direction. With the default
        // sizes, a point 4 ahead and 1.5 aside is inside, but one exactly 2 aside is not. An
        // offset of 0 fails too, which excludes the owner itself.
        const float ahead = Dot(owner.Forward(), offset);
        return ahead > 0 && ahead <= RectLength && std::abs(Dot(owner.Right(), offset)) < RectWeight;
    }
};

struct SectorShape : engine::Task {
    Shared<float> SectorAngle{90.f}, SectorRadius{2.f};
    void Fields(Archive& a) override { a("SectorAngle", SectorAngle)("SectorRadius", SectorRadius); }
    float Reach() const { return SectorRadius; }
    void Show(const SceneObject& owner) const
    {
        SkillUtility::ShowSkillRange(0.1f, owner.Position(), SkillDamageCountType::SECTOR, SectorRadius, SectorAngle,
                                     owner.Forward());
    }
    bool Contains(Vec3 offset, const SceneObject& owner) const
    {
        // The angle is measured from the middle of the sector, so 90 degrees allow less than 45 to
        // either side.
        return engine::Angle(owner.Forward(), offset) < SectorAngle * 0.5f && engine::Length(offset) < SectorRadius;
    }
};

struct Circle : engine::Task {
    Shared<float> CirRadius{2.f};
    void Fields(Archive& a) override { a("CirRadius", CirRadius); }
    float Reach() const { return CirRadius; }
    void Show(const SceneObject& owner) const
    {
        // A full circle is displayed as a sector of 360 degrees.
        SkillUtility::ShowSkillRange(0.1f, owner.Position(), SkillDamageCountType::SECTOR, CirRadius, 360,
                                     owner.Forward());
    }
    bool Contains(Vec3 offset, const SceneObject&) const { return engine::Length(offset) <= CirRadius; }
};

}

void RegisterUnusedRoleTasks(engine::Tasks& tasks)
{
    tasks.Add<CheckLockedTargetTag, IsCanUsedSkillByAOE, IsLookEnemyCondition, IsMainInputMoveCondition,
              IsNullGameObject, IsRoleUsingSkill, PlayAnimation, PlayAnimationByAnimator, RoleMoreAttackAction,
              RoleSetFollowAction, RoleTowardsObjAction, RoleUseSkillAction, RoleUseSkillEndAction>();
    // Instances of one template need explicit names. Trees refer to these texts, so renaming one
    // breaks the trees that use it.
    tasks.Add<WithinAttackArea<Rectangle>>("WithinAttackRectangle");
    tasks.Add<WithinAttackArea<SectorShape>>("WithinAttackSector");
    tasks.Add<WithinAttackArea<Circle>>("WithinAttackCir");
}

}
