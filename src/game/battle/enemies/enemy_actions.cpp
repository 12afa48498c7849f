/*
 * Supplies the tasks from which the behaviour trees of enemies are built, and registers them under
 * their names. Tasks pass values to each other through Shared variables: EnemyAnimationSelect
 * writes a clip variant and speed that EnemyPlayAnimation can read, and EnemyUseSkill writes the
 * time that EnemyUseSkillEndAction can count down. Timed tasks set a countdown in OnStart and
 * reduce it in OnUpdate, returning Running until it has run out. The tasks decide when something
 * happens, while most of the work is done by methods of Enemy and its body.
 */
#include "engine/base/random.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/enemies/model_requirements.h"
#include "game/battle/enemies/troupemesh.h"
#include "game/battle/register.h"
#include "game/battle/skills/enemy/enemy_skill_base_action.h"
#include "game/battle/tree_tasks.h"
#include "game/core/common_utility.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

#include <cstdio>

// Actions for the behaviour trees of enemies.
namespace game {

namespace {

// Builds names such as "ZB001_Walk_2" from the family's enum name and the variant number.
std::string ClipName(AnimName family, int variant) // returns names that are short enough for no heap allocation
{
    // Large enough for any variant: 6 characters of prefix, at most 6 for the family (DropUp), an
    // underscore and at most 11 for an int make 24. The result of snprintf is therefore the true
    // length of the text.
    char name[32];
    const std::string_view text = engine::NameOf(family);
    return {name, size_t(std::snprintf(name, sizeof name, "ZB001_%.*s_%d", int(text.size()), text.data(), variant))};
}

// ---- States and switches

template <auto Do>
struct EnemyFunctionAction : Action<Enemy> { // calls Do; fails if Do returns false
    // Finishes within one update, so Do must not need several ticks.
    Status OnUpdate() override { return Do(Self()) ? Status::Success : Status::Failure; }
};

struct EnemyBron : Action<Enemy> {
    Shared<bool> IsShowModel{true};
    void Fields(Archive& a) override { a("IsShowModel", IsShowModel); }
    Status OnUpdate() override
    {
        // The flag tells other code that the enemy has appeared. A hurt state from before the
        // birth is dropped with it.
        Self().IsBorn = true;
        Self().IsHurtting = false;
        Self().ShowRenderer(IsShowModel);
        return Status::Success;
    }
};

struct EnemySetActiveState : Action<Enemy> {
    Shared<bool> m_IsActive;
    void Fields(Archive& a) override { a("m_IsActive", m_IsActive); }
    Status OnUpdate() override
    {
        // A dead enemy is not switched on or off any more. The failure lets the tree take another
        // branch.
        if (Self().IsDead()) return Status::Failure;
        Self().GetEnemyData().IsActive = m_IsActive;
        return Status::Success;
    }
};

struct TroupemeshEnable : Action<SceneObject> {
    Shared<bool> isEnable;
    void Fields(Archive& a) override { a("isEnable", isEnable); }
    void OnStart() override
    {
        // Objects without a Troupemesh are left alone, so trees can use the task for any model.
        if (auto* body = Owner().Get<Troupemesh>()) body->SetEnabled(isEnable);
    }
};

// Does for ordinary zombies what Enemy::InitTreeVariables does for the others, but writes through
// bound variables instead of names. A change to one of the two usually belongs in the other as
// well.
struct InitEnemyTreeVariables : Action<Enemy> {
    Shared<float> WanderSpeed, SeekSpeed, AttackDistance, SeekDistance, DamageDistance, ClusterDis;
    Shared<Target> LockTarget;
    Shared<Targets> PatrolPoints;
    Shared<int> clusterType;
    Shared<Vec3> ClusterPoint;
    Shared<bool> IsKnockDown;
    void Fields(Archive& a) override
    {
        a("WanderSpeed", WanderSpeed)("SeekSpeed", SeekSpeed)("AttackDistance", AttackDistance);
        a("SeekDistance", SeekDistance)("DamageDistance", DamageDistance)("ClusterDis", ClusterDis);
        a("LockTarget", LockTarget)("PatrolPoints", PatrolPoints)("clusterType", clusterType);
        a("ClusterPoint", ClusterPoint)("IsKnockDown", IsKnockDown);
    }
    void OnStart() override
    {
        const EnemyData& data = Self().GetEnemyData();
        WanderSpeed = data.MoveSpeed();
        SeekSpeed = data.RunSpeed();
        AttackDistance = data.AttackDistance();
        SeekDistance = data.SensingRange();
        DamageDistance = data.DamageDistance();
        // Makes the tree start without a target, even if the variable still holds one.
        LockTarget = Target();
        // Looking up the points searches the world by name, which is skipped if the tree does not
        // use them.
        if (PatrolPoints.IsBound()) {
            if (auto points = Self().GetPatrolPoints(); !points.empty()) PatrolPoints = points;
        }
        if (data.ClusterType != ClusterType::NONE) clusterType = int(data.ClusterType);
        // As in Enemy::InitTreeVariables, (1, 1, 1) stands for no cluster point, and the variable
        // keeps the value it has.
        if (data.ClusterPoint != Vec3{1, 1, 1}) ClusterPoint = data.ClusterPoint;
        if (data.SeekDistance > 0) ClusterDis = data.SeekDistance;
        IsKnockDown = data.IsCanKnockDown;
    }
};

// ---- Animation clips

struct EnemyAnimationSelect : Action<Enemy> {
    AnimName SelectType = AnimName::Show;
    Shared<int> ReturnActionType;
    Shared<float> ReturnAnimationSpeed;
    Shared<Hit> DamageInfo;
    void Fields(Archive& a) override
    {
        a("SelectType", SelectType)("ReturnActionType", ReturnActionType);
        a("ReturnAnimationSpeed", ReturnAnimationSpeed)("DamageInfo", DamageInfo);
    }
    Status OnUpdate() override
    {
        Enemy& enemy = Self();
        switch (SelectType) {
        case AnimName::Show: ReturnActionType = enemy.GetBornAniType(); break;
        case AnimName::Walk: ReturnActionType = enemy.GetWalkAniType(); break;
        case AnimName::Run: ReturnActionType = enemy.GetRunAniType(); break;
        case AnimName::Atk: ReturnActionType = enemy.GetAttackAniType(); break;
        case AnimName::Die: ReturnActionType = enemy.GetDeathAniType(); break;
        case AnimName::KO:
        case AnimName::Hit:
            // Without a hit there is nothing to choose by, so ReturnActionType keeps its earlier
            // value, which the speed below then uses.
            if (DamageInfo.Get()) ReturnActionType = enemy.GetHurtAniType(*DamageInfo.Get());
            break;
        // No choice is made for these families. The variant already in ReturnActionType stays, and
        // only the speed is determined.
        case AnimName::Up:
        case AnimName::Idle: break;
        // A family that is not listed is a mistake in the tree, so it is reported instead of
        // playing a wrong clip.
        default: engine::Fail("EnemyAnimationSelect: clip family {0} has no variants", engine::NameOf(SelectType));
        }
        // Comes after the switch because the clip name contains the variant chosen there.
        ReturnAnimationSpeed = enemy.AnimationSpeed(ClipName(SelectType, ReturnActionType));
        return Status::Success;
    }
};

// Variant of the selection for classes that name whole clips. Enemy's own GetAnimationName returns
// an empty name, so a class has to override it for this to have a use.
struct AnimationSelect : Action<Enemy> {
    AnimName SelectType = AnimName::Show;
    Shared<std::string> ReturnAnimationName;
    void Fields(Archive& a) override { a("SelectType", SelectType)("ReturnAnimationName", ReturnAnimationName); }
    void OnStart() override { ReturnAnimationName = Self().GetAnimationName(SelectType); }
};

struct EnemySetData : Action<Enemy> { // makes an attack clip as long as the enemy's attack interval
    Shared<int> ActionType;
    Shared<float> AnimationSpeed;
    void Fields(Archive& a) override { a("ActionType", ActionType)("AnimationSpeed", AnimationSpeed); }
    void OnStart() override
    {
        const float seconds = Self().Body().ClipSeconds(ClipName(AnimName::Atk, ActionType));
        // AttackSpeed is used as a number of seconds between attacks, not as a rate, and must not
        // be 0. A clip of 1.5 s with an interval of 2 s gets the speed 0.75, which stretches it to
        // 2 s.
        AnimationSpeed = CommonUtility::GetRound(seconds / Self().GetEnemyData().AttackSpeed(), 2);
    }
};

// Starts a clip and, if IsPlayComplate is set, waits for part of it. The rest of the time goes to
// AnimEndTime, where a later task can use it.
struct EnemyPlayAnimation : Action<Enemy> {
    game::AnimName AnimName = game::AnimName::Show;
    Shared<int> AniType{1};
    float CrossFadeDuration = 0, PlayTimeRate = 1, RollForWardRate = 1;
    Shared<float> AnimationSpeed{1.f}, AnimEndTime;
    bool IsPlayComplate = false, IsAwaysRunning = false;
    void Fields(Archive& a) override
    {
        a("AnimName", AnimName)("AniType", AniType)("CrossFadeDuration", CrossFadeDuration);
        a("AnimationSpeed", AnimationSpeed)("PlayTimeRate", PlayTimeRate)("RollForWardRate", RollForWardRate);
        a("IsPlayComplate", IsPlayComplate)("IsAwaysRunning", IsAwaysRunning)("AnimEndTime", AnimEndTime);
    }
    void OnStart() override
    {
        Self().Body().Play(ClipName(AnimName, AniType), CrossFadeDuration);
        Self().SetPlaySpeed(AnimationSpeed);
        // A speed of 0 or less would give an endless or negative time, so the duration becomes 0
        // and the task does not wait.
        const float duration = AnimationSpeed > 0 ? Self().Body().ClipSeconds() * PlayTimeRate / AnimationSpeed : 0;
        // For a 2 s clip at speed 2 with PlayTimeRate 1, the duration is 1 s. A RollForWardRate of
        // 0.6 then makes this task wait 0.6 s and leaves 0.4 s in AnimEndTime.
        m_Remaining = duration * RollForWardRate;
        AnimEndTime = duration - m_Remaining;
    }
    Status OnUpdate() override
    {
        // Takes precedence over IsPlayComplate. The task then goes on until something else in the
        // tree ends it.
        if (IsAwaysRunning) return Status::Running;
        if (!IsPlayComplate) return Status::Success;
        m_Remaining -= DeltaTime();
        // The small tolerance absorbs rounding errors from the repeated subtraction, which could
        // otherwise cost one more tick.
        return m_Remaining > 1e-4f ? Status::Running : Status::Success;
    }

private:
    float m_Remaining = 0;
};

// Turns the enemy horizontally towards its target, for at most RotateDuration seconds.
struct RotateTowardsFromTime : Action<SceneObject, engine::TurnTowards> {
    float RotateDuration = 0;
    void Fields(Archive& a) override
    {
        TurnTowards::Fields(a);
        a("RotateDuration", RotateDuration);
    }
    void OnStart() override { m_Remaining = RotateDuration; }
    Status OnUpdate() override
    {
        m_Remaining -= DeltaTime();
        // Running out of time counts as success, even if the turn is incomplete. TurnTowards can
        // end the task earlier. With a RotateDuration of 0 the enemy does not turn at all.
        return m_Remaining <= 1e-4f ? Status::Success : TurnTowards::OnUpdate();
    }

private:
    float m_Remaining = 0;
};

// ---- Attacks. They hit if the enemy is within DamageDistance of the target when the clip reaches the hit.

struct MeleeAttack : Action<Enemy> {
    Shared<Target> AtkTarget;
    Shared<float> DamageDistance;
    void Fields(Archive& a) override { a("AtkTarget", AtkTarget)("DamageDistance", DamageDistance); }
    void OnStart() override
    {
        // The distance is measured to this position, so a step the target takes after the start
        // does not save it.
        if (const SceneObject* target = AtkTarget.Get().Get()) m_TargetPosition = target->Position();
    }
    Status OnUpdate() override
    {
        SceneObject* target = AtkTarget.Get().Get();
        // A target exactly at DamageDistance is missed. The target is looked up again because it
        // may have disappeared since OnStart.
        if (Self().IsDead() || !target || Distance(m_TargetPosition, Owner().Position()) >= DamageDistance)
            return Status::Failure;
        ApplyHit(*target);
        // Success means that the target was in reach. It is returned even if ApplyHit found
        // nothing that can take damage.
        return Status::Success;
    }
    virtual void ApplyHit(SceneObject& target) = 0;

private:
    Vec3 m_TargetPosition;
};

struct EnemyAttackPlayer : MeleeAttack {
    void ApplyHit(SceneObject& target) override
    {
        // The tree's target can be a part of the fighter or an object above it, so both directions
        // are searched.
        auto* fighter = FindInParentsOrChildren<TargetableObject>(target);
        if (!fighter) return;
        const Hit hit = MakeHit(&Self());
        hit->Damage = Self().GetEnemyData().Attack();
        fighter->ApplyDamage(hit);
    }
};

struct EnemyAttackObstructions : MeleeAttack {
    void ApplyHit(SceneObject& target) override
    {
        // Obstacles have no Hit with an attacker; they take a plain amount through IBeInjure.
        if (auto* obstacle = FindInParentsOrChildren<IBeInjure>(target))
            obstacle->BeInjure(float(Self().GetEnemyData().Attack()));
    }
};

struct EnemyBoom : Action<Enemy> { // plays a clip, then the enemy kills itself
    Shared<std::string> ActionName;
    float StartPro = 0.2f;
    void Fields(Archive& a) override { a("ActionName", ActionName)("StartPro", StartPro); }
    void OnStart() override
    {
        // Delay for an enemy without a clip: it dies after 0.1 s and makes no attack sound here.
        m_Remaining = 0.1f;
        if (ActionName.Get().empty()) return;
        // The clip runs at three times its speed, hence the division by 3. A 3 s clip with
        // StartPro 0.2 gives a delay of 0.2 s. The factor must match SetPlaySpeed below.
        m_Remaining = Self().Body().ClipSeconds(ActionName) * StartPro / 3;
        Self().Body().Play(ActionName, 0.1f);
        Self().SetPlaySpeed(3);
        Self().PlaySound(Self().AttackSoundId());
    }
    Status OnUpdate() override
    {
        if (m_Remaining <= 0) return Status::Success;
        m_Remaining -= DeltaTime();
        // EnemyDie just empties the HP. The death itself follows in Enemy::OnUpdate, which finds
        // an enemy with no HP that is not yet marked as dead.
        if (m_Remaining <= 0) Self().EnemyDie();
        return Status::Running;
    }

private:
    float m_Remaining = 0;
};

// ---- Skills

struct EnemyUseSkill : Action<Enemy>, ModelUser {
    // Names the clip that the enemy's model has to contain for this task.
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{ActionName}}; }
    Shared<Target> target;
    Shared<int> skill_id;
    std::string ActionName;
    Shared<std::string> ReturnActionName;
    float CrossFadeTime = 0, PlayAnimationSpeed = 1, StartPro = 0.2f, ShowRangeOffsetTime = 0;
    Shared<float> EndTime;
    Shared<bool> IsEndNow;
    bool IsShowSkillRange = false, IsStartShowRange = true;
    enum { AtItself = 1, AtTarget };
    int ShowType = AtItself;                         // position of the red warning area: AtItself or AtTarget
    float ShowAhead = 0;                             // metres by which the warning area is moved forward
    engine::TaskRef<EnemySkillBaseAction> Announces; // optional: skill action that shows its own red warning area

