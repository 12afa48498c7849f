/*
 * Makes enemies throw projectiles, either within a single update or as timed steps along an
 * animation. Each throw splits into a setup task, which holds the values and builds the
 * projectile, and an acting task, which reads them through skillData and decides when and where to
 * throw. A projectile gets all its values before ShowSingleSKill receives it. The timed skills
 * save the enemy's direction at the start, turn towards the target for a planned time, then pick a
 * landing point and show a warning there.
 */
#include "engine/base/random.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/skills/enemy/throw_base.h"
#include "game/core/constants.h"
#include "game/data/rows/fighters.h"

// Skills that throw projectiles at the heroes: one at the target's position, or several in a fan.
namespace game {

void ThrowBase::Fields(Archive& a)
{
    EnemySkillBaseAction::Fields(a);
    a("ClassName", ClassName)("AssetName", AssetName)("Speed", Speed);
}

// Fills in the values that the throws share; the caller adds the landing point, or the rotation
// and distance. The row is read without a null check, so DrSkillData() has to be tested
// beforehand. SkillRange needs two entries, because at() throws an exception for a missing one.
std::shared_ptr<SkillSingleBaseData> ThrowBase::MakeProjectile(Vec3 from) const
{
    const DRMonsterSkill& row = *DrSkillData();
    auto thrown = engine::MakePooled<SkillSingleBaseData>(ClassName, AssetName, SkillId);
    thrown->Position = from;
    thrown->TargetTrans = LockTarget;
    thrown->TargetLayer = Constant::Layer::PlayerLayerMask;
    thrown->AttackObject = &GetSelf();
    thrown->Speed = Speed;
    thrown->SkillDamageType = SkillDamageCountType(row.SkillRangeType);
    thrown->DamageRange1 = row.SkillRange.at(0);
    thrown->DamageRange2 = row.SkillRange.at(1);
    thrown->damageInfo = Damage();
    thrown->ApplyDamageObjectTypes = row.SkillObject;
    return thrown;
}

namespace {

struct SetSkillCommonThrowByEnemy : ThrowBase {
    std::string StartPosName; // part of the enemy's model where the projectile starts; empty: the enemy's feet
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{}, {StartPosName}}; }
    void Fields(Archive& a) override
    {
        ThrowBase::Fields(a);
        a("StartPosName", StartPosName);
    }
};

struct SkillCommonThrow : Action<Enemy> {
    engine::TaskRef<SetSkillCommonThrowByEnemy> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    // Throws once and finishes in the same update. Without a setup, a target or a skill row it
    // returns Failure before a projectile is created.
    Status OnUpdate() override
    {
        const SceneObject* target = skillData ? skillData->LockTarget.Get().Get() : nullptr;
        if (!target || !skillData->DrSkillData()) return Status::Failure;
        // If the model lacks the named part, the next line falls back to the enemy's own position,
        // so the throw still happens.
        const SceneObject* hand = skillData->StartPosName.empty() ? &Owner() : Owner().Find(skillData->StartPosName);
        const auto thrown = skillData->MakeProjectile((hand ? *hand : Owner()).Position());
        thrown->TargetPos = target->Position();
        ShowSingleSKill(thrown);
        return Status::Success;
    }
};

struct SetCommonSkillThrow : ThrowBase {
    float EffectAngle = 90, MaxDistance = 6, DamageIntervalTime = 0; // fan in degrees; metres; seconds between hits
    int EffectDirCount = 3;
    Vec3 StartOffsetPosition;
    bool FixedDistance = true; // false: the projectile flies as far as the target
    bool ShowLanding = false;  // true: shows a red warning area where each projectile lands
    void Fields(Archive& a) override
    {
        ThrowBase::Fields(a);
        a("EffectAngle", EffectAngle)("MaxDistance", MaxDistance)("EffectDirCount", EffectDirCount);
        a("StartOffsetPosition", StartOffsetPosition)("FixedDistance", FixedDistance);
        a("ShowLanding", ShowLanding)("DamageIntervalTime", DamageIntervalTime);
    }
};

