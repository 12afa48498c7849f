/*
 * Draws heroes at random from those alive, without Mr. V, and speeds up their ultimates.
 * Everything happens inside one call, so the cast is a local object that ends when the function
 * returns.
 */
#include "engine/base/random.h"
#include "game/battle/actors/role1006_mr_v.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/skills/hero/hero_skill.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"

namespace game {

constexpr GameSoundId SkillsReadySoonerSound = 20604;

namespace {

struct AheadOfSchedule : SkillValues<AheadOfSchedule, 10064> {
    int Friends = 0;
    Percent Charge; // charge added to the ultimates of the chosen heroes
    void Read(SkillReader& row)
    {
        row("Friends", Friends, ChipType::MrV_10064_AddTragetNum, TalentTypeEnum::AddSkillTargetNumber);
        row("Charge", Charge, ChipType::MrV_10063_AddTreatHpPercent);
    }
};

// Charges the ultimates of some other heroes, chosen at random.
struct RoleSkill_10064 : HeroSkill<RoleSkill_10064, Role1006, AheadOfSchedule> {
    bool UseSkill() override
    {
        Role1006& role = Self();
        if (!CanStart()) return false;
        const Cast cast(role, SKILL_ID, nullptr, {.ReportsEnd = false, .RecordsDamage = false});
        Roles friends = The<BattleManager>().BattleRoleGroup().GetAllAliveRoles();
        std::erase(friends, &role);
        // Stops at the wanted number or when nobody is left: with Friends at 3 and two other
        // heroes alive, both are charged and the loop ends.
        for (int remaining = m_Numbers.Friends; remaining > 0 && !friends.empty(); --remaining) {
            // The upper bound of Int must be exclusive here: for two heroes the index may be 0 or
            // 1, as 2 would point past the end.
            const auto chosen = friends.begin() + The<engine::Random>().Int(0, int(friends.size()));
            (*chosen)->Skills().ReduceRoleBigSkillCD(m_Numbers.Charge.Value);
            (*chosen)->AddGameEffect(GameEffects::SkillsReadySooner, 4);
            // Keeps a hero from being drawn twice. This makes the iterator invalid, so it has to
            // come after its last use.
            friends.erase(chosen);
        }
        // Also reached if there was no other hero; the skill then counts as used.
        PlayGameSound(SkillsReadySoonerSound);
        return true;
    }
};

}

}
