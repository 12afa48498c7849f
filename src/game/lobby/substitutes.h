#pragma once
#include "game/core/enums/modes.h"
#include "game/save/views/role_view.h"

#include <optional>
#include <vector>

namespace game {

struct VOStageInfo;

int SlotsPerTeam(BattleModeEnum mode, const VOStageInfo& stage); // 0: only lent heroes fight

// Returns the owned heroes who are in no team of this battle.
std::vector<VONewRoleInfo> HeroesWithoutTeam(BattleModeEnum mode, const VOStageInfo& stage);
// Returns the heroes outside all teams who can join a team of `teams` with a free slot. The strongest hero is first.
// Heroes who would weaken the team are left out.
std::vector<VONewRoleInfo> FindSubstitutes(BattleModeEnum mode, const VOStageInfo& stage,
                                           const std::vector<int>& teams);
// Returns the hero with the lowest level if the team is stronger without this hero. Always empty in modes in which
// the average level does not decide the team's strength.
std::optional<VONewRoleInfo> FindWeakeningHero(BattleModeEnum mode, const std::vector<int>& teams);

}
