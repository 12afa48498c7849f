/*
 * Reads the values of skill 10182 and uses them for a group shield, an optional buff and an effect
 * on the caster. Play begins the cast, waits 0.5 s, applies everything in one go and holds the
 * cast for another 0.3 s.
 */
#include "game/battle/actors/role1018_orissa.h"
#include "game/battle/combat/shields.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

namespace game {

constexpr GameEffectId BellEffect = 101808;
constexpr GameSoundId BellSound = 21806;

namespace {

struct BehindMe : SkillValues<BehindMe, 10182> {
    float Seconds = 0;
    Percent Shield; // strength of the shield, share of Orissa's maximum HP
    void Read(SkillReader& row)
    {
        row("seconds", Seconds);
        // Chip and talent go to the reader together with the column, so Play adds nothing for
        // them.
        row("Shield", Shield, ChipType::Otulissa_10182_AddShieldHp, TalentTypeEnum::AddSkillShieldValue_1018);
    }
};

// Gives all heroes a shield, which depends on Orissa's maximum HP, and a buff.
struct RoleSkill_10182 : HeroSkill<RoleSkill_10182, Role1018, BehindMe> {
    bool UseSkill() override { return CanStart() && StartCast(nullptr); }

private:
    Routine Play(Cast& cast) override
    {
        Role1018& role = Self();
        cast.Begin();
        co_await Seconds(0.5f);
        auto& team = The<BattleManager>().BattleRoleGroup();
        ShieldData shield;
        shield.type = ShieldTypeEnum::ORISSA;
        // Everybody's shield has the same strength, whatever the wearer's own HP: 10 % of her 8000
        // HP means 800 for each.
        shield.number = m_Numbers.Shield.Of(role.MaxHp());
        team.AllRoleAddShield(shield);
        if (const Ints& buffs = Row().SkillBuff; !buffs.empty()) team.AllRoleAddBuff(&role, buffs.front());
        role.AddGameEffect(BellEffect, m_Numbers.Seconds);
        PlayGameSound(BellSound);
        co_await Seconds(0.3f);
    }
};

}

}
