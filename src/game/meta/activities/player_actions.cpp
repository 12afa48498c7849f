/*
 * Reports what the player does as lists of actions, and answers how far the player has come where
 * the present state counts instead of a sum. An event passes from the scope through ListenFor,
 * which ignores unsuccessful database responses, to a lambda or an ActionsOf overload that picks
 * kind, amount and target, and then to the callback. An empty list is delivered too, since a value
 * behind ReachedValue may have changed. ReachedValue searches the ProgressValues table by either
 * of two task enums and asks the managers again on each call, so its results are never out of date
 * here.
 */
#include "game/meta/activities/player_actions.h"

#include "engine/app/tables.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/finish/finish_data.h"
#include "game/battle/population/battle_role_compose_manager.h"
#include "game/core/enums/items.h"
#include "game/core/enums/states.h"
#include "game/core/enums/teams.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/relics.h"
#include "game/data/tables.h"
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

// Calculates with the underlying number, so the result is meaningful only if the kinds after
// `first` are numbered without gaps. Inserting a kind into such a run shifts the results.
TaskEnum KindAt(TaskEnum first, int index) { return TaskEnum(int(first) + index); }

// Returns the task kind for winning stage number `order` of a daily mission, 1–5; other numbers: `fallback`.
TaskEnum WinTaskKind(int order, TaskEnum fallback)
{
    // Order 3, for example, becomes index 2 and gives the third kind of the run. The check has to
    // come before KindAt, which accepts any index.
    return order >= 1 && order <= 5 ? KindAt(ChallengeDailyBookSimple, order - 1) : fallback;
}

PlayerActions ActionsOf(const StagePassEvent& event)
{
    // Returns before table rows or the team are read; the callback still receives the empty list.
    if (event.ResultEnum != BattleFinishResultEnum::MISSION_SUCESS) return {};
    PlayerActions actions;
    int team = TeamId::Main;
    if (event.StageType == StagePassEvent::Chapter) {
        const bool isHard = GetDRChapterStage(event.StageId).StageDifficulty == StageDifficulty::Hard;
        // A hard stage counts as StagePass, DiffStage and DifficultModePassCount, a stage of
        // another difficulty as StagePass and NormalStage. With four heroes in the team, a hard
        // stage therefore gives 3 + 4 = 7 actions.
        actions = {{StagePass, 1, event.ChapterId}, {isHard ? DiffStage : NormalStage, 1, event.ChapterId}};
        if (isHard) actions.push_back({DifficultModePassCount});
        // Selects the team from which the heroes are read below; stages outside the chapters use
        // the main team like normal chapter stages.
        if (isHard) team = TeamId::HardStages;
    } else {
        const int order = GetDRDailyMissionStage(event.StageId).Order;
        // ChapterId takes the place in which the overload for sweeps passes the mission's id, so
        // both advance tasks for the same target.
        actions = {{DailyBook, 1, event.ChapterId}, {WinTaskKind(order, Normal), 1, event.ChapterId}};
    }
    for (const auto& role : The<NewRoleManager>().GetCurrentTeamRoleInfoList(team)) {
        // Null entries are skipped, because the id is read through the pointer.
        if (role) actions.push_back({SpecificRolePlayNum, 1, role->RoleId});
    }
    return actions;
}

PlayerActions ActionsOf(const DBDailyMissionSwipeEvent& event)
{
    const int mission = event.DailyMissionId;
    const int order = GetDRDailyMissionStage(event.StageId).Order;
    // The fallback differs from that of a won battle: a sweep with an order outside 1–5 still
    // counts as ChallengeDailyBookSimple.
    return {{DailyBook, 1, mission},
            {DailyBookSweep, 1, mission},
            {WinTaskKind(order, ChallengeDailyBookSimple), 1, mission}};
}

PlayerActions ActionsOf(const StatisticsEnemyEvent& event)
{
    PlayerActions actions;
    for (const auto& [type, count] : event.KillEnemyDic) {
        // Entries of type OTHER are left out. The remaining types are sorted into bosses, elites
        // and ordinary monsters, with the number of kills as the amount of a single action.
        if (type == EnemyType::OTHER) continue;
        actions.push_back({type == EnemyType::BOSS    ? KillBoss
                           : type == EnemyType::ELITE ? KillEliteMonster
                                                      : KillMonster,
                           float(count)});
    }
    return actions;
}

