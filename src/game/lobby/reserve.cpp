/*
 * Works out which unlocked heroes are still free for a battle and which of them could fill a gap
 * in given teams. Reserve narrows the result of HeroesAtHome, using the mode's rules and the
 * number of places from PlacesOf.
 */
#include "game/lobby/reserve.h"

#include "game/core/engine_names.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/mode_rules.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/save/views/stage_view.h"

#include <algorithm>

namespace game {

// Only the campaign reads the limit from the stage's table row; other modes use the fixed team
// size.
int PlacesOf(BattleModeEnum mode, const VOStageInfo& stage)
{
    return mode == BattleModeEnum::CHAPTER ? GetDRChapterStage(stage.StageId).BattleRoleLimited : HeroTeam::Places;
}

std::vector<VONewRoleInfo> HeroesAtHome(BattleModeEnum mode, const VOStageInfo& stage)
{
    auto& roles = The<NewRoleManager>();
    const auto teams = GetModeRules(mode).TeamsOf(stage);
    auto heroes = roles.GetUnlockRoleInfoList();
    std::erase_if(heroes, [&](const VONewRoleInfo& hero) {
        return std::any_of(teams.begin(), teams.end(), [&](int team) { return roles.IsInTeam(hero.RoleId, team); });
    });
    return heroes;
}

std::vector<VONewRoleInfo> Reserve(BattleModeEnum mode, const VOStageInfo& stage, const std::vector<int>& teams)
{
    const ModeRules& rules = GetModeRules(mode);
    const int places = PlacesOf(mode, stage);
    auto heroes = HeroesAtHome(mode, stage);
    // One and the same team must both take the hero and have a free place. With an empty `teams`,
    // none_of is true for each hero and the result is empty.
    std::erase_if(heroes, [&](const VONewRoleInfo& hero) {
        return std::none_of(teams.begin(), teams.end(), [&](int team) {
            return rules.Takes(hero, team) && !The<NewRoleManager>().IsTeamFull(team, places);
        });
    });
    // Heroes of equal strength keep their order from the unlock list.
    std::stable_sort(heroes.begin(), heroes.end(), [](const auto& a, const auto& b) { return a.RoleCE > b.RoleCE; });
    return heroes;
}

}