struct CommonSkillThrow : Action<Enemy> {
    engine::TaskRef<SetCommonSkillThrow> skillData;
    void Fields(Archive& a) override { a("skillData", skillData); }
    Status OnUpdate() override
    {
        if (!skillData || !skillData->DrSkillData()) return Status::Failure;
        const SceneObject* target = skillData->LockTarget.Get().Get();
        const Vec3 position = Owner().Position();
        // A missing target also counts as fixed distance, which keeps target->Position() below
        // from using a null pointer.
        const bool isFixed = skillData->FixedDistance || !target;
        // With 90 degrees and 3 projectiles the step is 30, so the loop turns them by -45, -15 and
        // 15 degrees. The lower limit of 1 prevents a division by zero; a count of 0 throws
        // nothing and still returns Success.
        const float angleStep = skillData->EffectAngle / float(std::max(skillData->EffectDirCount, 1));
        // Throws the projectiles from left to right, on average slightly to the left of the enemy's front.
        for (int i = 0; i < skillData->EffectDirCount; ++i) {
            const auto thrown = skillData->MakeProjectile(position + skillData->StartOffsetPosition);
            thrown->Rotation = engine::AngleAxis(angleStep * float(i) - skillData->EffectAngle / 2, engine::Up) *
                               engine::LookRotation(Owner().Forward().Horizontal());
            // At least 0.5 m remains, because a target on the enemy's own spot would otherwise
            // give a flight of length zero, and ShowWarning would derive a speed of zero from it.
            thrown->MaxDistance =
                isFixed ? skillData->MaxDistance : std::max(Distance(target->Position(), position), 0.5f);
            thrown->DamageIntervalTime = skillData->DamageIntervalTime;
            // ShowWarning may lower the projectile's speed and reads its rotation and distance, so
            // it has to run after these are set and before the projectile is shown.
            if (skillData->ShowLanding) ShowWarning(*thrown);
            ShowSingleSKill(thrown);
        }
        return Status::Success;
    }
    // shows a red warning area, early enough for heroes to leave it
    static void ShowWarning(SkillSingleBaseData& thrown)
    {
        constexpr float Shortest = 0.8f; // minimum flight time in seconds
        // Slows down short flights: over 4 m the speed is at most 4 / 0.8 = 5 m/s. A projectile
        // that is slower anyway keeps its speed and flies longer than 0.8 s.
        thrown.Speed = std::min(thrown.Speed, thrown.MaxDistance / Shortest);
        const Vec3 landing = thrown.Position.Horizontal() + thrown.Rotation * engine::Forward * thrown.MaxDistance;
        SkillUtility::ShowSkillRange(thrown.MaxDistance / thrown.Speed + thrown.Kind.DamageDelay, landing,
                                     thrown.SkillDamageType, thrown.DamageRange1, thrown.DamageRange2,
                                     engine::Forward);
    }
};

// ---- Aimed throws: the enemy turns towards its target until it releases the projectile

struct SetSkillThrowBall : ThrowBase {
    Shared<std::string> FirePointName{std::string("Bip001 R Finger0")}, SkillAnimationName{std::string("Skill_2")};
    float StartPro = 0.5f;                // share of the animation until the enemy releases the projectile
    float RotaSpeed = 6, ViewAngle = 120; // turn in degrees per step; field of view in degrees
    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{SkillAnimationName}, {FirePointName}};
    }
    void Fields(Archive& a) override
    {
        ThrowBase::Fields(a);
        a("FirePointName", FirePointName)("SkillAnimationName", SkillAnimationName)("StartPro", StartPro);
        a("RotaSpeed", RotaSpeed)("ViewAngle", ViewAngle);
    }
    // The skill lasts as long as its animation clip, so StartPro can be turned into seconds: with
    // a 2 s clip, 0.5 means a release after 1 s.
    void OnStart() override
    {
        ThrowBase::OnStart();
        SetSkillTime(Self().Body().ClipSeconds(SkillAnimationName));
    }
    // Compares horizontal directions, so a difference in height does not matter. ViewAngle covers
    // both sides: 120 allows up to 60 degrees to the left or right of `forward`.
    bool Sees(Vec3 forward, Vec3 position) const
    {
        return engine::Angle(forward.Horizontal(), (position - GetSelf().Object().Position()).Horizontal()) <=
               ViewAngle / 2;
    }

    // Throws a projectile at `position` and shows a red warning area there during its flight.
    void ThrowAt(const std::string& from, Vec3 position, float high) const
    {
        const SceneObject* hand = GetSelf().Object().Find(from);
        const auto thrown = MakeProjectile((hand ? *hand : GetSelf().Object()).Position());
        thrown->TargetPos = position;
        thrown->BezierHight = high;
        thrown->damageInfo->DamageType = DamageType::BOOM;
        // The duration comes from the speed and the straight distance between the starting point
        // and `position`. The area is drawn as a sector, whatever range type the skill's row has.
        SkillUtility::ShowSkillRange(FlightSeconds(Speed, Distance(thrown->Position, position)), position,
                                     SkillDamageCountType::SECTOR, thrown->DamageRange1, thrown->DamageRange2,
                                     engine::Forward);
        ShowSingleSKill(thrown);
    }
};

