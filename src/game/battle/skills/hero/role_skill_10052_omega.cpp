/*
 * Starts a shockwave centred on Omega after a short build-up of effects and animation. The routine
 * prepares the hit and then gives both the hit and the cast itself to the wave entity. From then
 * on the wave owns the cast, while the routine stays alive only to report the end of the skill
 * once more.
 */
#include "game/battle/actors/role1005_omega.h"
#include "game/battle/combat/searches.h"
#include "game/battle/population/role_events.h"
#include "game/battle/skills/hero/gravity.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/fighting.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

namespace game {

constexpr GameEffectId GravityWaveEffect = 100501;
constexpr GameEffectId GravityRingEffect = 100512;
constexpr GameEffectId GravityPullEffect = 100514;
constexpr GameSoundId GravityRingSound = 20507;

namespace {

struct PersonalSpace : SkillValues<PersonalSpace, 10052> {
    float SearchRange = 0; // metres: Omega only uses the skill if an enemy is this near
    void Read(SkillReader& row) { row("distance", SearchRange); }
};

// A shockwave around Omega.
struct RoleSkill_10052 : HeroSkill<RoleSkill_10052, Role1005, PersonalSpace> {
    bool UseSkill() override
    {
        const Vec3 position = Self().Object().Position();
        // The enemy found is only a condition for the start. The wave spreads around Omega, so the
        // cast gets no target.
        return CanStart() && SkillUtility::FindNearlyTargetEnemy(position, m_Numbers.SearchRange, true, true) &&
               StartCast(nullptr);
    }

private:
    Routine Play(Cast& cast) override
    {
        static const engine::Name skill2{"Skill2"};
        Role1005& role = Self();
        cast.Begin();
        ShowSkillEffect(role, GravityPullEffect, 1.25f, role.Object().Position(), true);
        co_await Seconds(0.5f);
        role.AnimController().PlaySkill(skill2);
        ShowSkillEffect(role, GravityRingEffect, 1, role.Object().Position(), true);
        co_await Seconds(0.65f);
        // The hit is made after both waits, 1.15 s into the cast, so the damage is worked out when
        // the wave starts.
        const Hit hit = MakeHit(&role);
        hit->Damage = Damage();
        hit->DamageType = DamageType::PUSH;
        hit->ObsDamageValue = Row().ObsDamageValue;
        hit->SkillId = SKILL_ID;
        PlayGameSound(GravityRingSound);
        // The record has to be taken before the cast is moved away below. As a local variable of
        // the routine it lives through the two seconds and is still there when the event is fired.
        const DamageRecord record = cast.TakeDamageRecord();
        auto wave = engine::MakePooled<GravityData>(GravityWaveEffect);
        wave->Position = role.Object().Position();
        wave->Damage = hit;
        // The cast now belongs to the wave data and must not be used in this routine any more.
        wave->OwnedCast = std::move(cast);
        The<engine::Entities>().Show<SuperShockwave>(wave);
        co_await Seconds(2);
        // The end of the skill is reported a second time, because only now all of its damage has been added up.
        Fire(BattleRoleEndUseSkill2EventArgs{role.Id(), role.GetRoleData().TypeId, SKILL_ID});
    }
};

}

}
