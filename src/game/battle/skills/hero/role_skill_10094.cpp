/*
 * A thrown sword strikes where the enemies are densest. UseSkill picks the target, and after a
 * short wind-up Play builds the hit and gives it to WhirlingSword together with the cast.
 */
#include "engine/motion/animator.h"
#include "game/battle/actors/role1009.h"
#include "game/battle/combat/searches.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/skill_parameters.h"
#include "game/battle/skills/hero/swords.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"

namespace game {

namespace {

constexpr int SKILL_ID = 10094;

// Throws his sword into the thick of them. The cast is over when he has it back.
struct RoleSkill_10094 : HeroSkill<Role1009, SKILL_ID> {
    bool UseSkill() override
    {
        m_Target = IsFree() ? SkillUtility::FindMaxHitTarget(Self().Object().Position(), 10, 6) : nullptr;
        // The start is not told here because Play tells it after the wind-up, when it knows that
        // the target still exists.
        return m_Target && StartCast(m_Target.Get(), {.TellsStart = false, .TellsEnd = false, .HasRecord = false});
    }

private:
    Routine Play(Cast& cast) override
    {
        static const Name skill4{"Skill4"};
        Role1009& role = Self();
        role.AnimController().Animator()->Trigger(skill4);
        co_await Seconds(0.3f);
        // If the target has gone during the wind-up, the routine ends before any start is told and
        // no sword is thrown.
        if (!m_Target) co_return;
        cast.TellStart(&m_Target->Object());
        const DRNewRoleSkill& row = Row();
        const Hit hit = MakeHit(&role);
        hit->Damage = role.SkillDamage(SKILL_ID);
        hit->AttackPoint = role.Object().Position();
        hit->DamageType = DamageType::NORMAL;
        hit->PenetrateNumber = 999;
        hit->HitEffectId = 20010;
        hit->BackDis = role.VORoleInfo().WeaponInfo.WeaponFeature->Repel;
        hit->ObsDamageValue = row.ObsDamageValue;
        // The cast moves to the sword, so it outlives this routine and must not be touched after
        // this line.
        WhirlingSword::Show(role, *m_Target, hit, OtherParam(row, 0), std::move(cast));
    }

    Ref<TargetableObject> m_Target;
};

}

void RegisterSkill10094(engine::Tasks& tasks) { tasks.Add<RoleSkill_10094>(); }

}
