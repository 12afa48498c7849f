#include "engine/base/random.h"
#include "game/battle/enemies/actor_body.h"
#include "game/battle/skills/enemy/throw_base.h"
#include "game/data/rows/fighters.h"

// Skills of the Samurai: a cut, a spin, a teleport, and lightning along the ground.
namespace game {

namespace {

struct SetSkillJuHeZhan : EnemySkillBaseAction {
    SetSkillJuHeZhan() { SkillId = 1000; }
};
struct SkillJuHeZhan : EnemySkill<SetSkillJuHeZhan> { // a cut that hits immediately
    void Plan() override { At(0, Strike{}); }
};

// ---- A spin towards the Samurai's target

struct SetSkillSpinForward : Charge {
    std::string ActionName1, ActionName2; // names of the animations during the spin and at its end
    SetSkillSpinForward()
    {
        SkillId = 1002;
        RotaSpeed = 2;
        AtkInterval = 0.5f;
    }
    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{ActionName1, ActionName2}};
    }
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("ActionName1", ActionName1)("ActionName2", ActionName2)("MoveSpeed", MoveSpeed)("RotaSpeed", RotaSpeed);
        a("Acceleration", Acceleration)("StopDistance", StopDistance)("AtkInterval", AtkInterval);
    }
};

struct SkillSpinForward : EnemySkill<SetSkillSpinForward> {
    void Plan() override
    {
        SetSkillSpinForward& setup = *skillData.Get();
        const float duration = setup.SkillTime();
        Self().Body().Play(setup.ActionName1, 0.2f);
        During(0, duration, Repeat{setup.AtkInterval, [this] {
                                       GroundEffect{}(*this, 0);
                                       skillData->SkillDamage(Owner().Position());
                                   }});
        During(0, duration, setup.MakeLunge());
        At(duration, [this] { Self().Body().Play(skillData->ActionName2, 0.1f); });
    }
};

// ---- Teleport

struct SetSkillFlash : EnemySkillBaseAction {
    float FlashDis = 4; // metres that the Samurai teleports; replaced by SkillApplyValue of the skill's row
    std::vector<int> nextSkillList;
    SetSkillFlash() { SkillId = 1003; }
    void Fields(Archive& a) override
    {
        EnemySkillBaseAction::Fields(a);
        a("nextSkillList", nextSkillList);
    }
    void OnStart() override
    {
        EnemySkillBaseAction::OnStart();
        if (DrSkillData()) FlashDis = float(DrSkillData()->SkillApplyValue);
    }
};

struct SkillFlash : EnemySkill<SetSkillFlash> {
    void Plan() override
    {
        if (const SceneObject* target = GetTarget()) Owner().LookAt(target->Position());
        Teleport(Self(), Owner().Position() + Normalize(Owner().Forward()) * skillData->FlashDis);
        At(skillData->SkillTime(), [this] { ChooseNextSkill(Self(), skillData->nextSkillList); });
    }
};

// ---- Lightning, in a fan or in two rings

struct Lightning : ThrowBase {
    float MaxDistance = 9, DamageIntervalTime = 0.15f; // range of a bolt in metres; seconds between its hits
    float WarnTime = 1;                                // seconds from warning to strike, as set in the behaviour tree
    int EffectDirCount = 3;
    Lightning()
    {
        ClassName = "SkillThunderEntity";
        AssetName = "Skill/boss1_thunder";
        Speed = 10;
    }
    void Fields(Archive& a) override
    {
        ThrowBase::Fields(a);
        a("MaxDistance", MaxDistance)("DamageIntervalTime", DamageIntervalTime)("WarnTime", WarnTime);
        a("EffectDirCount", EffectDirCount);
    }

