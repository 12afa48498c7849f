/*
 * Gives all heroes a shield as soon as the cast begins; the wait at the end only keeps the cast
 * running for another second.
 */
#include "game/battle/actors/role1019.h"
#include "game/battle/combat/shields.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/i_battle_role_group.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/skills_1019.h"
#include "game/core/sounds.h"

namespace game {

namespace {

struct RoleSkill_10195 : HeroSkill<Role1019, Insulation> { // a shield for everybody; one that breaks heals
    bool UseSkill() override
    {
        return IsFree() && Self().IsCanUltimateSkill() && StartCast(nullptr, {.HasRecord = false});
    }

private:
    Routine Play(Cast& cast) override
    {
        const Role1019& role = Self();
        cast.Begin();
        ShieldData shield;
        shield.type = ShieldTypeEnum::JESSYCA;
        // Both fields get the same value, so the shield starts full: 150 % of an attack of 200 is
        // 300 of 300.
        shield.number = shield.numberMax = m_Numbers.Shield.Of(role.GetRoleData().Attack());
        // Worked out now from the caster's maximum HP, so later changes to it do not alter the
        // healing.
        shield.brokenAddHp = m_Numbers.Heal.Of(role.MaxHp());
        shield.lifeDuration = m_Numbers.Lasts;
        The<BattleManager>().BattleRoleGroup().AllRoleAddShield(shield);
        PlayGameSound(21907);
        co_await Seconds(1);
    }
};

}

void RegisterSkill10195(engine::Tasks& tasks) { tasks.Add<RoleSkill_10195>(); }

}
