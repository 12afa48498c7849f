/*
 * Holds one row of rules for each supported battle mode and answers which teams, heroes and VIP
 * privilege apply to a stage. Callers fetch a row with GetModeRules and then ask its methods,
 * which choose between normal and hard values by the stage.
 */
#include "game/lobby/mode_rules.h"

#include "game/core/engine_names.h"
#include "game/core/enums/teams.h"
#include "game/data/config/game_config.h"
#include "game/save/views/role_view.h"
#include "game/save/views/stage_view.h"

namespace game {

namespace {

constexpr int Guard = 2; // value of RoleProfession

bool CanJoinStoryTeam(const VONewRoleInfo& role, int team)
{
    // Both sides must agree: guards join only StoryGuards, and all other heroes join only a
    // different team.
    return (role.RoleProfession == Guard) == (team == TeamId::StoryGuards);
}
bool CanJoinMiniGun(const VONewRoleInfo& role, int)
{
    return !Contains(GameConfig().BATTLE_MINIGUN_DISABLE_ROLE_LIST, role.RoleId);
}

using enum BattleModeEnum;
using enum VipPrevilegeEnum;
// Fields left out keep the defaults of ModeRules; STORY, for example, has no reward privilege.
// Designated initializers must follow the order in which the struct declares its fields, or the
// table does not compile.
constexpr ModeRules Rules[] = {
    {.Mode = CHAPTER,
     .RewardPrivilege = normalMissionReward,
     .HardTeam = TeamId::HardStages,
     .HardPrivilege = difficultMissionReward},
    {.Mode = SPIDER,
     .RewardPrivilege = breakThroughReward,
     .ShowsTeamTips = true,
     .CountsKills = true,
     .DefeatHint = "text_defeat_hint_spider"},
    {.Mode = STORY,
     .Team = TeamId::StoryGuards,
     .SecondTeam = TeamId::StorySearchers,
     .JoinRule = CanJoinStoryTeam,
     .DefeatHint = "text_defeat_hint_story"},
    {.Mode = MINIGUN,
     .RewardPrivilege = expMissionReward,
     .JoinRule = CanJoinMiniGun,
     .UsesAverageLevel = true,
     .GivesDrops = false,
     .DefeatHint = "text_hint_Minigun_2"},
    {.Mode = RUNAWAY,
     .RewardPrivilege = monenyMissionReward,
     .ShowsTeamTips = true,
     .DefeatHint = "text_defeat_hint_runaway"},
    {.Mode = ROADOFTRIAL,
     .RewardPrivilege = TrialRoadReward,
     .ShowsTeamTips = true,
     .ShowsRewardNumbers = false,
     .PowerTextKey = "text_trial_hint3",
     .GivesDrops = false,
     .RewardsDefeat = true,
     .DefeatHint = "text_defeat_hint_tower"},
};
}

const ModeRules& GetModeRules(BattleModeEnum mode)
{
    for (const ModeRules& rules : Rules) {
        if (rules.Mode == mode) return rules;
    }
    engine::Fail("no rules for battle mode {0}", int(mode));
}

int ModeRules::TeamOf(const VOStageInfo& stage) const { return stage.IsHardChapter() ? HardTeam : Team; }

std::vector<int> ModeRules::TeamsOf(const VOStageInfo& stage) const
{
    // The first team comes before the second, in the order in which they fight. A mode without
    // SecondTeam returns one id.
    std::vector<int> teams = {TeamOf(stage)};
    if (SecondTeam) teams.push_back(SecondTeam);
    return teams;
}

VipPrevilegeEnum ModeRules::PrivilegeOf(const VOStageInfo& stage) const
{
    return stage.IsHardChapter() ? HardPrivilege : RewardPrivilege;
}

}
