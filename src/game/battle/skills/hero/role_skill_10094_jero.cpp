/*
 * Jero's sword flies to the centre of a group and carries the cast with it. UseSkill finds the
 * centre, and Play checks it again after the wind-up, builds the hit and hands everything to
 * WhirlingSword.
 */
#include "game/battle/actors/role1009_jero.h"
#include "game/battle/combat/searches.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/swords.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/fighting.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"

namespace game {

namespace {

struct Fetch : SkillValues<Fetch, 10094> {
    float Whirls = 0; // seconds that the sword spins at its target
    void Read(SkillReader& row) { row("Whirls", Whirls); }
};

// Jero throws his sword at the largest group of enemies. The cast ends when the sword returns to him.
struct RoleSkill_10094 : HeroSkill<RoleSkill_10094, Role1009, Fetch> {
    bool UseSkill() override
    {
        if (!CanStart()) return false;
        m_Target = FindGroupCentre();
        // Play reports the start itself, since the target may still change during the wind-up.
        return m_Target &&
               StartCast(m_Target.Get(), {.ReportsStart = false, .ReportsEnd = false, .RecordsDamage = false});
    }

private:
    TargetableObject* FindGroupCentre() const
    {
        return SkillUtility::FindMaxHitTarget(Self().Object().Position(), 6);
    }

    Routine Play(Cast& cast) override
    {
        static const Name skill4{"Skill4"};
        Role1009& role = Self();
        role.AnimController().PlaySkill(skill4);
        co_await Seconds(0.3f);
        // A target that was lost or became invalid in the 0.3 s is replaced by a new search. If
        // that finds nothing either, the cast ends with no start reported and no sword.
        if (!m_Target || !m_Target->IsValidTarget()) m_Target = FindGroupCentre();
        if (!m_Target) co_return;
        cast.ReportStart(&m_Target->Object());
        const Hit hit = MakeHit(&role);
        hit->Damage = Damage();
        hit->AttackPoint = role.Object().Position();
        hit->DamageType = DamageType::NORMAL;
        hit->PenetrateNumber = 999;
        hit->HitEffectId = GameEffects::BloodHit;
        // The push comes from the equipped weapon, not from the skill's row.
        hit->BackDis = role.VORoleInfo().WeaponInfo.WeaponFeature->Repel;
        hit->ObsDamageValue = Row().ObsDamageValue;
        // Ownership of the cast goes to the sword. That is what keeps the cast open after this
        // routine returns.
        WhirlingSword::Show(role, *m_Target, hit, m_Numbers.Whirls, std::move(cast));
    }

    Ref<TargetableObject> m_Target;
};

}

}