PlayerActions ActionsOf(const DBCommodityBuyEvent& event)
{
    // Buying diamonds is measured by amount, the three shops by purchase. Other kinds of goods
    // give an empty list.
    switch (event.CommodityInfo.Type) {
    case GoodsKind::Diamonds: {
        float diamonds = 0;
        for (const VOUIItemInfo& reward : event.CommodityInfo.RewardInfoList) diamonds += float(reward.Number);
        return {{DiamondRecharge, diamonds}};
    }
    case GoodsKind::BlackMarket: return {{ShopDiamondExchange}};
    case GoodsKind::TrialShop: return {{ShopHangupExchange}};
    case GoodsKind::Chest: return {{ShopBoxGifOpen}};
    default: return {};
    }
}

PlayerActions ActionsOf(const DBRelicAddEvent& event)
{
    PlayerActions actions;
    for (const AddRelicData& relic : event.RelicData) {
        const DRRelicStarLevelLib& row = GetDRRelicStarLevelLibById(relic.RelicId);
        const auto number = float(relic.Number);
        // One relic can advance two tasks: one that asks for its quality, and one that asks for
        // relics of its role. Three copies give both actions the amount 3.
        actions.push_back({GetRelicNumber, number, row.RelicQuality});
        if (row.RelicQuality >= 1 && row.RelicQuality <= 5) // relic qualities C, B, A, S, SS
            actions.push_back({KindAt(RoleGetRelicNumber_C, row.RelicQuality - 1), number, row.RelicRole});
    }
    return actions;
}

// Adapts a converter to the scope. F is called with the event and must return PlayerActions.
template <class E, class F>
void ListenFor(Scope& scope, const std::function<void(const PlayerActions&)>& onActions, F actionsOf)
{
    // Both captures are copies, since the handler outlives this call and the reference to
    // `onActions`.
    scope.On<E>([onActions, actionsOf](const E& event) {
        // Events that do not derive from DBResponseEvent skip this check at compile time and count
        // as soon as they are fired.
        if constexpr (std::derived_from<E, DBResponseEvent>) {
            if (event.ResponseResult != DBResponseResultEnum::SUCCESS) return;
        }
        onActions(actionsOf(event));
    });
}

}