    void Fields(Archive& a) override
    {
        a("target", target)("skill_id", skill_id)("ActionName", ActionName)("ReturnActionName", ReturnActionName);
        a("CrossFadeTime", CrossFadeTime)("PlayAnimationSpeed", PlayAnimationSpeed)("StartPro", StartPro);
        a("EndTime", EndTime)("IsEndNow", IsEndNow)("IsShowSkillRange", IsShowSkillRange);
        a("IsStartShowRange", IsStartShowRange)("ShowRangeOffsetTime", ShowRangeOffsetTime)("ShowType", ShowType);
        a("ShowAhead", ShowAhead)("Announces", Announces);
    }
    void OnStart() override
    {
        // Reset before the early return, because the task object keeps values from its last run.
        // Without a target, no skill starts and the first update does not wait.
        m_Remaining = 0;
        m_IsShown = false;
        const SceneObject* goal = target.Get().Get();
        if (!goal) return;
        ReturnActionName = ActionName;
        const Vec3 offset = (goal->Position() - Owner().Position()).Horizontal();
        // The height is ignored so that the enemy does not tilt. If it stands exactly on the
        // target there is no direction, and it keeps the old one.
        if (offset != Vec3{}) Owner().SetForward(offset);
        Self().SetPlaySpeed(PlayAnimationSpeed);
        // Is 0 if the skill is not ready. Then EndTime and m_Remaining are 0 as well, and the task
        // ends without waiting.
        const float duration = Self().UseSkill(skill_id, ActionName, CrossFadeTime);
        const float start = duration * StartPro;
        // Not divided by the play speed, because OnEnd sets the speed back to 1 for the rest of
        // the clip. A 2 s clip with StartPro 0.2 and speed 2 waits 0.4 / 2 = 0.2 s here and leaves
        // 1.6 s in EndTime.
        EndTime = IsEndNow ? 0 : duration - start;
        m_Remaining = CommonUtility::GetRound(start / PlayAnimationSpeed, 3);
        // Has to follow the calculation of m_Remaining, which decides how long the warning area
        // stays visible.
        if (IsShowSkillRange && IsStartShowRange) ShowRange();
        if (Announces && Announces->DrSkillData()) Announces->ShowWarning(m_Remaining);
    }
    Status OnUpdate() override
    {
        if (m_Remaining > 1e-4f) {
            m_Remaining -= DeltaTime();
            return Status::Running;
        }
        // By now m_Remaining is practically 0, so an area shown this late lasts for about
        // ShowRangeOffsetTime.
        if (IsShowSkillRange && !IsStartShowRange) ShowRange();
        return Status::Success;
    }
    // Keeps PlayAnimationSpeed from affecting clips that follow.
    void OnEnd() override { Self().SetPlaySpeed(1); }

private:
    void ShowRange()
    {
        // Allows one warning area per run of the task; OnStart clears the flag.
        if (std::exchange(m_IsShown, true)) return;
        const DRMonsterSkill& row = GetDRMonsterSkill(skill_id);
        if (row.SkillRangeType == 0) return;
        const SceneObject* goal = target.Get().Get();
        // If the target has disappeared, the area falls back to the enemy's own position.
        const SceneObject& marker = ShowType == AtTarget && goal ? *goal : Owner();
        // The shift follows the enemy's direction of view, even when the area lies at the target.
        const Vec3 ahead = Normalize(Owner().Forward()) * ShowAhead;
        SkillUtility::ShowSkillRange(m_Remaining + ShowRangeOffsetTime, marker.Position() + ahead,
                                     SkillDamageCountType(row.SkillRangeType), row.SkillRange.at(0),
                                     row.SkillRange.at(1), Owner().Forward());
    }
    float m_Remaining = 0;
    bool m_IsShown = false;
};

