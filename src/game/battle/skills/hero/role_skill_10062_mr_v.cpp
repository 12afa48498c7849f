#include "game/battle/actors/role1006_mr_v.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_skill_stop_time_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

namespace game {

namespace {

struct Intermission : SkillValues<Intermission, 10062> {
    float Duration = 0;
    void Read(SkillReader& row)
    {
        row("seconds", Duration, ChipType::AddKeepTime, TalentTypeEnum::AddSkillDuration_1006);
    }
};

// Stops time for the enemies and makes all heroes faster. Mr. V can use it while he uses another skill.
struct RoleSkill_10062 : HeroSkill<RoleSkill_10062, Role1006, Intermission> {
    bool UseSkill() override
    {
        Role1006& role = Self();
        const Ints& buffs = Row().SkillBuff; // ids of two buffs: the first for enemies, the second for heroes
        auto& battle = The<BattleManager>();
        if (!role.IsCanUltimateSkill() || buffs.empty() ||
            !battle.TimeStop().StopEnemyTime(&role, m_Numbers.Duration, buffs.front()))
            return false;
        Cast cast(role, SKILL_ID, nullptr, {.IsBusy = false, .RecordsDamage = false});
        cast.Begin();
        role.AddGameEffect(GameEffects::TimeStops, 3);
        PlayGameSound(GameSounds::ClockStops);
        if (buffs.size() > 1) {
            for (RoleBase* hero : battle.BattleRoleGroup().GetAllAliveRoles()) hero->AddBuff(hero, buffs[1]);
        }
        return true;
    }
};

}

}
