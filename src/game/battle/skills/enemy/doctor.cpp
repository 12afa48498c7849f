/*
 * Plans the Doctor's skills, two as timed steps and two as immediate throws. One bone saw attack
 * repeats its damage during a single long run, the other places three strikes around a phase of
 * turning and a short dash. The throws act while the plan is being made, so the projectile and its
 * warning appear at the very start of the skill.
 */
#include "game/battle/enemies/actor_body.h"
#include "game/battle/skills/enemy/throw_base.h"
#include "game/data/rows/fighters.h"

// Skills of the Doctor: attacks with a bone saw, a flying saw, and a bottle of poison.
namespace game {

namespace {

// ---- Attacks with the bone saw, while the Doctor charges at his target

struct SetSkillBoneSaw : Charge {
    void Fields(Archive& a) override
    {
        // Charge has no Fields of its own, so its values are listed here for both attacks.
        EnemySkillBaseAction::Fields(a);
        a("MoveSpeed", MoveSpeed)("RotaSpeed", RotaSpeed)("StopDistance", StopDistance)("Acceleration", Acceleration);
        a("AtkInterval", AtkInterval);
    }
};
struct SetSkillBoneSawSlashOne : SetSkillBoneSaw {
    SetSkillBoneSawSlashOne()
    {
        SkillId = 3001;
        // Matches the strike at time 0 in the skill's plan: the warned path then begins where the
        // enemy stands, not where it is after AtkInterval seconds.
        StrikesAtOnce = true;
    }
};
struct SetSkillBoneSawSlashTwo : SetSkillBoneSaw {
    SetSkillBoneSawSlashTwo() { SkillId = 3002; }
};

struct SkillBoneSawSlashOne : EnemySkill<SetSkillBoneSawSlashOne> { // an attack that hits several times
    void Plan() override
    {
        // The setup is not const here, because MakeLunge clears the stored warning distance and
        // the lunge writes its speed back to MoveSpeed.
        SetSkillBoneSawSlashOne& setup = *skillData.Get();
        At(0, Strike{});
        // Repeat sums up the step lengths before it hits, so it does not double the strike at 0.
        // It is planned before the lunge and therefore damages the area around the enemy's
        // position before that step's movement.
        During(0, setup.SkillTime(), Repeat{setup.AtkInterval, [this] {
                                                GroundEffect{.ForwardOffset = 3}(*this, 0);
                                                skillData->SkillDamage(Owner().Position());
                                            }});
        During(0, setup.SkillTime(), setup.MakeLunge());
    }
};

struct SkillBoneSawSlashTwo : EnemySkill<SetSkillBoneSawSlashTwo> { // three hits; the Doctor runs before the third
    void Plan() override
    {
        const SetSkillBoneSawSlashTwo& setup = *skillData.Get();
        // For a duration of 2 s, the strikes fall at 0, 0.18 and 0.94 s, the turning lasts from
        // 0.16 to 0.82 s, and the run from there to the last strike.
        const float duration = setup.SkillTime(), run = 0.41f * duration, last = 0.47f * duration;
        Lunge drive{
            .Speed = 0, .TurnSpeed = setup.RotaSpeed, .StopDistance = setup.StopDistance, .TurnsAfterStop = false};
        At(0, Strike{});
        At(0.09f * duration, Strike{});
        During(0.08f * duration, run, drive);
        // The first During holds its own copy of `drive`, so these changes affect the second phase
        // alone. A MoveSpeed of 5 gives a run at 4 m/s, which a positive Acceleration slows down.
        drive.Speed = 0.8f * setup.MoveSpeed;
        drive.Acceleration = -setup.Acceleration;
        During(run, last, drive);
        At(last, Strike{});
    }
};

// ---- A saw that the Doctor sends out straight ahead

struct SetSkillVirusButcher : ThrowBase {
    float MaxDistance = 10, DamageIntervalTime = 0.1f;
    SetSkillVirusButcher()
    {
        SkillId = 3004;
        ClassName = "SkillBoneSawEntity";
        AssetName = "Skill/boss1_thunder";
        Speed = 10;
    }
    void Fields(Archive& a) override
    {
        ThrowBase::Fields(a);
        a("MaxDistance", MaxDistance)("DamageIntervalTime", DamageIntervalTime);
    }
};

struct SkillVirusButcher : EnemySkill<SetSkillVirusButcher> {
    void Plan() override
    {
        const SetSkillVirusButcher& setup = *skillData.Get();
        if (!setup.DrSkillData()) return;
        const auto saw = setup.MakeProjectile(Owner().Position());
        const Vec3 forward = Normalize(Owner().Forward());
        saw->Rotation = engine::LookRotation(forward);
        saw->MaxDistance = setup.MaxDistance;
        saw->DamageIntervalTime = setup.DamageIntervalTime;
        // Called directly instead of being planned with At. The area lies where the saw's flight
        // ends and stays for the flight time: 10 m at 10 m/s give 1 s.
        WarningArea{Owner().Position() + forward * setup.MaxDistance, setup.MaxDistance / setup.Speed,
                    saw->DamageRange1}(*this, 0);
        ShowSingleSKill(saw);
    }
};

// ---- A bottle that breaks at the target's position

struct SetSkillNeurotoxin : ThrowBase {
    float MoveTime = 1; // seconds that the bottle flies
    SetSkillNeurotoxin()
    {
        SkillId = 3005;
        ClassName = "SkillBottleEntity";
        AssetName = "Skill/PoisonBottle";
    }
    void Fields(Archive& a) override
    {
        ThrowBase::Fields(a);
        a("MoveTime", MoveTime);
    }
};

struct SkillNeurotoxin : EnemySkill<SetSkillNeurotoxin> {
    void Plan() override
    {
        const SceneObject* target = GetTarget();
        if (!target || !skillData->DrSkillData()) return;
        const auto bottle =
            skillData->MakeProjectile(Owner().Position() + Normalize(Owner().Forward()) + engine::Up * 1.3f);
        bottle->TargetPos = target->Position();
        bottle->MoveTime = skillData->MoveTime;
        // Has to be read before the next line clears the ranges, since the warning still needs the
        // radius.
        const float pool = bottle->DamageRange1;
        bottle->DamageRange1 = bottle->DamageRange2 = 0; // only the poison on the ground does harm, not the bottle
        WarningArea{bottle->TargetPos, skillData->MoveTime, pool}(*this, 0);
        ShowSingleSKill(bottle);
    }
};

}

void RegisterDoctor(engine::Tasks& tasks)
{
    tasks.Add<SetSkillBoneSawSlashOne, SkillBoneSawSlashOne, SetSkillBoneSawSlashTwo, SkillBoneSawSlashTwo,
              SetSkillVirusButcher, SkillVirusButcher, SetSkillNeurotoxin, SkillNeurotoxin>();
}

}
