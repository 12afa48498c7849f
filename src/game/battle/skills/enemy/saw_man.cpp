/*
 * Schedules the Saw Man's attacks on timelines and runs the cutscene that sets him on fire. A
 * setup task supplies distances, speeds and a duration, in several cases measured from an
 * animation; the plan then places movement, warnings and hits along that time. The slam and the
 * leap fix their travel distance when the plan starts, so that warning and hit agree. Burning is
 * looked up at the moment when fire would appear, so a buff gained or lost during a skill takes
 * effect at once. The cutscene instead waits for events and ends when one of them reports the
 * change of state.
 */
#include "game/battle/actors/targetable_object.h"
#include "game/battle/combat/residue.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/boss_enemy.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/skills/enemy/throw_base.h"
#include "game/core/constants.h"
#include "game/core/enums/battles.h"
#include "game/data/rows/fighters.h"

// Skills of the Saw Man: two slams, a charge, a leap and a scream. While he burns, each skill also creates fire.
namespace game {

namespace {

constexpr ResidueId SawFire = 2001;
constexpr ResidueId LandingFire = 2002;

bool IsBurning(const Enemy& enemy) { return enemy.IsHaveBuff(BuffType::BLAZING_FIRE); }

// ---- Two slams while the Saw Man moves towards his target

struct SetSkillRecklessSlam : ThrowBase { // Speed: speed of the fireball that each slam sends out
    float MoveSpeed = 5, RotaSpeed = 3, MoveDistance = 1.5f, Acceleration = 0; // Acceleration: speed lost per second
    float FireBallMaxDistance = 4, FireBallDamageRange1 = 2, FireBallDamageRange2 = 360;
    SetSkillRecklessSlam()
    {
        ClassName = "SkillFireBallEntity";
        AssetName = "Skill/FireBall";
        Speed = 7;
    }
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{"Skill_1_2"}}; }
    void Fields(Archive& a) override
    {
        ThrowBase::Fields(a);
        a("MoveSpeed", MoveSpeed)("RotaSpeed", RotaSpeed)("MoveDistance", MoveDistance)("Acceleration", Acceleration);
        a("FireBallMaxDistance", FireBallMaxDistance)("FireBallDamageRange1", FireBallDamageRange1);
        a("FireBallDamageRange2", FireBallDamageRange2);
    }
    void OnStart() override
    {
        ThrowBase::OnStart();
        // Replaces the duration that ThrowBase::OnStart took from the row, so it has to follow
        // that call.
        SetSkillTime(Self().Body().ClipSeconds("Skill_1_2"));
    }
};

struct SkillRecklessSlam : EnemySkill<SetSkillRecklessSlam> {
    void Plan() override
    {
        const SetSkillRecklessSlam& setup = *skillData.Get();
        // Without a row there is no range for the warning, so the plan stays empty: no animation,
        // movement or slam.
        if (!setup.DrSkillData()) return;
        const float duration = setup.SkillTime(), second = 0.47f * duration;
        Self().Body().Play("Skill_1_2", 0.13f);
        // The second slam hits its red warning area, even if the target steps back. The warning for the first slam
        // was shown earlier.
        const SceneObject* target = GetTarget();
        // MoveDistance is the gap left in front of the target. Without a target, the large number
        // makes the clamp below choose the longest run.
        const float far = target ? Distance(target->Position(), Owner().Position()) - setup.MoveDistance : 1000;
        // The limit of 0.38 comes from the two stretches below: 0.33 of the duration at full speed
        // and 0.06 at 0.8 of it, about 0.378 together. With 2 s and a speed of 5, run is 3.3 m and
        // the limit 3.8 m; a target 6 m away gives 4.5 m, cut to 3.8 m. A target nearer than
        // MoveDistance gives 0, and he slams on the spot.
        const float run = 0.33f * duration * setup.MoveSpeed,
                    distance = std::clamp(far, 0.f, 0.38f * duration * setup.MoveSpeed);
        const Vec3 forward = Normalize(Owner().Forward());
        const auto& range = setup.DrSkillData()->SkillRange;
        // Placed where the movement is to end, and shown until the moment of the second slam.
        At(0, WarningArea{Owner().Position() + forward * distance, second, range.at(0), range.at(1), forward});
        At(0.09f * duration, [this] { Slam(); });
        // The setup stores the speed lost per second as a positive number, while Lunge expects an
        // increase, hence the minus sign.
        Lunge charge{.Speed = setup.MoveSpeed,
                     .Acceleration = -setup.Acceleration,
                     .TurnSpeed = setup.RotaSpeed,
                     .StopDistance = 0,
                     .MaxDistance = std::min(distance, run)};
        During(0.08f * duration, 0.41f * duration, charge);
        charge.Speed *= 0.8f;
        // The slower stretch gets what the first one leaves over: 3.8 m less 3.3 m is 0.5 m. If
        // the whole distance fits into the first stretch, this is 0 and he stands still until the
        // second slam.
        charge.MaxDistance = distance - charge.MaxDistance;
        During(0.41f * duration, second, charge);
        At(second, [this] { Slam(); });
    }

private:
    void Slam()
    {
        const SetSkillRecklessSlam& setup = *skillData.Get();
        // The slam itself hits whether he burns or not; only the fireball depends on the fire.
        setup.SkillDamage(Owner().Position());
        if (!setup.DrSkillData() || !IsBurning(Self())) return;
        const Vec3 forward = Normalize(Owner().Forward()), from = Owner().Position() + forward * 3;
        const auto ball = setup.MakeProjectile(from);
        ball->Rotation = engine::LookRotation(forward);
        ball->MaxDistance = setup.FireBallMaxDistance;
        // As a sector, the ball reads its two ranges as radius and angle. The default 360 degrees
        // make a full circle, which is why the warning below needs only the radius.
        ball->SkillDamageType = SkillDamageCountType::SECTOR;
        ball->DamageRange1 = setup.FireBallDamageRange1;
        ball->DamageRange2 = setup.FireBallDamageRange2;
        // Called directly instead of through At, so it appears at once. It marks the end of the
        // flight: with the default distance of 4 m, that is 7 m in front of the Saw Man.
        WarningArea{from + forward * ball->MaxDistance, FlightSeconds(ball->Speed, ball->MaxDistance),
                    ball->DamageRange1}(*this, 0);
        ShowSingleSKill(ball);
    }
};