struct EnemyUseSkillEndAction : Action<Enemy> {
    Shared<float> endTime;
    void Fields(Archive& a) override { a("endTime", endTime); }
    Status OnUpdate() override
    {
        // Counts down in the shared variable itself, so it must be set again before each use, as
        // EnemyUseSkill does with its EndTime.
        endTime = endTime - DeltaTime();
        // A value of exactly 0 still counts as running. An EndTime that starts at 0 drops below it
        // with the first tick's time and ends the skill in that update.
        if (endTime >= 0) return Status::Running;
        Self().OnUseSkillEnd();
        return Status::Success;
    }
};

// Lets idle and walk branches fail as soon as the enemy is dead, so the tree can move on to its
// death.
constexpr auto SucceedIfAlive = [](Enemy& enemy) { return !enemy.IsDead(); };
// A dead enemy keeps IsHurtting, and the failure shows the tree that there is no recovery from
// this hit.
constexpr auto EndHurtState = [](Enemy& enemy) {
    if (enemy.IsDead()) return false;
    enemy.IsHurtting = false;
    return true;
};
// Reports success at once. The sinking and hiding go on afterwards, without the tree.
constexpr auto SinkBody = [](Enemy& enemy) {
    enemy.DeathEffect();
    return true;
};
constexpr auto DoNothing = [](Enemy&) { return true; };

}

