/*
 * Shields the whole hero group half a second after the cast begins and adds a buff if the row has
 * one. UseSkill starts the cast, and Play runs it as a coroutine.
 */
#include "game/battle/actors/role1018.h"
#include "game/battle/combat/shields.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/i_battle_role_group.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/battle/skills/hero/skills_1018.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

namespace game {

namespace {

// A shield for everybody, as strong as she is healthy, and a reason to strike harder.
struct RoleSkill_10182 : HeroSkill<Role1018, BehindMe> {
    bool UseSkill() override { return IsFree() && StartCast(nullptr); }

private:
    Routine Play(Cast& cast) override
    {
        Role1018& role = Self();
        cast.Begin();
        co_await Seconds(0.5f);
        auto& team = The<BattleManager>().BattleRoleGroup();
        ShieldData shield;
        shield.type = ShieldTypeEnum::ORISSA;
        // Maximum HP is read after the wait. A share of 20 % of 5000 HP gives each shield 1000.
        shield.number = m_Numbers.Shield.Of(role.MaxHp());
        team.AllRoleAddShield(shield);
        // Only the first buff of the row is used; front() needs a list that is not empty.
        if (const Ints& buffs = Row().SkillBuff; !buffs.empty()) team.AllRoleAddBuff(&role, buffs.front());
        role.AddGameEffect(101808, m_Numbers.Seconds);
        PlayGameSound(21806);
        co_await Seconds(0.3f);
    }
};

}

void RegisterSkill10182(engine::Tasks& tasks) { tasks.Add<RoleSkill_10182>(); }

}