// ---- A charge with the saw

struct SetSkillDeathChainsaw : Charge {
    float MoveTime = 0.95f; // seconds that the Saw Man runs
    int AtkNum = 3;         // number of hits
    float AddResidueIntervalTime = 0.15f;
    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{"Skill_2_2", "Skill_2_3"}};
    }
    void Read(EnemySkillReader& row) override
    {
        // These numbers come from the row; AddResidueIntervalTime is not among them and keeps its
        // own value.
        row(MoveTime)(MoveSpeed)(RotaSpeed)(StopDistance)(Acceleration)(AtkInterval)(AtkNum);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        // MoveTime is read from the row during the base call, so the sum must come afterwards. A
        // run of 0.95 s and a closing animation of 0.8 s give 1.75 s.
        SetSkillTime(MoveTime + Self().Body().ClipSeconds("Skill_2_3"));
    }
    // The run is shorter than the skill time, which also contains the closing animation.
    float RunTime() const override { return MoveTime; }
};

struct SkillDeathChainsaw : EnemySkill<SetSkillDeathChainsaw> {
    void Plan() override
    {
        SetSkillDeathChainsaw& setup = *skillData.Get();
        const float run = setup.MoveTime;
        // The counters belong to the task object, so without this reset a repeated charge would
        // start with its hits already used up.
        m_AtkCount = 0;
        m_AtkIntervalCount = 0;
        Self().SetPlaySpeed(0.8f);
        Self().Body().Play("Skill_2_2", 0.13f);
        During(0, run, [this](EnemySkillPlan&, float elapsed) { HitAtInterval(elapsed); });
        During(0, run, setup.MakeLunge());
        During(0, run, Repeat{setup.AddResidueIntervalTime, [this] { LeaveFire(); }});
        At(run, [this] {
            Self().SetPlaySpeed(1);
            Self().Body().Play("Skill_2_3", 0.05f);
        });
        // The fire outlasts the run by 3 s.
        m_FireEnd = The<engine::Clock>().GameTime() + run + 3;
    }
    void OnEnd() override
    {
        // A skill that ends during the run does not reach the step that restores the speed, so it
        // is restored here too.
        Self().SetPlaySpeed(1);
        EnemySkillPlan::OnEnd();
    }

private:
    void HitAtInterval(float elapsed)
    {
        m_AtkIntervalCount += elapsed;
        // The tolerance accepts a sum of frame times that rounding leaves just below the interval;
        // otherwise the hit would slip to the next update.
        if (m_AtkIntervalCount < skillData->AtkInterval - engine::Clock::TimeTolerance) return;
        // With AtkNum 3 the third hit still passes. After it the elapsed time is no longer reset,
        // so every later update of the run ends at this line.
        if (++m_AtkCount > skillData->AtkNum) return;
        // Time beyond the interval is dropped, not carried over: with an interval of 0.15 s and
        // updates of 0.04 s, hits come every 0.16 s.
        m_AtkIntervalCount = 0;
        skillData->SkillDamage(Owner().Position());
    }
    void LeaveFire() // leaves fire on the Saw Man's path; all of this fire ends at m_FireEnd
    {
        if (!IsBurning(Self())) return;
        auto fire = engine::MakePooled<ResidueBaseData>(SawFire);
        fire->Position = Owner().Position().Horizontal();
        fire->AttackObject = &Self();
        fire->TargetLayer = Constant::Layer::PlayerLayerMask;
        // Later pieces live shorter so that the whole path goes out together. In a run of 0.95 s,
        // fire left at 0.15 s lasts 3.8 s and fire left at 0.9 s lasts 3.05 s.
        fire->DurationTime = float(m_FireEnd - The<engine::Clock>().GameTime());
        The<engine::Entities>().Show<ResidueBase>(std::move(fire));
    }

