#pragma once
#include "engine/trees/tasks.h"
#include "engine/trees/tree.h"

// Stand-ins for the game's fighters and their tasks: enough to see whether a tree of content/trees does what it says.
namespace puppet {

using namespace engine;
using Target = Ref<SceneObject>;
using Blow = std::shared_ptr<std::string>; // "NORMAL", "BLAST"

struct Puppet : Component {
    std::string Played; // clips and deeds, in order
    bool IsBorn = false, IsActive = false, IsDead = false, IsShown = false, IsMoving = false, SkillIsReady = false;
    int Skill = 0;    // the one that is ready
    float Near = 100; // metres to the nearest hero or enemy
    Target Foe, Charm;

    void Play(const std::string& what)
    {
        if (Played.ends_with(what) && Played.size() > what.size() && Played[Played.size() - what.size() - 1] == ' ')
            return;
        Played += " " + what;
    }
};

struct Act : Action<Puppet> {};
struct Ask : Condition<Puppet> {};

template <int Ticks>
struct Lasting : Act { // a clip of that length
    void OnStart() override { m_Left = Ticks; }
    Status OnUpdate() override { return m_Left-- > 0 ? Status::Running : Status::Success; }

private:
    int m_Left = 0;
};

// ---- Zombies ----

struct EnemyIsDead : Ask {
    bool Check() override { return Self().IsDead; }
};
struct EnemyDead : Act {
    void OnStart() override
    {
        Self().Play("gone");
        Owner().SetActive(false);
    }
};
struct EnemyIsBorn : Ask {
    bool Check() override { return Self().IsBorn; }
};
struct InitEnemyTreeVariables : Act {
    Shared<float> Values[5];
    Shared<bool> IsKnockDown;
    void Fields(Archive& a) override
    {
        const char* names[] = {"WanderSpeed", "SeekSpeed", "SeekDistance", "AttackDistance", "DamageDistance"};
        for (int i = 0; i < 5; ++i) a(names[i], Values[i]);
        a("IsKnockDown", IsKnockDown);
    }
};
struct TroupemeshEnable : Act {
    bool IsOn = false;
    void Fields(Archive& a) override { a("IsOn", IsOn); }
};
struct EnemyBron : Act {
    void OnStart() override { Self().IsBorn = true; }
};
struct EnemySetActiveState : Act {
    bool IsActive = false;
    void Fields(Archive& a) override { a("IsActive", IsActive); }
    void OnStart() override { Self().IsActive = IsActive; }
};
struct EnemyAnimationSelect : Act {
    Shared<std::string> SelectType;
    Shared<Blow> DamageInfo;
    Shared<int> ReturnActionType;
    void Fields(Archive& a) override
    {
        a("SelectType", SelectType)("DamageInfo", DamageInfo)("ReturnActionType", ReturnActionType);
    }
    void OnStart() override { ReturnActionType = 2; }
};
struct EnemyPlayAnimation : Lasting<30> {
    std::string AnimName;
    Shared<int> AniType{1};
    Shared<float> AnimationSpeed{1.f}, AnimEndTime;
    float CrossFadeDuration = 0, RollForWardRate = 1;
    bool IsPlayComplate = false;
    void Fields(Archive& a) override
    {
        a("AnimName", AnimName)("AniType", AniType)("AnimationSpeed", AnimationSpeed)("AnimEndTime", AnimEndTime);
        a("CrossFadeDuration", CrossFadeDuration)("RollForWardRate", RollForWardRate);
        a("IsPlayComplate", IsPlayComplate);
    }
    void OnStart() override
    {
        Lasting::OnStart();
        Self().Play(AnimName);
        AnimEndTime = 0.5f * (1 - RollForWardRate);
    }
    Status OnUpdate() override { return IsPlayComplate ? Lasting::OnUpdate() : Status::Success; }
};
template <bool IsBlast>
struct Struck : Ask {
    Shared<std::string> eventName;
    Shared<Blow> ReturnDamageInfo;
    std::string BeingAttackType = IsBlast ? "BLAST" : "NORMAL";
    void Fields(Archive& a) override
    {
        a("eventName", eventName)("ReturnDamageInfo", ReturnDamageInfo);
        if (!IsBlast) a("BeingAttackType", BeingAttackType);
    }
    void OnAwake() override
    {
        Listen<Blow>(Name(eventName.Get()), [this](const Blow& blow) {
            if (*blow == BeingAttackType) m_Blow = blow;
        });
    }
    bool Check() override
    {
        if (!m_Blow) return false;
        ReturnDamageInfo = std::exchange(m_Blow, nullptr);
        return true;
    }

private:
    Blow m_Blow;
};
struct EnemyHurt : Lasting<5> {
    Shared<Blow> DamageInfo;
    void Fields(Archive& a) override { a("DamageInfo", DamageInfo); }
};
struct EnemySetHurtting : Act {};
struct EnemyIsCharm : Ask {
    Shared<Target> target;
    void Fields(Archive& a) override { a("target", target); }
    bool Check() override
    {
        target = Self().Charm;
        return bool(Self().Charm);
    }
};
struct Going : Act { // never arrives
    Shared<Target> target;
    Shared<float> speed, arriveDistance;
    void Fields(Archive& a) override { a("target", target)("speed", speed)("arriveDistance", arriveDistance); }
    Status OnUpdate() override { return target.Get() ? Status::Running : Status::Success; }
};
struct IsFindObject : Ask {
    Shared<Target> Returntarget;
    void Fields(Archive& a) override { a("Returntarget", Returntarget); }
    bool Check() override
    {
        Returntarget = Self().Foe;
        return bool(Self().Foe);
    }
};
struct IsCanUseSkillDistance : Ask {
    Shared<Target> LockTarget;
    Shared<float> Distance;
    std::string judgeType;
    void Fields(Archive& a) override { a("LockTarget", LockTarget)("Distance", Distance)("judgeType", judgeType); }
    bool Check() override { return LockTarget.Get() && Self().Near < Distance; }
};
struct EnemySetData : Act {
    Shared<int> ActionType;
    Shared<float> AnimationSpeed;
    void Fields(Archive& a) override { a("ActionType", ActionType)("AnimationSpeed", AnimationSpeed); }
};
struct RotateTowardsFromTime : Lasting<10> {
    Shared<Target> target;
    float RotateDuration = 0;
    void Fields(Archive& a) override { a("target", target)("RotateDuration", RotateDuration); }
};
struct EnemyAttackPlayer : Act {
    Shared<Target> AtkTarget;
    Shared<float> DamageDistance;
    void Fields(Archive& a) override { a("AtkTarget", AtkTarget)("DamageDistance", DamageDistance); }
    Status OnUpdate() override
    {
        Self().Play(Self().Near < DamageDistance ? "hit" : "miss");
        return Self().Near < DamageDistance ? Status::Success : Status::Failure;
    }
};
struct IsCanSeek : Ask {
    Shared<float> SeekDistance;
    void Fields(Archive& a) override { a("SeekDistance", SeekDistance); }
    bool Check() override { return Self().Near < SeekDistance; }
};
struct IsActivePlayer : Ask {
    Shared<puppet::Target> Target;
    void Fields(Archive& a) override { a("Target", Target); }
    bool Check() override
    {
        Target = Self().Foe;
        return bool(Self().Foe);
    }
};

// ---- Elites and bosses ----

struct BossPlayAnimation : Lasting<30> {
    std::string AnimationName;
    float StartPro = 0.2f, CrossFadeDuration = 0;
    bool IsEndNow = false;
    void Fields(Archive& a) override
    {
        a("AnimationName", AnimationName)("StartPro", StartPro)("CrossFadeDuration", CrossFadeDuration);
        a("IsEndNow", IsEndNow);
    }
    void OnStart() override
    {
        Lasting::OnStart();
        Self().Play(AnimationName);
    }
    Status OnUpdate() override { return IsEndNow ? Status::Success : Lasting::OnUpdate(); }
};
struct BossCommonAttack : Lasting<30> {
    Shared<Target> TargetObj;
    std::string ActionName;
    float StartPro = 0, AttackRange2 = 0;
    void Fields(Archive& a) override
    {
        a("TargetObj", TargetObj)("ActionName", ActionName)("StartPro", StartPro)("AttackRange2", AttackRange2);
    }
    void OnStart() override
    {
        Lasting::OnStart();
        Self().Play(ActionName);
    }
};
struct IsEnemySkillsCanUse : Ask {
    Shared<Target> LockTarget;
    Shared<int> ReturnSkillid;
    void Fields(Archive& a) override { a("LockTarget", LockTarget)("ReturnSkillid", ReturnSkillid); }
    bool Check() override
    {
        ReturnSkillid = Self().Skill;
        return Self().SkillIsReady;
    }
};
struct SetSkill : Act {
    Shared<Target> LockTarget;
    Shared<int> SkillId;
    float EffectDis = 0;
    bool IsSet = false;
    void Fields(Archive& a) override { a("LockTarget", LockTarget)("SkillId", SkillId)("EffectDis", EffectDis); }
    void OnStart() override { IsSet = true; }
};
struct EnemyUseSkill : Lasting<30> {
    Shared<Target> target;
    Shared<int> skill_id;
    Shared<float> EndTime;
    std::string ActionName;
    float StartPro = 0;
    bool IsShowSkillRange = false;
    void Fields(Archive& a) override
    {
        a("target", target)("skill_id", skill_id)("EndTime", EndTime)("ActionName", ActionName)("StartPro", StartPro);
        a("IsShowSkillRange", IsShowSkillRange);
    }
    void OnStart() override
    {
        Lasting::OnStart();
        Self().SkillIsReady = false;
        Self().Play(ActionName);
    }
};
struct Strike : Act {
    TaskRef<SetSkill> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    void OnStart() override { Self().Play(skillData && skillData->IsSet ? "blast" : "dud"); }
};
struct EnemyUseSkillEndAction : Lasting<10> {
    Shared<float> EndTime;
    void Fields(Archive& a) override { a("EndTime", EndTime); }
};
struct EnemyIsShow : Ask {
    bool Check() override { return !Self().IsShown; }
};
struct EnemyShow : Act {
    void OnStart() override { Self().IsShown = Self().IsActive = true; }
};

// ---- Heroes ----

struct IsRoleSkillCdOver : Ask {
    int SkillId = 0;
    void Fields(Archive& a) override { a("SkillId", SkillId); }
    bool Check() override { return Self().SkillIsReady; }
};
struct IsBattleCommonCDOver : Ask {
    bool Check() override { return true; }
};
struct RoleSkill : Act {
    void OnStart() override
    {
        Self().SkillIsReady = false;
        Self().Play("skill");
    }
};
struct IsInputMoveCondition : Ask {
    bool Check() override { return Self().IsMoving; }
};
struct RoleMoveAction : Act {
    int Kind = 0;
    void Fields(Archive& a) override { a("Kind", Kind); }
    void OnStart() override { Self().Play(Kind == 1 ? "run" : "aim"); }
};
struct IsFindEnemyCondition : Ask {
    Shared<Target> target;
    Shared<float> sightRadius;
    void Fields(Archive& a) override { a("target", target)("sightRadius", sightRadius); }
    bool Check() override
    {
        target = Self().Foe;
        return Self().Foe && Self().Near < sightRadius;
    }
};
struct WithinAttackDistance : Ask {
    Shared<Target> targetObject;
    Shared<float> distance;
    void Fields(Archive& a) override { a("targetObject", targetObject)("distance", distance); }
    bool Check() override { return Self().Near < distance; }
};
struct RoleAttackAction : Act { // fails until its wind-up of 10 ticks is over
    Shared<Target> target;
    void Fields(Archive& a) override { a("target", target); }
    Status OnUpdate() override
    {
        if (++m_Aimed % 10) return Status::Failure;
        Self().Play("shot");
        return Status::Success;
    }

private:
    int m_Aimed = 0;
};
struct Towards : Act {
    Shared<Target> target;
    void Fields(Archive& a) override { a("target", target); }
};
struct RoleTowardsInputAction : Act {
    Status OnUpdate() override { return Status::Failure; }
};
struct RoleIdleAttackAction : Act {
    void OnStart() override { Self().Play("stand"); }
};
struct RoleIdleAction : Act {
    void OnStart() override { Self().Play("idle"); }
};
enum class Operation { LessThan, GreaterThan };
constexpr std::array<std::string_view, 2> EnumNames(Operation) { return {"LessThan", "GreaterThan"}; }
struct ComparisonDistanceWithResetPoint : Ask {
    puppet::Operation operation{};
    Shared<float> targetDis;
    void Fields(Archive& a) override { a("operation", operation)("targetDis", targetDis); }
    bool Check() override { return (Self().Near > targetDis) == (operation == puppet::Operation::GreaterThan); }
};
struct RoleFollowMainRoleAction : Act {
    float arriveDistance = 0;
    void Fields(Archive& a) override { a("arriveDistance", arriveDistance); }
};

inline void Register(Tasks& tasks)
{
    tasks.Add<EnemyIsDead, EnemyDead, EnemyIsBorn, InitEnemyTreeVariables, TroupemeshEnable, EnemyBron,
              EnemySetActiveState, EnemyAnimationSelect, EnemyPlayAnimation>();
    tasks.Add<Struck<true>>("IsBeingKnockdownAttacked");
    tasks.Add<Struck<false>>("IsBeingAttacked");
    tasks.Add<EnemyHurt, EnemySetHurtting, EnemyIsCharm>();
    tasks.Add<Going>("EnemyCharmSeekTarget");
    tasks.Add<Going>("EnemySeekPlayer");
    tasks.Add<IsFindObject, IsCanUseSkillDistance, EnemySetData, RotateTowardsFromTime, EnemyAttackPlayer, IsCanSeek,
              IsActivePlayer, BossPlayAnimation, BossCommonAttack, IsEnemySkillsCanUse>();
    tasks.Add<SetSkill>("SetSkillCommonAOEByEnemy");
    tasks.Add<SetSkill>("SetSkillChop");
    tasks.Add<EnemyUseSkill>();
    tasks.Add<Strike>("SkillCommonAOE");
    tasks.Add<Strike>("SkillChop");
    tasks.Add<EnemyUseSkillEndAction, EnemyIsShow, EnemyShow, IsRoleSkillCdOver, IsBattleCommonCDOver>();
    tasks.Add<RoleSkill>("RoleSkill_10012");
    tasks.Add<Act>("ResetBattleCommonCDAction");
    tasks.Add<IsInputMoveCondition, RoleMoveAction, IsFindEnemyCondition, WithinAttackDistance, RoleAttackAction>();
    tasks.Add<Towards>("RoleTowardsEnemyAction");
    tasks.Add<RoleTowardsInputAction, RoleIdleAttackAction, RoleIdleAction, ComparisonDistanceWithResetPoint>();
    tasks.Add<IsInputMoveCondition>("IsRoleMoving");
    tasks.Add<RoleFollowMainRoleAction>();
    tasks.Add<Act>("RoleStopNavAction");
    struct TowardsPlace : Act {
        Shared<Target> mainRole;
        void Fields(Archive& a) override { a("mainRole", mainRole); }
    };
    tasks.Add<TowardsPlace>("RoleTowardsResetPositionAction");
    tasks.Global<float>("DistanceStartMove");
    tasks.Global<Target>("mainRole");
}

}
