/*
 * Translates game events into lists of deeds and, separately, reads values that the player has
 * reached. HearDeeds subscribes a handler for each event type; Hear drops failed database
 * responses, a converter builds the list, and the callback receives it even when it is empty.
 * Reached takes no part in that flow: it finds the row for a task kind in the States table and
 * calls its function, which asks a manager for the present value. Nothing is stored here between
 * calls, so the caller has to keep the sums.
 */
#include "game/meta/activities/deeds.h"

#include "engine/app/tables.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/population/battle_role_compose_manager.h"
#include "game/core/enums/items.h"
#include "game/core/enums/states.h"
#include "game/core/enums/teams.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/relics.h"
#include "game/data/tables.h"
#include "game/lobby/finish_data.h"
#include "game/meta/activities/activity_events.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/heroes/chip_system_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/mall/mall_events.h"
#include "game/meta/recruit/recruit_events.h"
#include "game/meta/relics/relic_events.h"
#include "game/save/views/role_view.h"
#include "game/sdk/sdk_component.h"

#include <algorithm>
#include <concepts>

namespace game {

namespace {

using enum TaskEnum;

// Adds to the enumerator's number, so it works only while the kinds after `first` have consecutive
// values in TaskEnum. It checks no range; both callers do that first.
TaskEnum Next(TaskEnum first, int place) { return TaskEnum(int(first) + place); }

// Returns the task kind for the stage's number in its mission, 1–5.
TaskEnum Challenge(int order, TaskEnum otherwise)
{
    // Order 1 gives ChallengeDailyBookSimple itself and order 5 the kind four values later. For
    // other orders `otherwise` keeps the sum from running into unrelated kinds.
    return order >= 1 && order <= 5 ? Next(ChallengeDailyBookSimple, order - 1) : otherwise;
}

// A won chapter stage gives two deeds, or three on hard difficulty, followed by one for each hero
// of the selected team. A battle that was not won gives an empty list.
Deeds Of(const StagePassEvent& event)
{
    if (event.ResultEnum != BattleFinishResultEnum::MISSION_SUCESS) return {};
    Deeds deeds;
    int team = TeamId::Main;
    if (event.StageType == StagePassEvent::Chapter) {
        const bool isHard = GetDRChapterStage(event.StageId).StageDifficulty == StageDifficulty::Hard;
        deeds = {{StagePass, 1, event.ChapterId}, {isHard ? DiffStage : NormalStage, 1, event.ChapterId}};
        if (isHard) deeds.push_back({DifficultModePassCount});
        // Hard stages have a team of their own. Without this switch, the heroes of the main team
        // would get the credit.
        if (isHard) team = TeamId::HardStages;
    } else {
        const int order = GetDRDailyMissionStage(event.StageId).Order;
        deeds = {{DailyBook, 1, event.ChapterId}, {Challenge(order, Normal), 1, event.ChapterId}};
    }
    for (const auto& role : The<NewRoleManager>().GetCurrentTeamRoleInfoList(team)) {
        if (role) deeds.push_back({SpecificRolePlayNum, 1, role->RoleId});
    }
    return deeds;
}

Deeds Of(const DBDailyMissionSwipeEvent& event)
{
    const int mission = event.DailyMissionId;
    const int order = GetDRDailyMissionStage(event.StageId).Order;
    // A sweep counts for DailyBook like a win, and for DailyBookSweep as well. Outside orders 1–5
    // it falls back to ChallengeDailyBookSimple, whereas a won stage falls back to Normal.
    return {{DailyBook, 1, mission},
            {DailyBookSweep, 1, mission},
            {Challenge(order, ChallengeDailyBookSimple), 1, mission}};
}

Deeds Of(const StatisticsEnemyEvent& event)
{
    Deeds deeds;
    for (const auto& [type, count] : event.KillEnemyDic) {
        // A type that is neither OTHER, BOSS nor ELITE counts as KillMonster. An entry with a
        // count of 12 gives one deed with value 12, not twelve deeds.
        if (type == EnemyType::OTHER) continue;
        deeds.push_back({type == EnemyType::BOSS    ? KillBoss
                         : type == EnemyType::ELITE ? KillEliteMonster
                                                    : KillMonster,
                         float(count)});
    }
    return deeds;
}

Deeds Of(const DBCommodityBuyEvent& event)
{
    switch (event.CommodityInfo.Type) {
    case GoodsKind::Diamonds: {
        float gems = 0;
        // Adds up the reward numbers, so a purchase with rewards of 60 and 6 gives a single deed
        // with value 66.
        for (const VOUIItemInfo& reward : event.CommodityInfo.RewardInfoList) gems += float(reward.Number);
        return {{DiamondRecharge, gems}};
    }
    case GoodsKind::BlackMarket: return {{ShopDiamondExchange}};
    case GoodsKind::TrialShop: return {{ShopHangupExchange}};
    case GoodsKind::Chest: return {{ShopBoxGifOpen}};
    default: return {};
    }
}

Deeds Of(const DBRelicAddEvent& event)
{
    Deeds deeds;
    for (const AddRelicData& relic : event.RelicData) {
        const DRRelicStarLevelLib& row = GetDRRelicStarLevelLibById(relic.RelicId);
        const auto number = float(relic.Number);
        deeds.push_back({GetRelicNumber, number, row.RelicQuality});
        // Keeps Next within the five kinds that start at RoleGetRelicNumber_C: quality 3 moves two
        // places on. A relic outside this range still counts for GetRelicNumber. The first deed
        // targets the quality, the second the relic's role.
        if (row.RelicQuality >= 1 && row.RelicQuality <= 5)
            deeds.push_back({Next(RoleGetRelicNumber_C, row.RelicQuality - 1), number, row.RelicRole});
    }
    return deeds;
}

template <class E, class F>
void Hear(Scope& scope, const std::function<void(const Deeds&)>& done, F deedsOf)
{
    // Captures copies of `done` and `deedsOf`, because the handler runs after HearDeeds has
    // returned and its parameters are gone.
    scope.On<E>([done, deedsOf](const E& event) {
        // The condition is evaluated at compile time, so event types that have no ResponseResult
        // can use the same template.
        if constexpr (std::derived_from<E, DBResponseEvent>) {
            if (event.ResponseResult != DBResponseResultEnum::SUCCESS) return;
        }
        done(deedsOf(event));
    });
}

}

void HearDeeds(Scope& scope, std::function<void(const Deeds&)> done)
{
    // E is deduced from the parameter of the function pointer. The unary + before the lambdas
    // below turns them into such pointers; a plain lambda object would not allow the deduction.
    const auto hear = [&]<class E>(Deeds (*deedsOf)(const E&)) { Hear<E>(scope, done, deedsOf); };

    hear(+[](const DBRoleLevelUpEvent& e) { return Deeds{{RoleUp, 1, e.RoleId}}; });
    hear(+[](const DBRoleBreakThroughEvent& e) { return Deeds{{RoleUp, 1, e.RoleId}}; });
    // Every successful event counts as a phase, and one with IsUp counts as a full star in
    // addition.
    hear(+[](const DBRoleStarUpEvent& e) {
        return e.IsUp ? Deeds{{RoleStarUp}, {RoleStarPhaseUp}} : Deeds{{RoleStarPhaseUp}};
    });
    hear(+[](const DBRoleWeaponLevelUpEvent& e) { return Deeds{{WeaponUp, 1, e.RoleId}}; });
    hear(+[](const DBRoleWeaponStarUpEvent& e) { return Deeds{{WeaponStarUp, 1, e.RoleId}}; });
    hear(+[](const DBRoleSkillLevelUpEvent& e) { return Deeds{{RoleSkillUp, 1, e.RoleId}}; });
    hear(+[](const DBRoleSkillUnlockEvent& e) { return Deeds{{RoleSkillUp, 1, e.RoleId}}; });
    // The player's first hero is not counted.
    hear(+[](const DBRoleUnlockEvent& e) {
        const auto& roles = The<NewRoleManager>();
        // Relies on the new hero already being registered when the event arrives: the first hero
        // then sees a count of 1, the second a count of 2.
        const bool isFirst = roles.IsRoleUnLock(e.RoleId) && roles.GetUnlockRoleInfoCount() == 1;
        return isFirst ? Deeds() : Deeds{{GetRoleNum}};
    });
    // Chips and the player's level are reached values, so the empty list just prompts the listener
    // to read them again.
    hear(+[](const DBSkillChipRelatedEvent&) { return Deeds(); });
    hear(+[](const DBPlayerLevelUpEvent&) { return Deeds(); });

    hear(+[](const DBItemUpdateEvent& e) {
        return e.Statu == DBItemUpdateEvent::Used && e.ItemId == int(ItemIdEnum::Diamond)
                   ? Deeds{{DiamondSpend, float(e.ItemNum)}}
                   : Deeds();
    });
    hear(+[](const DBAdVideoPlaySuccessEvent& e) {
        return e.IsEarned && e.Type == AdType::RewardedAd ? Deeds{{AdNum}} : Deeds();
    });
    // The lambda names the event type and so selects the overload of Of. Passing Of itself would
    // leave E ambiguous.
    hear(+[](const DBCommodityBuyEvent& e) { return Of(e); });
    hear(+[](const DBRecruitEvent& e) { return Deeds{{Recruit, float(e.RecruitTimes)}}; });
    hear(+[](const DBRelicAddEvent& e) { return Of(e); });
    hear(+[](const DBRelicBoxOpenEvent& e) {
        return Deeds{{RelicBoxOpenNumber, float(e.RelicPopupData.RelicList.size()), e.RelicPopupData.KeyId}};
    });

    hear(+[](const StagePassEvent& e) { return Of(e); });
    hear(+[](const StatisticsEnemyEvent& e) { return Of(e); });
    hear(+[](const DBDailyMissionSwipeEvent& e) { return Of(e); });
    hear(+[](const BattleRoleComposeActivatedResponseEventArgs&) { return Deeds{{CollectAirBox}}; });
    hear(+[](const TrialRoadChallengeEvent&) { return Deeds(); });
    hear(+[](const TrialRoadLayerEvent&) { return Deeds(); });
    hear(+[](const DBOffLineRewardHangupEvent&) { return Deeds{{HangUp}}; });
    hear(+[](const DBOffLineRewardReceiveEvent&) { return Deeds{{OffLineReward}}; });
    hear(+[](const DBSingninReceiveRewardEvent&) { return Deeds{{SignIn}}; });
}

// ---- Reached values

namespace {

using Way = SurviveWayTaskEnum;

// Returns 0 if the player does not own the hero.
int Best(int roleId, int (*valueOf)(const DBNewRoleInfo&))
{
    const auto& heroes = The<NewRoleManager>();
    const auto value = [&](int id) {
        const DBNewRoleInfo* hero = heroes.GetDBRoleInfo(id);
        return hero ? valueOf(*hero) : 0;
    };
    // Id 0 stands for no particular hero and leads to the search below.
    if (roleId != 0) return value(roleId);
    int best = 0;
    for (const int id : heroes.GetAllRoleId()) best = std::max(best, value(id));
    return best;
}

// Returns the hero's level, or the level that the hero would join with if the player does not own it.
int Level(int roleId)
{
    const DRNewRoleBase* row = engine::Rows<DRNewRoleBase>().Find(roleId);
    // With a starting level of 10 in the table, a hero who is not owned gives max(0, 10) = 10, and
    // an owned hero at level 25 gives 25.
    return std::max(Best(roleId, [](auto& hero) { return hero.roleLevel; }), row ? row->RoleLevel.at(0) : 0);
}

int BestSkill(const DBNewRoleInfo& hero)
{
    int best = 0;
    for (const DBNewSkillInfo& skill : hero.roleSkillInfoList) best = std::max(best, skill.skillLevel);
    return best;
}

// Fills the column of a row that has no kind in that enum. No real kind may have the value -1, or
// a lookup would stop at the first row with this filler.
constexpr TaskEnum NoTask{-1};
constexpr Way NotOnTheWay{-1};
struct State {
    TaskEnum Task;
    Way OnTheWay;
    int (*Value)(int roleId);
};
// Look takes the first matching row, so a kind should appear once per column. Functions with an
// unnamed parameter give the same value for any hero.
constexpr State States[] = {
    {TaskEnum::PlayerLevel, NotOnTheWay, [](int) { return The<PlayerManager>().GetPlayerLevel(); }},
    {SpecificRoleLevel, Way::SpecificRoleLevel, Level},
    {SpecificRoleStar, NotOnTheWay, [](int id) { return Best(id, [](auto& hero) { return hero.roleStar; }); }},
    {SpecificRoleWeaponLevel, NotOnTheWay,
     [](int id) { return Best(id, [](auto& hero) { return hero.weaponInfo->weaponLevel; }); }},
    {SpecificRoleWeaponStar, NotOnTheWay,
     [](int id) { return Best(id, [](auto& hero) { return hero.weaponInfo->weaponStar; }); }},
    {SpecificRoleSkillLevel, NotOnTheWay, [](int id) { return Best(id, BestSkill); }},
    {SkillChipCount, Way::SkillChipCount,
     [](int id) { return Best(id, [](auto& hero) { return The<ChipSystemManager>().CountChips(hero.roleId); }); }},
    {ChallengeClimbingMode, Way::TrialWayChallengeCount,
     [](int) { return The<TrialLandManager>().GetChallengeNum(); }},
    {TrialRoadPassCount, Way::TrialWayPassCount, [](int) { return The<TrialLandManager>().GetHighestLayer(); }},
    {NoTask, Way::GetRoleNum, [](int) { return The<NewRoleManager>().GetUnlockRoleInfoCount(); }},
    {NoTask, Way::ArriveLvlForty, [](int) { return The<NewRoleManager>().GetLv40UnlockRoleCount(); }},
    {NoTask, Way::WeaponArriveLvlForty, [](int) { return The<NewRoleManager>().GetLv40WeaponCount(); }},
};

// `of` selects the column to compare, which lets both task enums share one table and one search.
template <class Kind>
std::optional<int> Look(Kind State::*of, Kind kind, int roleId)
{
    const auto state =
        std::find_if(std::begin(States), std::end(States), [&](const State& one) { return one.*of == kind; });
    return state == std::end(States) ? std::nullopt : std::optional(state->Value(roleId));
}

}

// The same name can be measured differently in the two enums: TaskEnum's GetRoleNum has no row and
// is counted through deeds, while SurviveWayTaskEnum's GetRoleNum is read from the hero manager.
std::optional<int> Reached(TaskEnum kind, int roleId) { return Look(&State::Task, kind, roleId); }
std::optional<int> Reached(SurviveWayTaskEnum kind, int roleId) { return Look(&State::OnTheWay, kind, roleId); }

}
