/*
 * UseSkill decides by way of m_Target whether bombs come first: Play throws them if it is set and
 * otherwise goes straight to Grow. Grow takes over the cast.
 */
#include "game/battle/actors/role1008_carl.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/skills/hero/bomb_throw.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/skills_1008_carl.h"
#include "game/data/rows/heroes.h"

namespace game {

namespace {

// Carl throws bombs that stun, then takes a larger form for a while. If he is merged while in that form, the merged
// hero keeps it and throws no bombs.
struct RoleSkill_10085 : HeroSkill<RoleSkill_10085, Role1008, Extension> {
    bool UseSkill() override
    {
        // A hero who keeps his form may start although he is already in it; otherwise that state
        // blocks the skill. A target is required only if he does not keep the form and Blast is
        // above zero.
        const bool keepsForm = Self().SkipShift();
        if (!CanStart() || (Self().IsCrazy() && !keepsForm)) return false;
        m_Target = keepsForm || m_Numbers.Blast <= 0 ? nullptr : FindGroupCentre(Self(), m_Numbers.SearchRange);
        return (keepsForm || m_Numbers.Blast <= 0 || m_Target) && StartCast(nullptr, {.RecordsDamage = false});
    }

private:
    Routine Play(Cast& cast) override
    {
        if (m_Target) {
            const BombThrow bombs{float(m_Numbers.Bombs), 0.6f, m_Numbers.Blast, MakeBomb()};
            co_await Seconds(0.5f);
            co_await ThrowBombs(Self(), m_Target, bombs);
        }
        // The cast is moved into Grow, so it must not be used here afterwards.
        Self().Grow(std::move(cast));
    }

    Hit MakeBomb()
    {
        const Hit hit = MakeHit(&Self());
        hit->Damage = Damage();
        hit->DamageType = DamageType::BOOM;
        hit->BoomNearFarRatio = 0.7f;
        hit->BackDis = 1;
        hit->ObsDamageValue = Row().ObsDamageValue;
        hit->BuffList = BuffUtility::GetBuffDataList(std::vector<int>{m_Numbers.Stuns}, &Self());
        // Lengthens the stun of this hit by the extra seconds.
        for (BuffData& buff : hit->BuffList) buff.BuffTimeAdd = m_Numbers.ExtraSeconds;
        return hit;
    }

    Ref<Enemy> m_Target;
};

}

}
