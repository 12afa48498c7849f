#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/role_view.h"

#include <optional>
#include <vector>

namespace game {

struct VOStageInfo;

int SlotsPerTeam(BattleModeEnum mode, const VOStageInfo& stage); // places in each team; 0: only lent heroes fight

// Returns the owned heroes who are in no team of this battle.
std::vector<VONewRoleInfo> HeroesWithoutTeam(BattleModeEnum mode, const VOStageInfo& stage);
// Returns the heroes outside all teams who may join one of `teams` and for whom that team has a free place, the
// strongest first. Heroes who would weaken the team are left out.
std::vector<VONewRoleInfo> FindSubstitutes(BattleModeEnum mode, const VOStageInfo& stage,
                                           const std::vector<int>& teams);
// Returns the hero whose low level takes more from the team than he gives, where the average level counts.
std::optional<VONewRoleInfo> FindBurden(BattleModeEnum mode, const std::vector<int>& teams);

}