void ListenForActions(Scope& scope, std::function<void(const PlayerActions&)> onActions)
{
    // Deduces the event type from the converter's signature, so the type is written once per line
    // below. This needs real function pointers, hence the + in front of the lambdas.
    const auto listen = [&]<class E>(PlayerActions (*actionsOf)(const E&)) {
        ListenFor<E>(scope, onActions, actionsOf);
    };

    listen(+[](const DBRoleLevelUpEvent& e) { return PlayerActions{{RoleUp, 1, e.RoleId}}; });
    listen(+[](const DBRoleBreakThroughEvent& e) { return PlayerActions{{RoleUp, 1, e.RoleId}}; });
    // An event without IsUp is one phase on the way to a star and counts for RoleStarPhaseUp
    // alone.
    listen(+[](const DBRoleStarUpEvent& e) {
        return e.IsUp ? PlayerActions{{RoleStarUp}, {RoleStarPhaseUp}} : PlayerActions{{RoleStarPhaseUp}};
    });
    listen(+[](const DBRoleWeaponLevelUpEvent& e) { return PlayerActions{{WeaponUp, 1, e.RoleId}}; });
    listen(+[](const DBRoleWeaponStarUpEvent& e) { return PlayerActions{{WeaponStarUp, 1, e.RoleId}}; });
    listen(+[](const DBRoleSkillLevelUpEvent& e) { return PlayerActions{{RoleSkillUp, 1, e.RoleId}}; });
    listen(+[](const DBRoleSkillUnlockEvent& e) { return PlayerActions{{RoleSkillUp, 1, e.RoleId}}; });
    // Unlocking a hero advances tasks, except for the player's first hero.
    listen(+[](const DBRoleUnlockEvent& e) {
        const auto& roles = The<NewRoleManager>();
        // The hero must already be in the manager at this point. Checking the count alone would
        // not show whether the single hero is the one from this event.
        const bool isFirst = roles.IsRoleUnLock(e.RoleId) && roles.GetUnlockRoleInfoCount() == 1;
        return isFirst ? PlayerActions() : PlayerActions{{GetRoleNum}};
    });
    // Tasks for chips and the player's level read their values from ProgressValues; counting an
    // action here as well would measure them in two ways.
    listen(+[](const DBSkillChipRelatedEvent&) { return PlayerActions(); });
    listen(+[](const DBPlayerLevelUpEvent&) { return PlayerActions(); });

    listen(+[](const DBItemUpdateEvent& e) {
        // Items other than diamonds, and diamond updates with another status, give an empty list.
        return e.Statu == DBItemUpdateEvent::Used && e.ItemId == int(ItemIdEnum::Diamond)
                   ? PlayerActions{{DiamondSpend, float(e.ItemNum)}}
                   : PlayerActions();
    });
    listen(+[](const DBAdVideoPlaySuccessEvent& e) {
        // Both conditions must hold: the ad is a rewarded one and the reward was earned.
        return e.IsEarned && e.Type == AdType::RewardedAd ? PlayerActions{{AdNum}} : PlayerActions();
    });
    // Wrapped in a lambda because the bare name ActionsOf refers to several overloads and the
    // event type could not be deduced.
    listen(+[](const DBCommodityBuyEvent& e) { return ActionsOf(e); });
    listen(+[](const DBRecruitEvent& e) { return PlayerActions{{Recruit, float(e.RecruitTimes)}}; });
    listen(+[](const DBRelicAddEvent& e) { return ActionsOf(e); });
    listen(+[](const DBRelicBoxOpenEvent& e) {
        // Counts the relics in the popup and not the boxes: an opening that shows ten relics adds
        // 10. The target is the key's id.
        return PlayerActions{{RelicBoxOpenNumber, float(e.RelicPopupData.RelicList.size()), e.RelicPopupData.KeyId}};
    });

    listen(+[](const StagePassEvent& e) { return ActionsOf(e); });
    listen(+[](const StatisticsEnemyEvent& e) { return ActionsOf(e); });
    listen(+[](const DBDailyMissionSwipeEvent& e) { return ActionsOf(e); });
    listen(+[](const BattleRoleComposeActivatedResponseEventArgs&) { return PlayerActions{{CollectAirBox}}; });
    // Challenges and layers are read from TrialLandManager through the table, so these two events
    // carry no action.
    listen(+[](const TrialRoadChallengeEvent&) { return PlayerActions(); });
    listen(+[](const TrialRoadLayerEvent&) { return PlayerActions(); });
    listen(+[](const DBOffLineRewardHangupEvent&) { return PlayerActions{{HangUp}}; });
    listen(+[](const DBOffLineRewardReceiveEvent&) { return PlayerActions{{OffLineReward}}; });
    listen(+[](const DBSingninReceiveRewardEvent&) { return PlayerActions{{SignIn}}; });
}

// ---- Reached values

