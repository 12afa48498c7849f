#pragma once
#include "game/core/enums.h"

namespace game {

struct VOStageInfo;

// What is particular to a mode before and after its battles. Each mode that can be played has its row.
struct ModeRules {
    BattleModeEnum Mode;
    int Team; // of NewRoleManager; hard stages of chapters have their own
    bool ShowsTeamTips;
    bool ShowsRewardNumbers;
};
const ModeRules& GetModeRules(BattleModeEnum mode); // a mode without rules: an error
int GetTeamIndex(BattleModeEnum mode, const VOStageInfo& stage);

}
