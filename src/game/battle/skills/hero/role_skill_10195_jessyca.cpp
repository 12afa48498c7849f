/*
 * Reads the values of skill 10195 and turns them into one ShieldData that goes to the whole group.
 * Strength, healing on breaking and duration are all fixed when the cast begins, before any wait.
 */
#include "game/battle/actors/role1019_jessyca.h"
#include "game/battle/combat/shields.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"

namespace game {

constexpr GameSoundId InsulationSound = 21907;

namespace {

struct Insulation : SkillValues<Insulation, 10195> {
    float Duration = 0;
    Percent Shield, Heal; // shield: share of Jessyca's attack; healing when it breaks: share of her maximum HP
    void Read(SkillReader& row)
    {
        // The column is called "seconds" although the field is Duration; the text has to match the
        // content, not the field.
        row("seconds", Duration, ChipType::Jessica_10195_AddShieldTime);
        row("Shield", Shield, ChipType::Jessica_10195_AddShieldHpPercent, TalentTypeEnum::AddSkillShieldValue_1019);
        row("Heal", Heal);
    }
};

// Jessyca gives all heroes a shield. A shield that breaks heals its hero.
struct RoleSkill_10195 : HeroSkill<RoleSkill_10195, Role1019, Insulation> {
    bool UseSkill() override
    {
        // StartCast comes last because it has an effect: it is reached only if both checks before
        // it hold.
        return CanStart() && Self().IsCanUltimateSkill() && StartCast(nullptr, {.RecordsDamage = false});
    }

private:
    Routine Play(Cast& cast) override
    {
        const Role1019& role = Self();
        cast.Begin();
        ShieldData shield;
        shield.type = ShieldTypeEnum::JESSYCA;
        // Current and maximum strength must be set together, or the shield would not start full.
        shield.number = shield.numberMax = m_Numbers.Shield.Of(role.GetRoleData().Attack());
        shield.brokenAddHp = m_Numbers.Heal.Of(role.MaxHp());
        shield.lifeDuration = m_Numbers.Duration;
        The<BattleManager>().BattleRoleGroup().AllRoleAddShield(shield);
        PlayGameSound(InsulationSound);
        co_await Seconds(1);
    }
};

}

}
