/*
 * Picks the heroes with the highest attack and buffs them, all within UseSkill. There is no Play:
 * the local Cast ends when the function returns.
 */
#include "game/battle/actors/role1019_jessyca.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"
#include "game/data/rows/heroes.h"

#include <algorithm>

namespace game {

constexpr GameSoundId EspressoSound = 21906;

namespace {

struct DoubleEspresso : SkillValues<DoubleEspresso, 10194> {
    int Friends = 0;
    void Read(SkillReader& row) { row("Friends", Friends); }
};

// Jessyca gives a buff to the heroes with the highest attack.
struct RoleSkill_10194 : HeroSkill<RoleSkill_10194, Role1019, DoubleEspresso> {
    bool UseSkill() override
    {
        const Ints& buffs = Row().SkillBuff;
        // Checked before the Cast is created, so a refused skill starts none.
        if (!CanStart() || buffs.empty()) return false;
        const Cast cast(Self(), SKILL_ID, nullptr, {.ReportsEnd = false, .RecordsDamage = false});
        const auto isStronger = [](const RoleBase* a, const RoleBase* b) {
            return a->GetRoleData().Attack() > b->GetRoleData().Attack();
        };
        Roles friends;
        // Inserts each hero behind those at least as strong, so equal attacks keep the group's
        // order: 50, 80, 80 becomes 80, 80, 50.
        for (RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles())
            friends.insert(std::upper_bound(friends.begin(), friends.end(), hero, isStronger), hero);
        // A negative number would turn into a huge size_t, hence the max; the min keeps resize
        // from adding null pointers.
        friends.resize(std::min(friends.size(), size_t(std::max(m_Numbers.Friends, 0))));
        for (RoleBase* hero : friends) hero->AddBuff(hero, buffs.front());
        PlayGameSound(EspressoSound);
        return true;
    }
};

}

}
