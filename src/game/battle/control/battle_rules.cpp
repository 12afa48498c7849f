/*
 * Keeps one constant table with a row of rules for each of six modes and finds the row for a given
 * mode. Rows name only what differs: a member left out keeps the default from the header, so
 * CHAPTER has ActivationCount 0. The table has static storage, so callers may keep the returned
 * reference.
 */
#include "game/battle/control/battle_rules.h"

namespace game {

const BattleRules& BattleRules::Of(BattleModeEnum mode)
{
    using enum BattleModeEnum;
    using Spawns = ModeExtras::Spawns;
    using Loot = ModeExtras::Loot;
    using Items = ModeExtras::Items;
    using Merge = TeamRules::Merge;
    // Shared by the rows of CHAPTER, RUNAWAY and ROADOFTRIAL, so a change here reaches three
    // modes.
    static constexpr TeamRules chapter{.Merges = Merge::WithSkills};
    static constexpr TeamRules spider{.CanRevive = false, .CreateType = RoleCreateType::Rescue};
    static constexpr TeamRules story{
        .CanRevive = false, .CreateType = RoleCreateType::Rescue, .Merges = Merge::Plain};
    static constexpr TeamRules gunners{.HasSuccession = false, .OnlyFirstLeads = true, .Merges = Merge::InPlace};
    // Order of the values in `Extras`: air drops, recruits, warning of a rush, rewards, battle items, damage banners.
    static constexpr BattleRules rulesByMode[] = {
        {.Mode = CHAPTER,
         .Team = chapter,
         .Extras = {Spawns::ByWaves, Spawns::ByWaves, true, Loot::WithChests, Items::No, true},
         .HasTestStage = true},
        {.Mode = SPIDER,
         .Team = spider,
         .Extras = {Spawns::ByWaves, Spawns::No, false, Loot::FromEnemies, Items::Always, true},
         .MutesAfterResult = true},
        {.Mode = STORY,
         .Team = story,
         .Extras = {Spawns::Always, Spawns::ByWaves, false, Loot::FromEnemies, Items::WhileGuarding, true}},
        {.Mode = MINIGUN,
         .Team = gunners,
         .Extras = {Spawns::ByWaves, Spawns::ByWaves, false, Loot::Nothing, Items::No, false},
         .HasTestStage = true,
         .MutesAfterResult = true},
        {.Mode = RUNAWAY,
         .Team = chapter,
         .Extras = {Spawns::Always, Spawns::Always, false, Loot::ToPickUp, Items::AtPoints, false},
         .MutesAfterResult = true,
         .ActivationCount = 2,
         .WalkingDefeatKey = "text_defeat_van"},
        {.Mode = ROADOFTRIAL,
         .Team = chapter,
         .Extras = {Spawns::No, Spawns::No, false, Loot::Nothing, Items::No, false},
         .MutesAfterResult = true,
         .ActivationCount = 2},
    };
    // Rows are matched by their Mode, not by position, so their order is free. With two rows for
    // one mode, the first would win.
    for (const BattleRules& rules : rulesByMode) {
        if (rules.Mode == mode) return rules;
    }
    // A new value of the enum compiles without a row and is noticed only here, when its rules are
    // requested.
    engine::Fail("no rules for a battle of mode {0}", int(mode));
}

}