namespace {

using BeginnerTask = SurviveWayTaskEnum;

// Returns 0 if the player does not own the hero.
int BestValue(int roleId, int (*valueOf)(const DBNewRoleInfo&))
{
    const auto& heroes = The<NewRoleManager>();
    const auto value = [&](int id) {
        const DBNewRoleInfo* hero = heroes.GetDBRoleInfo(id);
        return hero ? valueOf(*hero) : 0;
    };
    // A hero id limits the result to that hero; 0 continues with the comparison of all ids.
    if (roleId != 0) return value(roleId);
    int best = 0;
    // Ids without a hero record count as 0, so they cannot win, and a player without heroes gets
    // 0.
    for (const int id : heroes.GetAllRoleId()) best = std::max(best, value(id));
    return best;
}

// Returns the hero's level, or the level that the hero would join with if the player does not own it.
int Level(int roleId)
{
    const DRNewRoleBase* row = engine::Rows<DRNewRoleBase>().Find(roleId);
    // The maximum covers both cases: a hero who is not owned has the value 0 and gets the table's
    // level, and an id without a table row adds 0.
    return std::max(BestValue(roleId, [](auto& hero) { return hero.roleLevel; }), row ? row->RoleLevel.at(0) : 0);
}

// A hero's value is the highest level among the skills, not their sum; without skills it is 0.
int BestSkill(const DBNewRoleInfo& hero)
{
    int best = 0;
    for (const DBNewSkillInfo& skill : hero.roleSkillInfoList) best = std::max(best, skill.skillLevel);
    return best;
}

// Marks a row that the other enum alone can find. It has to differ from the real kinds, because
// the search compares plain values.
constexpr TaskEnum NoTask{-1};
constexpr BeginnerTask NoBeginnerTask{-1};
struct ProgressValue { // a value of the player's progress, with the kinds of tasks that require it
    TaskEnum Task;
    BeginnerTask Beginner;
    int (*Value)(int roleId);
};
// To make a kind read a value instead of counting actions, add a row here. The functions cannot
// capture anything, because they are stored as plain function pointers; what they need comes from
// the managers or `roleId`.
constexpr ProgressValue ProgressValues[] = {
    {TaskEnum::PlayerLevel, NoBeginnerTask, [](int) { return The<PlayerManager>().GetPlayerLevel(); }},
    {SpecificRoleLevel, BeginnerTask::SpecificRoleLevel, Level},
    {SpecificRoleStar, NoBeginnerTask,
     [](int id) { return BestValue(id, [](auto& hero) { return hero.roleStar; }); }},
    {SpecificRoleWeaponLevel, NoBeginnerTask,
     [](int id) { return BestValue(id, [](auto& hero) { return hero.weaponInfo->weaponLevel; }); }},
    {SpecificRoleWeaponStar, NoBeginnerTask,
     [](int id) { return BestValue(id, [](auto& hero) { return hero.weaponInfo->weaponStar; }); }},
    {SpecificRoleSkillLevel, NoBeginnerTask, [](int id) { return BestValue(id, BestSkill); }},
    {SkillChipCount, BeginnerTask::SkillChipCount,
     [](int id) {
         // For id 0 this is the highest number of chips on one hero, not the total of all heroes.
         // CountChips is called just for heroes with a record.
         return BestValue(id, [](auto& hero) { return The<ChipSystemManager>().CountChips(hero.roleId); });
     }},
    {ChallengeClimbingMode, BeginnerTask::TrialWayChallengeCount,
     [](int) { return The<TrialLandManager>().GetChallengeNum(); }},
    {TrialRoadPassCount, BeginnerTask::TrialWayPassCount,
     [](int) { return The<TrialLandManager>().GetHighestLayer(); }},
    {NoTask, BeginnerTask::GetRoleNum, [](int) { return The<NewRoleManager>().GetUnlockRoleInfoCount(); }},
    {NoTask, BeginnerTask::ArriveLvlForty, [](int) { return The<NewRoleManager>().GetLv40UnlockRoleCount(); }},
    {NoTask, BeginnerTask::WeaponArriveLvlForty, [](int) { return The<NewRoleManager>().GetLv40WeaponCount(); }},
};

// The member pointer chooses which of the two enum columns is compared, and its type must match
// that of `kind`.
template <class Kind>
std::optional<int> FindValue(Kind ProgressValue::*task, Kind kind, int roleId)
{
    const auto found = std::find_if(std::begin(ProgressValues), std::end(ProgressValues),
                                    [&](const ProgressValue& value) { return value.*task == kind; });
    // The explicit std::optional gives both branches a common type; a bare int would not combine
    // with std::nullopt.
    return found == std::end(ProgressValues) ? std::nullopt : std::optional(found->Value(roleId));
}

}

std::optional<int> ReachedValue(TaskEnum kind, int roleId) { return FindValue(&ProgressValue::Task, kind, roleId); }
std::optional<int> ReachedValue(SurviveWayTaskEnum kind, int roleId)
{
    // Finds rows that the overload for TaskEnum cannot reach, such as the number of heroes at
    // level 40.
    return FindValue(&ProgressValue::Beginner, kind, roleId);
}

}