struct SetSkillThrowStone : SetSkillThrowBall {
    SetSkillThrowStone() { StartPro = 0.735f; }
};
struct SetSkill_30071 : SetSkillThrowBall {
    SetSkill_30071()
    {
        SkillAnimationName = std::string("Skill_1");
        StartPro = 0.535f;
    }
};

template <class Setup>
struct AimedSkill : EnemySkill<Setup> {
protected:
    // Plans the turning from the skill's start until `seconds`. The view test uses the direction
    // saved here, not the current one, so turning does not widen the field: with 120 degrees, a
    // target more than 60 degrees from the first direction is no longer followed. Plan has to call
    // this before a step uses m_Forward.
    void AimUntil(float seconds)
    {
        m_Forward = this->Owner().Forward();
        this->During(0, seconds, [this](EnemySkillPlan& skill, float elapsed) {
            const SceneObject* target = this->GetTarget();
            if (target && this->skillData->Sees(m_Forward, target->Position()))
                TurnToTarget{this->skillData->RotaSpeed}(skill, elapsed);
        });
    }
    Vec3 m_Forward; // the enemy's direction when the skill began
};

struct SkillThrowBall : AimedSkill<SetSkillThrowBall> {
    void Plan() override
    {
        const float release = skillData->SkillTime() * skillData->StartPro;
        AimUntil(release);
        // A During step makes no call at its end time, so the enemy has stopped turning when Throw
        // runs.
        At(release, [this] { Throw(); });
    }
    void Throw()
    {
        const SceneObject* target = GetTarget();
        if (!target || !skillData->DrSkillData()) return;
        const Vec3 enemyPosition = Owner().Position();
        Vec3 position = target->Position();
        const float distance = Distance(position, enemyPosition),
                    farthest = skillData->DrSkillData()->ReleaseDis.at(1);
        // The view test uses the starting direction, but the replacement point lies along the
        // present one. It keeps the target's distance: a target 5 m away outside the field of view
        // gives a point 5 m ahead.
        if (distance > farthest || !skillData->Sees(m_Forward, position)) // target out of reach: throw straight ahead
            position = enemyPosition + Normalize(Owner().Forward()) * distance;
        skillData->ThrowAt(skillData->FirePointName, position, 2);
    }
};

// ---- Three volleys of rockets from two launchers, scattered around the target

