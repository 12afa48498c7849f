#pragma once
#include "game/core/enums/lobby.h"
#include "game/core/enums/modes.h"

#include <vector>

namespace game {

struct VONewRoleInfo;
struct VOStageInfo;

// What is particular to a mode before and after its battles. A new one is a row in the source.
struct ModeRules {
    BattleModeEnum Mode;
    int Team = 0;                          // of NewRoleManager
    VipPrevilegeEnum RewardPrivilege = {}; // more of what a victory brings
    int HardTeam = 0;                      // those of a chapter's hard stages
    VipPrevilegeEnum HardPrivilege = {};

    // Before
    int SecondTeam = 0;                                        // goes after the first; 0: there is none
    bool (*MayJoin)(const VONewRoleInfo& role, int team) = {}; // none: everybody
    bool ShowsTeamTips = false;
    bool ShowsRewardNumbers = true;
    const char* MonsterLine = nullptr; // a text in place of the power that is recommended

    // After
    bool GivesDrops = true;   // what enemies left is the player's
    bool CountsKills = false; // and says so, and that the stage can be swept from now on
    bool DefeatPays = false;
    const char* DefeatHint = "text_defeat_hint"; // how to win, for players who have nothing to train

    int TeamOf(const VOStageInfo& stage) const;
    std::vector<int> TeamsOf(const VOStageInfo& stage) const; // all that go
    bool Takes(const VONewRoleInfo& role, int team) const { return !MayJoin || MayJoin(role, team); }
    VipPrevilegeEnum PrivilegeOf(const VOStageInfo& stage) const;
};
const ModeRules& GetModeRules(BattleModeEnum mode); // a mode without rules: an error

}
