#pragma once
#include "game/core/enums/lobby.h"
#include "game/core/enums/modes.h"

#include <vector>

namespace game {

struct VONewRoleInfo;
struct VOStageInfo;

// The rules of a battle mode before and after its battles. For a new mode, add a row to mode_rules.cpp.
struct ModeRules {
    BattleModeEnum Mode;
    int Team = 0;                          // id of the team in NewRoleManager
    VipPrevilegeEnum RewardPrivilege = {}; // VIP privilege that increases the reward of a victory
    int HardTeam = 0;                      // id of the team for the hard stages of chapters
    VipPrevilegeEnum HardPrivilege = {};

    // Rules that are used before the battle
    int SecondTeam = 0; // id of the team that fights second; 0: no second team
    bool (*JoinRule)(const VONewRoleInfo& role, int team) = {}; // null: all heroes may join
    bool UsesAverageLevel = false; // the team is as strong as the average level of its heroes: a low level weakens it
    bool ShowsTeamTips = false;
    bool ShowsRewardNumbers = true;
    const char* PowerTextKey = nullptr; // key of a text that replaces the recommended power

    // Rules that apply after the battle
    bool GivesDrops = true;   // the player receives the items that enemies dropped
    bool CountsKills = false; // the result page shows the kills and a tip about sweeps (rewards without a fight)
    bool RewardsDefeat = false;
    const char* DefeatHint = "text_defeat_hint"; // key of the advice that is shown if no hero can be upgraded

    int TeamOf(const VOStageInfo& stage) const;
    std::vector<int> TeamsOf(const VOStageInfo& stage) const; // ids (TeamId) of all teams that fight in this stage
    bool CanJoin(const VONewRoleInfo& role, int team) const { return !JoinRule || JoinRule(role, team); }
    VipPrevilegeEnum PrivilegeOf(const VOStageInfo& stage) const;
};
const ModeRules& GetModeRules(BattleModeEnum mode); // throws if the mode has no rules

}
