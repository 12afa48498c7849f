#include "game/battle/control/battle_rules.h"

namespace game {

const BattleRules& BattleRules::Of(BattleModeEnum mode)
{
    using enum BattleModeEnum;
    using Comes = ModeStreet::Comes;
    using Left = ModeStreet::Left;
    using Items = ModeStreet::Items;
    using Merge = TeamRules::Merge;
    static constexpr TeamRules chapter{.Merges = Merge::WithSkills};
    static constexpr TeamRules spider{.CanRevive = false, .CreateType = RoleCreateType::Rescue};
    static constexpr TeamRules story{
        .CanRevive = false, .CreateType = RoleCreateType::Rescue, .Merges = Merge::Plain};
    static constexpr TeamRules gunners{.HasSuccession = false, .OnlyFirstLeads = true, .Merges = Merge::InPlace};
    // Order of the values in `Street`: air drops, recruits, warning of a rush, rewards, battle items, damage banners.
    static constexpr BattleRules all[] = {
        {.Mode = CHAPTER,
         .Team = chapter,
         .Street = {Comes::ByWaves, Comes::ByWaves, true, Left::WithChests, Items::No, true},
         .HasTestStage = true},
        {.Mode = SPIDER,
         .Team = spider,
         .Street = {Comes::ByWaves, Comes::No, false, Left::ByTheDead, Items::Always, true},
         .FallsSilent = true},
        {.Mode = STORY,
         .Team = story,
         .Street = {Comes::Always, Comes::ByWaves, false, Left::ByTheDead, Items::WhileGuarding, true}},
        {.Mode = MINIGUN,
         .Team = gunners,
         .Street = {Comes::ByWaves, Comes::ByWaves, false, Left::Nothing, Items::No, false},
         .HasTestStage = true,
         .FallsSilent = true},
        {.Mode = RUNAWAY,
         .Team = chapter,
         .Street = {Comes::Always, Comes::Always, false, Left::ToPickUp, Items::AtPoints, false},
         .FallsSilent = true,
         .Wakes = 2},
        {.Mode = ROADOFTRIAL,
         .Team = chapter,
         .Street = {Comes::No, Comes::No, false, Left::Nothing, Items::No, false},
         .FallsSilent = true,
         .Wakes = 2},
    };
    for (const BattleRules& rules : all) {
        if (rules.Mode == mode) return rules;
    }
    engine::Fail("no rules for a battle of mode {0}", int(mode));
}

}
