#pragma once
#include "game/core/enums/battles.h"
#include "game/core/enums/lobby.h"

namespace game {

struct VOStageInfo;

// What is particular to a mode before and after its battles. Each mode that can be played has its row.
struct ModeRules {
    BattleModeEnum Mode;
    int Team, HardTeam;                              // of NewRoleManager
    VipPrevilegeEnum RewardPrivilege, HardPrivilege; // more of what a victory brings
    bool ShowsTeamTips;
    bool ShowsRewardNumbers;
    bool GivesDrops; // what enemies left is the player's

    int TeamOf(const VOStageInfo& stage) const;
    VipPrevilegeEnum PrivilegeOf(const VOStageInfo& stage) const;
};
const ModeRules& GetModeRules(BattleModeEnum mode); // a mode without rules: an error

}