// Makes the tasks known to the tree system. The function tasks share one template, so each gets
// its name here, and several names can stand for the same function: EnemyIdle and EnemyWalk both
// just check that the enemy lives.
void RegisterEnemyActions(engine::Tasks& tasks)
{
    tasks.Add<EnemyFunctionAction<SinkBody>>("EnemyDead");
    tasks.Add<EnemyFunctionAction<EndHurtState>>("EnemySetHurtting");
    tasks.Add<EnemyFunctionAction<SucceedIfAlive>>("EnemyIdle");
    tasks.Add<EnemyFunctionAction<SucceedIfAlive>>("EnemyWalk");
    // Does nothing, but trees that contain the name still need a task for it, and its success lets
    // them continue.
    tasks.Add<EnemyFunctionAction<DoNothing>>("EnemyGetUp");
    tasks.Add<EnemyFunctionAction<DoNothing>>("EnemyBaseAction");
    // empty task: the fireman's axe is an ordinary attack
    tasks.Add<EnemyFunctionAction<DoNothing>>("SpecialFiremanSkill1");
    tasks.Add<EnemyBron, EnemySetActiveState, TroupemeshEnable, InitEnemyTreeVariables, EnemyAnimationSelect,
              AnimationSelect, EnemySetData, EnemyPlayAnimation, RotateTowardsFromTime, EnemyAttackPlayer,
              EnemyAttackObstructions, EnemyBoom, EnemyUseSkill, EnemyUseSkillEndAction>();
}

}