struct SetSkillRocketRMissile : SetSkillThrowBall {
    // Interval counts in animation time and is divided by AnimationSpeedScale in the plan, while
    // Gap is used as it is. With 0.5 and 0.7 the volleys start about 0.71 s apart, and the second
    // rocket follows 0.15 s after the first.
    float AnimationSpeedScale = 0.7f, Interval = 0.5f, Gap = 0.15f; // Interval, Gap: seconds between volleys, rockets
    float RandomRound = 0;                                          // metres by which the rockets are scattered
    int LaunchEffectId = 300109;
    bool IsAimingOn = false; // true: the enemy turns towards its target until the skill ends
    SetSkillRocketRMissile()
    {
        SkillAnimationName = std::string("Skill_3");
        StartPro = 0.3f / 0.7f;
        ClassName = "SkillThrowBallEntity";
        AssetName = "Skill/Rocket";
    }
    void GetRequirements(ModelRequirements& requirements) const override
    {
        // Gap is multiplied by the speed to turn it into animation time: 2 * 0.5 + 0.15 * 0.7 =
        // 1.105 s. This has to fit into the share of the clip after the release, 1 - 3/7, which
        // leads to a clip of about 1.93 s.
        const float after = 2 * Interval + Gap * AnimationSpeedScale; // animation time from first to last rocket
        requirements = {{SkillAnimationName}, {"Bone001", "Bone002"}, after / (1 - StartPro)};
    }
    void Read(EnemySkillReader& row) override { row(RandomRound); }
    void Fields(Archive& a) override
    {
        SetSkillThrowBall::Fields(a);
        a("AnimationSpeedScale", AnimationSpeedScale)("LaunchEffectId", LaunchEffectId);
    }
    void OnStart() override
    {
        SetSkillThrowBall::OnStart();
        // The base method has just set the clip's length at normal speed. Played at 0.7, a 2.1 s
        // clip takes 3 s; without the division the skill would end before its animation.
        SetSkillTime(SkillTime() / AnimationSpeedScale);
    }
};

struct SetSkillAMMissiles : SetSkillRocketRMissile {
    SetSkillAMMissiles()
    {
        SkillAnimationName = std::string("Skill_4");
        StartPro = 0.23f;
        AssetName = "Skill/Boss_AlloyMecha_Rocket";
        AnimationSpeedScale = 0.9f;
        Interval = 0.91f;
        Gap = 0.2f;
        LaunchEffectId = 200305;
        IsAimingOn = true;
    }
};

struct SkilRocketRMissile : AimedSkill<SetSkillRocketRMissile> {
    void Plan() override
    {
        const float speed = skillData->AnimationSpeedScale, first = skillData->SkillTime() * skillData->StartPro;
        // OnEnd of the base class sets the play speed back to 1, so the change does not outlast
        // the skill.
        Self().SetPlaySpeed(speed);
        AimUntil(skillData->IsAimingOn ? skillData->SkillTime() : first);
        for (int volley = 0; volley < 3; ++volley) {
            const float at = first + skillData->Interval / speed * float(volley);
            At(at, [this] {
                The<EffectManager>().AddGameEffect(skillData->LaunchEffectId, 6, Owner().Position(),
                                                   Owner().Rotation());
                Launch("Bone001");
            });
            At(at + skillData->Gap, [this] { Launch("Bone002"); });
        }
    }
    // Reads the target's position anew for each rocket, so later ones follow a target that moves.
    // Both axes are drawn separately, which scatters the rockets over a square: a RandomRound of 2
    // gives up to 2 m along each axis. Without a target this rocket is left out, but later steps
    // still run.
    void Launch(const char* pod)
    {
        const SceneObject* target = GetTarget();
        if (!target) return;
        const float spread = skillData->RandomRound;
        auto& random = The<engine::Random>();
        const Vec3 offset{random.Float(-spread, spread), 0, random.Float(-spread, spread)};
        skillData->ThrowAt(pod, target->Position() + offset, 5);
    }
};

}

void RegisterEnemyThrows(engine::Tasks& tasks)
{
    tasks.Add<SetSkillCommonThrowByEnemy, SkillCommonThrow, SetCommonSkillThrow, CommonSkillThrow, SetSkillThrowBall,
              SetSkillThrowStone, SetSkill_30071, SkillThrowBall, SetSkillRocketRMissile, SetSkillAMMissiles,
              SkilRocketRMissile>();
    // These names reuse existing classes, because the variants differ in their setup types, whose
    // constructors choose the clip, the release share and similar values.
    tasks.Add<SkillThrowBall>("SkillThrowStone");
    tasks.Add<SkillThrowBall>("Skill_30071");
    tasks.Add<SkilRocketRMissile>("SkillAMMissiles");
}

}
