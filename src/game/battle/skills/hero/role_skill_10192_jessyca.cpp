/*
 * Heals a limited number of heroes half a second after the start, then arranges for the caster's
 * second skill to be reset when the cast ends.
 */
#include "game/battle/actors/role1019_jessyca.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/skills_1019_jessyca.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"

namespace game {

constexpr GameSoundId JumpStartSound = 21904;

namespace {

// Jessyca heals the heroes with the lowest HP.
struct RoleSkill_10192 : HeroSkill<RoleSkill_10192, Role1019, JumpStart> {
    bool UseSkill() override { return !Self().IsUsingSkill() && StartCast(nullptr, {.RecordsDamage = false}); }

private:
    Routine Play(Cast& cast) override
    {
        Role1019& role = Self();
        co_await Seconds(0.5f);
        // The bonus is added to the share, not multiplied: 20 % and 10 % make 30 %, so a hero with
        // 1000 maximum HP gets 300.
        const float share = m_Numbers.Heal.Share() + role.TreatUpPercent();
        for (RoleBase* wounded : The<BattleManager>().BattleRoleGroup().GetRolesByMinHp(m_Numbers.Friends)) {
            wounded->AddHP(ShareOf(share, wounded->MaxHp()));
            wounded->AddGameEffect(GameEffects::Heal, 3);
        }
        // The callback may run after the hero is gone, so it holds a Ref and tests it instead of
        // keeping the plain reference.
        cast.AtEnd([hero = Ref<Role1019>(&role)] {
            if (hero) hero->ResetSkill2();
        });
        PlayGameSound(JumpStartSound);
        co_await Seconds(0.5f);
    }
};

}

}
