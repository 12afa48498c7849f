#include "engine/base/clock.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/enemies/skill_effect_control.h"
#include "game/battle/skills/enemy/enemy_skill.h"
#include "game/battle/skills/enemy/skill_ray.h"
#include "game/core/common_utility.h"
#include "game/data/rows/fighters.h"

// Skills of bosses that prepare and then fire a beam. The beam moves along a line or follows the leader.
namespace game {

namespace {

struct BeamBase : EnemySkillBaseAction {
    Shared<Target> TargetObj;                   // object that the beam follows: the heroes' leader; null: LockTarget
    std::string StartName = "RaySweepingPoint"; // part of the boss where the beam starts
    float Skill31Scale = 1;                     // playback speed of the preparation animation
    bool IsLine = false;
    float Speed = 0;          // of the beam's end point
    float FollowDistance = 0; // metres from its target at which the beam stops following
    float BurnInterval = 0;   // seconds between burns
    float LineLength = 0;     // only for a line, in metres
    float BlastDelay = 0;     // only for a line: seconds until the beam's trace explodes
    void Read(EnemySkillReader& row) override
    {
        row(Speed)(FollowDistance)(BurnInterval);
        if (IsLine) row(LineLength)(BlastDelay);
    }
    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{"Skill_3_1", "Skill_3_2"}, {StartName}};
    }
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("TargetObj", TargetObj)("Skill31Scale", Skill31Scale);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        if (!DrSkillData()) return;
        AttackTime = Self().Body().ClipSeconds("Skill_3_1") / Skill31Scale;
        // KeepTime: seconds that the beam burns. A beam along a line continues to burn after this task has ended.
        KeepTime =
            IsLine ? CommonUtility::GetRound(LineLength / Speed * DeltaTime(), 3) : DrSkillData()->SkillDuration;
        SetSkillTime(AttackTime + KeepTime);
    }
    float BurnDistance() const // returns the metres between two burns
    {
        return (std::floor(BurnInterval / engine::Clock::StepSeconds + 0.01f) + 1) * engine::Clock::StepSeconds *
               Speed;
    }
    float AttackTime = 0, KeepTime = 0;
};

struct SetSkillRayLine : BeamBase {
    SetSkillRayLine()
    {
        StartName = "eyes_bone";
        Skill31Scale = 2;
        IsLine = true;
    }
};
struct SetSkillRaySweepingLine : BeamBase {
    SetSkillRaySweepingLine() { IsLine = true; }
};

template <class Entity>
struct Beam : EnemySkill<BeamBase> {
    // True if the beam leaves a trace of explosions, which only happens if `IsLine` is true.
    static constexpr bool LeavesBlasts = std::is_same_v<Entity, SkillRaySweepingEntity>;
    void Plan() override
    {
        const BeamBase& setup = *skillData.Get();
        Self().SetPlaySpeed(setup.Skill31Scale);
        Self().UseSkill(setup.SkillId, "Skill_3_1", 0.1f);
        const Vec3 begin = Owner().Position() + Normalize(Owner().Forward()) * 5;
        if (setup.IsLine) {
            const Vec3 forward = Normalize(Owner().Forward());
            const float blasts = LeavesBlasts ? setup.LineLength / setup.Speed + setup.BlastDelay : 0;
            SkillUtility::ShowSkillPath(setup.AttackTime + blasts, begin + forward * setup.BurnDistance(),
                                        begin + forward * std::floor(setup.LineLength / setup.BurnDistance()) *
                                                    setup.BurnDistance(),
                                        setup.DrSkillData()->SkillRange.at(0));
        } else {
            if (Leader()) { // shows a red warning area from the beam's first point to the leader
                const Vec3 from = PointBefore(*Leader()), to = Leader()->Position(), direction = Normalize(to - from);
                SkillUtility::ShowSkillPath(
                    setup.AttackTime + setup.BurnInterval, from + direction * setup.BurnDistance(),
                    to - direction * setup.FollowDistance, setup.DrSkillData()->SkillRange.at(0));
            }
            During(0, setup.AttackTime, [this] {
                const SceneObject* leader = Leader();
                const Vec3 direction = leader ? (leader->Position() - Owner().Position()).Horizontal() : Vec3{};
                if (direction != Vec3{}) Owner().SetForward(direction);
            });
        }
        At(setup.AttackTime, [this, begin] {
            Self().SetPlaySpeed(1);
            Self().Body().Play("Skill_3_2");
            Fire(begin);
        });
    }

private:
    SceneObject* Leader() const
    {
        SceneObject* leader = skillData->TargetObj.Get().Get();
        return leader ? leader : GetTarget();
    }
    Vec3 PointBefore(const SceneObject& leader) const
    {
        return leader.Position() + Normalize(Owner().Position() - leader.Position()) * 2.5f;
    }
    void Fire(Vec3 begin)
    {
        const BeamBase& setup = *skillData.Get();
        SceneObject* leader = Leader();
        if (!setup.IsLine && !leader) return;
        const auto& effects = Owner().template Need<SkillEffectControl>();
        auto beam = engine::MakePooled<SkillRaySweepingObjData>(effects.GetEffectIDbySkillName("SkillRaySweeping"));
        if (!setup.IsLine) // a beam that follows the leader starts in front of the leader
            begin = PointBefore(*leader);
        beam->Position = begin;
        beam->StartObj = Owner().Find(setup.StartName);
        beam->AttackObject = &Self();
        beam->TargetObj = leader;
        beam->Damage = MakeHit(&Self());
        beam->Damage->Damage = setup.GetSKillDamageValue();
        beam->Move_Speed = setup.Speed;
        beam->FollowDis = setup.FollowDistance;
        beam->DamageRate = setup.BurnInterval;
        beam->Boom_Range = setup.DrSkillData()->SkillRange.at(0);
        beam->Time = setup.KeepTime;
        beam->IsLineAttack = setup.IsLine;
        beam->BurnDis = setup.LineLength;
        beam->DelayTime = setup.BlastDelay;
        beam->BoomEffectID = effects.GetEffectIDbySkillName("SkillRaySweeping_Boom");
        beam->LandEffectID = effects.GetEffectIDbySkillName("Skill_3");
        The<engine::Entities>().Show<Entity>(std::move(beam));
    }
};

}

void RegisterBeamSkills(engine::Tasks& tasks)
{
    tasks.Add<SetSkillRayLine, SetSkillRaySweepingLine>();
    tasks.Add<BeamBase>("SetSkillRaySweepingByEnemy");
    tasks.Add<Beam<SkillRayEntity>>("SkillRayLine");
    tasks.Add<Beam<SkillRaySweepingEntity>>("SkillRaySweeping");
    tasks.Add<Beam<SkillRaySweepingEntity>>("SkillRaySweepingLine");
}

}