    float m_AtkIntervalCount = 0;
    int m_AtkCount = 0;
    double m_FireEnd = 0; // game time in seconds at which the fire on the Saw Man's path ends
};

// ---- A leap straight ahead

struct SetSkillDesperateLeap : EnemySkillBaseAction {
    float MoveSpeed = 5, StopDistance = 1.3f, Acceleration = 0, MoveTime = 0.97f;
    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{"Skill_3"}, {}, MoveTime + 0.2f};
    }
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("MoveSpeed", MoveSpeed)("StopDistance", StopDistance)("Acceleration", Acceleration)("MoveTime", MoveTime);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        // The 0.2 s match those added to MoveTime in GetRequirements. An animation of 1.17 s gives
        // a skill of 0.97 s, which just contains the default MoveTime.
        SetSkillTime(Self().Body().ClipSeconds("Skill_3") - 0.2f);
    }
};

struct SkillDesperateLeap : EnemySkill<SetSkillDesperateLeap> {
    static constexpr float Reach = 4; // metres from the Saw Man's landing point forward to the hit
    void Plan() override
    {
        const SetSkillDesperateLeap& setup = *skillData.Get();
        const SceneObject* target = GetTarget();
        if (!setup.DrSkillData()) return;
        // StopDistance is used up here, when the distance is fixed; the Lunge below gets 0 so that
        // it does not stop early.
        const float far = target ? Distance(target->Position(), Owner().Position()) - setup.StopDistance : 1000;
        // With the default values the leap covers at most 4.85 m. A target 4 m away gives 2.7 m,
        // and the warning lies Reach beyond that, 6.7 m ahead.
        const float distance = std::clamp(far, 0.f, setup.MoveSpeed * setup.MoveTime);
        At(0, WarningArea{Owner().Position() + Normalize(Owner().Forward()) * (distance + Reach), setup.MoveTime,
                          setup.DrSkillData()->SkillRange.at(0)});
        During(0, setup.MoveTime, // the Saw Man leaps to the red warning area, even if the target comes nearer
               Lunge{.Speed = setup.MoveSpeed,
                     .Acceleration = setup.Acceleration,
                     .StopDistance = 0,
                     .MaxDistance = distance});
        // Reach is added to the landing point, as it was for the warning, so the hit falls on the
        // marked area.
        At(setup.MoveTime, Strike{.ForwardOffset = Reach});
        At(setup.MoveTime, [this] { LeaveFire(); });
    }

private:
    void LeaveFire() // leaves a fire that explodes after 1.5 s
    {
        if (!IsBurning(Self())) return;
        auto fire = engine::MakePooled<ResidueBaseData>(LandingFire);
        fire->Position = (Owner().Position() + Normalize(Owner().Forward()) * 3.5f).Horizontal();
        fire->AttackObject = &Self();
        fire->TargetLayer = Constant::Layer::PlayerLayerMask;
        // The explosion deals the same share of the attack as the skill's own hit, computed at
        // landing.
        fire->OtherDamageValue = skillData->GetSKillDamageValue();
        // The row exists here, because Plan schedules this step only after checking it. The
        // explosion affects the same kinds of object as the skill.
        const auto& whom = skillData->DrSkillData()->SkillObject;
        fire->ApplyDamageObjectTypes = {whom.begin(), whom.end()};
        // Has to come before Show: the warning reads position and range from the fire, and the
        // pointer is empty once it has been moved.
        WarningArea{fire->Position, 1.5f, fire->DamageRange}(*this, 0);
        The<engine::Entities>().Show<Boss_41010_Skill_3_Residue>(std::move(fire));
    }
};

// ---- A scream that deals damage while it lasts

