/*
 * Works out which owned heroes could fill free places in a battle's teams, and which hero pulls a
 * team down. Nothing is stored here: each call takes a fresh list of unlocked heroes from
 * NewRoleManager and strikes out those that do not fit. The mode's ModeRules name the teams,
 * decide who may join, and say whether the average level counts.
 */
#include "game/lobby/substitutes.h"

#include "game/core/engine_names.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/mode_rules.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/save/views/stage_view.h"

#include <algorithm>
#include <numeric>

namespace game {

int SlotsPerTeam(BattleModeEnum mode, const VOStageInfo& stage)
{
    return mode == BattleModeEnum::CHAPTER ? GetDRChapterStage(stage.StageId).BattleRoleLimited : HeroTeam::SlotCount;
}

static std::vector<VONewRoleInfo> HeroesIn(const std::vector<int>& teams)
{
    auto heroes = The<NewRoleManager>().GetUnlockRoleInfoList();
    std::erase_if(heroes, [&](const VONewRoleInfo& hero) {
        return std::none_of(teams.begin(), teams.end(),
                            [&](int team) { return The<NewRoleManager>().IsInTeam(hero.RoleId, team); });
    });
    return heroes;
}

std::vector<VONewRoleInfo> HeroesWithoutTeam(BattleModeEnum mode, const VOStageInfo& stage)
{
    auto& roles = The<NewRoleManager>();
    const auto teams = GetModeRules(mode).TeamsOf(stage);
    auto heroes = roles.GetUnlockRoleInfoList();
    std::erase_if(heroes, [&](const VONewRoleInfo& hero) {
        return std::any_of(teams.begin(), teams.end(), [&](int team) { return roles.IsInTeam(hero.RoleId, team); });
    });
    return heroes;
}

static int AverageLevel(const std::vector<VONewRoleInfo>& heroes)
{
    const int sum = std::accumulate(heroes.begin(), heroes.end(), 0,
                                    [](int levels, const VONewRoleInfo& hero) { return levels + hero.RoleLevel; });
    // An empty list gives 0 instead of a division by zero. The fraction is dropped: levels 10 and
    // 15 give 12.
    return sum / std::max(int(heroes.size()), 1);
}

std::vector<VONewRoleInfo> FindSubstitutes(BattleModeEnum mode, const VOStageInfo& stage,
                                           const std::vector<int>& teams)
{
    const ModeRules& rules = GetModeRules(mode);
    const int slots = SlotsPerTeam(mode, stage);
    auto heroes = HeroesWithoutTeam(mode, stage);
    // One and the same team must both accept the hero and have a free slot.
    std::erase_if(heroes, [&](const VONewRoleInfo& hero) {
        return std::none_of(teams.begin(), teams.end(), [&](int team) {
            return rules.CanJoin(hero, team) && !The<NewRoleManager>().IsTeamFull(team, slots);
        });
    });
    if (rules.UsesAverageLevel) {
        // A hero exactly at the average stays: with levels 10 and 15 in the teams, level 12 stays
        // and 11 goes.
        const int level = AverageLevel(HeroesIn(teams));
        std::erase_if(heroes, [level](const VONewRoleInfo& hero) { return hero.RoleLevel < level; });
    }
    std::stable_sort(heroes.begin(), heroes.end(), [](const auto& a, const auto& b) { return a.RoleCE > b.RoleCE; });
    return heroes;
}

std::optional<VONewRoleInfo> FindWeakeningHero(BattleModeEnum mode, const std::vector<int>& teams)
{
    auto heroes = HeroesIn(teams);
    // A single hero has no others to be compared with.
    if (!GetModeRules(mode).UsesAverageLevel || heroes.size() < 2) return {};
    const auto lowest = std::min_element(heroes.begin(), heroes.end(),
                                         [](const auto& a, const auto& b) { return a.RoleLevel < b.RoleLevel; });
    // Copied first, because erase invalidates the iterator. The average below must cover the other
    // heroes alone: next to levels 10 and 11, level 4 is returned (8 < 10), level 5 is not (10 <
    // 10 is false).
    const VONewRoleInfo weakest = *lowest;
    heroes.erase(lowest);
    // A hero with at least half of the other heroes' level helps: the hero's shots do more damage than the gun loses.
    return 2 * weakest.RoleLevel < AverageLevel(heroes) ? std::optional(weakest) : std::nullopt;
}

}