    struct Fan {
        Vec3 From, Forward;
        // direction of the first bolt; angle between two bolts; both in degrees to the right
        float FirstAngle, AngleStep;
    };
    std::shared_ptr<SkillSingleBaseData> Bolt(const Fan& fan, int i) const
    {
        const Vec3 direction =
            engine::AngleAxis(fan.FirstAngle + fan.AngleStep * float(i), engine::Up) * fan.Forward.Horizontal();
        auto bolt = MakeProjectile(fan.From);
        bolt->Rotation = engine::LookRotation(direction);
        bolt->MaxDistance = MaxDistance;
        bolt->DamageIntervalTime = DamageIntervalTime;
        return bolt;
    }
    void ShowWarnings(const Fan& fan, float seconds) const
    {
        for (int i = 0; DrSkillData() && i < EffectDirCount; ++i) ShowHitWarning(*Bolt(fan, i), seconds);
    }
    void LaunchBolts(const Fan& fan) const
    {
        for (int i = 0; DrSkillData() && i < EffectDirCount; ++i) ShowSingleSKill(Bolt(fan, i));
    }
    Fan FanAtTarget(float first, float angleStep) const // a fan of bolts in the direction of the target
    {
        const SceneObject &object = GetSelf().Object(), *target = LockTarget.Get().Get();
        const Vec3 offset = target ? (target->Position() - object.Position()).Horizontal() : Vec3{};
        return {object.Position(), Normalize(offset == Vec3{} ? object.Forward() : offset), first, angleStep};
    }
};

struct SetSkillThunderSlash : Lightning {
    float EffectAngle = 90;
    SetSkillThunderSlash() { SkillId = 1005; }
    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{"Skill_6_1", "Skill_6_2"}};
    }
    void Fields(Archive& a) override
    {
        Lightning::Fields(a);
        a("EffectAngle", EffectAngle);
    }
    void OnStart() override
    {
        Lightning::OnStart();
        ShowWarnings(Bolts(), WarnTime);
    }
    Fan Bolts() const // returns bolts from left to right; the fan points slightly left
    {
        return FanAtTarget(-EffectAngle / 2, EffectAngle / float(std::max(EffectDirCount, 1)));
    }
};

struct SkillThunderSlash : EnemySkill<SetSkillThunderSlash> {
    void Plan() override
    {
        Self().Body().Play("Skill_6_1");
        Lightning::Fan bolts = skillData->Bolts();
        bolts.Forward = Owner().Forward();
        skillData->LaunchBolts(bolts);
        At(skillData->SkillTime(), [this] { Self().Body().Play("Skill_6_2"); });
    }
};

struct SetSkillThunderAndLightning : Lightning {
    float EffectInterval = 1; // seconds between the first and the second ring of lightning bolts
    SetSkillThunderAndLightning() { SkillId = 1004; }
    void GetRequirements(ModelRequirements& requirements) const override
    {
        requirements = {{"Skill_5_1", "Skill_5_2"}};
    }
    void Fields(Archive& a) override
    {
        Lightning::Fields(a);
        a("EffectInterval", EffectInterval);
    }
    void OnStart() override
    {
        Lightning::OnStart();
        ShowWarnings(Ring(0), WarnTime);
    }
    Fan Ring(float offset) const
    {
        const float angleStep = 360 / float(std::max(EffectDirCount, 1));
        return FanAtTarget(offset + angleStep, angleStep);
    }
};

struct SkillThunderAndLightning : EnemySkill<SetSkillThunderAndLightning> {
    void Plan() override
    {
        Self().Body().Play("Skill_5_1");
        // Both rings are created now, so that they have the same centre even if the Samurai moves in between.
        Lightning::Fan first = skillData->Ring(0), second = skillData->Ring(45);
        first.Forward = second.Forward = Owner().Forward();
        skillData->LaunchBolts(first);
        skillData->ShowWarnings(second, skillData->EffectInterval);
        Run([second, set = skillData.Get()]() -> engine::Routine {
            co_await engine::Seconds(set->EffectInterval);
            set->LaunchBolts(second);
        });
        At(skillData->SkillTime(), [this] { Self().Body().Play("Skill_5_2"); });
    }
};

}

void RegisterSamurai(engine::Tasks& tasks)
{
    tasks.Add<SetSkillJuHeZhan, SkillJuHeZhan, SetSkillSpinForward, SkillSpinForward, SetSkillFlash, SkillFlash,
              SetSkillThunderSlash, SkillThunderSlash, SetSkillThunderAndLightning, SkillThunderAndLightning>();
}

}