struct SetSkillScreamInPain : EnemySkillBaseAction {
    float AtkInterval = 0.15f, AtkTime = 1; // seconds between hits; seconds in which the scream deals damage
    void GetRequirements(ModelRequirements& requirements) const override { requirements = {{"Skill_2"}}; }
    void Read(EnemySkillReader& row) override { row(AtkInterval); }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        const float duration = Self().Body().ClipSeconds("Skill_2");
        // With an animation of 2.5 s the skill lasts 1.6 s and deals damage during the first 1 s.
        // This replaces the default AtkTime.
        SetSkillTime(0.64f * duration);
        AtkTime = 0.4f * duration;
    }
};

struct SkillScreamInPain : EnemySkill<SetSkillScreamInPain> {
    void Plan() override
    {
        At(0, Strike{});
        // Starts one interval late because the Strike above already hits at time 0.
        Every(skillData->AtkInterval, skillData->AtkInterval, skillData->AtkTime, [this] {
            skillData->SkillDamage(Owner().Position());
            if (IsBurning(Self()))
                ResidueBase::Create(Residues::SmallFire, Owner().Position(), &Self(),
                                    Constant::Layer::PlayerLayerMask);
        });
    }
};

// ---- The Saw Man sets himself on fire

constexpr int RagingFire = 30101;

struct SkillRagingFire : EnemySkill<EnemySkillBaseAction> {
    // He is both source and receiver of the buff; this skill strikes nobody.
    void Plan() override { Self().AddBuff(&Self(), RagingFire); }
};

// The Saw Man sets himself on fire in a cutscene. He is invincible until it ends, and then has full HP again.
struct SkillRagingFire_TimeLine : EnemySkill<EnemySkillBaseAction> {
    void Plan() override
    {
        // Cleared for each run; a value left from an earlier cutscene would let OnUpdate finish at
        // once.
        m_IsShowBossEnd = false;
        for (const StatusEffect effect :
             {StatusEffect::CannotBeSelected, StatusEffect::CannotBeHurt, StatusEffect::Invincible})
            Hold(effect);
        m_CutsceneEvents.Begin();
        // The handler is in place before the request below goes out, so the answer cannot be
        // missed. One type of event makes him rise during the scene, another marks its end; `|=`
        // keeps that mark when further events follow.
        m_CutsceneEvents.On<BattleBossShowResponseEventArgs>([this](const auto& e) {
            if (e.ExhibitType == BossExhibitEnum::CONTINUATIONANI) Rise();
            m_IsShowBossEnd |= e.ExhibitType == BossExhibitEnum::CHANGESTATE;
        });
        m_CutsceneEvents.After(1, [] { Fire(BattleBossShowRequestEventArgs{BossExhibitEnum::CHANGESTATE, {}}); });
    }
    // The cutscene's event decides how long this task runs, not the skill time. Without setup data
    // it fails at once.
    Status OnUpdate() override
    {
        if (!skillData) return Status::Failure;
        if (!m_IsShowBossEnd) return Status::Running;
        // Adds just the missing HP: 350 of 1000 gives 650. Only a BossEnemy is healed.
        if (dynamic_cast<BossEnemy*>(&Self())) Self().AddHP(Self().MaxHp() - Self().CurHp());
        TipManger::Boss_EleSawMan_CanageStage();
        return Status::Success;
    }
    void OnEnd() override
    {
        // The handlers hold a pointer to this task, so they must be gone when it ends, also if it
        // is interrupted before the cutscene is over.
        m_CutsceneEvents.End();
        EnemySkillPlan::OnEnd();
    }

private:
    void Rise()
    {
        Self().Body().Play("Skill_5_2");
        // The same buff as in SkillRagingFire, added at this point of the scene instead of at the
        // start.
        Self().AddBuff(&Self(), RagingFire);
        if (const SceneObject* target = GetTarget()) Owner().LookAt(target->Position());
    }
    engine::NotCopied<Scope> m_CutsceneEvents;
    bool m_IsShowBossEnd = false;
};

}

void RegisterSawMan(engine::Tasks& tasks)
{
    tasks.Add<SetSkillRecklessSlam, SkillRecklessSlam, SetSkillDeathChainsaw, SkillDeathChainsaw,
              SetSkillDesperateLeap, SkillDesperateLeap, SetSkillScreamInPain, SkillScreamInPain, SkillRagingFire,
              SkillRagingFire_TimeLine>();
    // SkillRagingFire needs no numbers of its own, so the base class serves as its setup under
    // this name.
    tasks.Add<EnemySkillBaseAction>("SetSkillRagingFire");
}

}
