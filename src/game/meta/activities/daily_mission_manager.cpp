/*
 * Keeps each mission's passed stages and sweep counters, builds the views that the pages show, and
 * grants the rewards of sweeps. OnLoaded gives every table row a saved entry; the loops over the
 * table rely on this and use the entries without a null check. Tick refills the counters on a new
 * day, and AddSweepTimes then adds what the VIP grade grants. The stage picked for a battle is
 * held in ChosenBattle, and StagePass records the victory, which is what makes a stage available
 * for sweeps.
 */
#include "game/meta/activities/daily_mission_manager.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "game/core/chosen_battle.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/enums/states.h"
#include "game/core/queries.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/known_rows.h"
#include "game/save/views/pictures.h"

#include <algorithm>
#include <numeric>

namespace game {

// ---- Views

VODailyMissionInfo::VODailyMissionInfo(const DBDailyMissionInfo& saved, const DRDailyMissionBase& row)
    : ID(row.Id), Type(row.Type), Name(engine::Text("text_dailymission_title_" + std::to_string(saved.id))),
      ItemIcon(Pictures::Address("Ui_DailyMission/dailym_bg_ditu", row.Id)),
      ZhibiaoIcon(Pictures::Address("Ui_DailyMission/dailym_bg_zhibiao", row.Id)),
      State(row.UnlockPlayerLevel < 0                ? NeverOpens
            : PlayerLevel() >= row.UnlockPlayerLevel ? Open
                                                     : Locked),
      StageList(saved.stageList), SweepTimes(saved.sweepTimes), MaxSweepTimes(saved.maxSweepTimes),
      AdsSweepTimes(saved.adsSweepTimes), UnlockPlayerLevel(row.UnlockPlayerLevel),
      UnlockStageStr(row.UnlockStageStr), BuyPriceList(row.BuyPriceList),
      RewardList(RewardUtility::ParseRewardCells(row, row.Reward))
{
    // The lock is tested before the passed list, so a stage above the player's level counts as
    // locked even if it was passed. The trial tower's stages are all locked here, as their
    // progress is kept elsewhere.
    for (const DRDailyMissionStage* stage : GetDRDailyMissionStagesByID(row.Id)) {
        const bool isLocked = Type == DailyMissionType::ROADOFTRIAL || PlayerLevel() < stage->UnlockPlayerLevel;
        DailyMissionStageInfoList.emplace_back(*stage, isLocked                         ? StageState::Locked
                                                       : Contains(StageList, stage->Id) ? StageState::Passed
                                                                                        : StageState::Unlocked);
    }
}

const VODailyMissionStageInfo* VODailyMissionInfo::NextStage() const
{
    const auto& all = DailyMissionStageInfoList;
    // Takes the first match in table order. The returned pointer leads into this object's own
    // list, so it must not outlive the object.
    const auto next =
        std::find_if(all.begin(), all.end(), [](const auto& stage) { return stage.State == StageState::Unlocked; });
    return next == all.end() ? nullptr : &*next;
}

StageButton VODailyMissionInfo::ButtonOf(size_t stage) const
{
    // An index past the end counts as not passed, which lets the last stage ask about `stage + 1`
    // below.
    const auto isPassed = [this](size_t i) {
        return i < DailyMissionStageInfoList.size() && DailyMissionStageInfoList[i].State == StageState::Passed;
    };
    if (!isPassed(stage))
        return DailyMissionStageInfoList.at(stage).State == StageState::Locked ? StageButton::Locked
                                                                               : StageButton::Challenge;
    // Tested before the neighbouring stage, so that adverts are offered on every passed stage. For
    // the highest passed stage and a maximum of 3: 3 left gives Sweep, 2 or 1 left PaidSweep, 0
    // left AdSweep.
    if (SweepTimes != MaxSweepTimes && SweepTimes < 1) return StageButton::AdSweep;
    // If the following stage is passed too, this is not the highest one and has no button.
    if (isPassed(stage + 1)) return StageButton::Nothing;
    return SweepTimes == MaxSweepTimes ? StageButton::Sweep : StageButton::PaidSweep;
}

// ---- Saved progress

DailyMissionManager::DailyMissionManager() : SavedFeature(Constant::DBModule::DailyMission) {}

void DailyMissionManager::OnLoaded()
{
    for (const DBDailyMissionInfo& mission : m_Saved.DailyMissionInfoList)
        FindRowOrLog<DRDailyMissionBase>("mission", mission.id); // logs unknown missions
    // A default time means that none was saved yet, so the first reset is due at the next refresh.
    if (m_Saved.RefreshDateTime == DateTime()) m_Saved.RefreshDateTime = The<engine::Calendar>().NextRefresh();
    for (const DRDailyMissionBase* row : GetDRDailyMissionBaseAll()) {
        // 0 stands for no selection; the first mission in the table is taken.
        if (m_Saved.CurSelect == 0) m_Saved.CurSelect = row->Id;
        if (GetDBDailyMissionInfo(row->Id)) continue;
        // A mission without a saved entry starts with no passed stages and the table's full number
        // of sweeps.
        m_Saved.DailyMissionInfoList.push_back(
            {row->Id, {}, row->DailyChallengeTimes, row->AdsDailyChallengeTimes, row->DailyChallengeTimes});
    }
    // Must follow the loop, because it dereferences the saved entry of each row.
    AddSweepTimes();
}

void DailyMissionManager::Subscribe()
{
    // An upgrade is applied and saved at once. Tick makes the same adjustment, but without saving.
    m_Scope.On<DBVipUpgradeEvent>([this](const auto&) {
        AddSweepTimes();
        Save();
    });
    ChooseDailyStage.SetHandler(m_Scope, [this](int missionId, int stageId) {
        // The entry is looked up first, since EnterDailyMissionBattle throws for an unknown
        // mission while this query should answer false.
        return GetDBDailyMissionInfo(missionId) && EnterDailyMissionBattle(missionId, stageId);
    });
    // The `game::` prefix is needed: inside the class the plain name means the method, not the
    // query.
    game::GetDailyMissionInfo.SetHandler(m_Scope,
                                         [this](int missionId) { return std::any(GetDailyMissionInfo(missionId)); });
    The<RedTags>().Check(RedDots::MissionOpen,
                         [this] { return IsUnlocked(Function::Adventure) && CheckDailyMissionRedTag(); });
}

const DBDailyMissionInfo* DailyMissionManager::GetDBDailyMissionInfo(int missionId) const
{
    const auto& all = m_Saved.DailyMissionInfoList;
    const auto found = std::find_if(all.begin(), all.end(), [&](const auto& item) { return item.id == missionId; });
    return found == all.end() ? nullptr : &*found;
}

DBDailyMissionInfo* DailyMissionManager::Find(int missionId)
{
    // Removing const is legal here, as this method is not const and so m_Saved is not either.
    return const_cast<DBDailyMissionInfo*>(GetDBDailyMissionInfo(missionId));
}

void DailyMissionManager::AddSweepTimes()
{
    for (const DRDailyMissionBase* row : GetDRDailyMissionBaseAll()) {
        DBDailyMissionInfo& mission = *Find(row->Id);
        const int max = The<VipManager>().VipBonus_Count(row->DailyChallengeTimes, row->Type);
        // Adds the difference between the new and the previous maximum, so used sweeps stay used.
        // With 1 of 3 left and a new maximum of 5: 1 + 5 - 3 = 3 left of 5. A repeated call adds
        // 0, which is why Tick can run it every time.
        mission.sweepTimes += max - std::exchange(mission.maxSweepTimes, max);
    }
}

void DailyMissionManager::Tick()
{
    // The missions' daily reset is only saved with the next change. If the game exits before, it is repeated.
    if (StartNewDay(m_Saved.RefreshDateTime)) {
        for (const DRDailyMissionBase* row : GetDRDailyMissionBaseAll()) {
            DBDailyMissionInfo& mission = *Find(row->Id);
            // Both counters go back to the table's number without the VIP bonus, which
            // AddSweepTimes adds below. With 3 in the table and 5 for the VIP grade, both end at
            // 5. They are equal again, and that brings back the free sweep.
            mission.sweepTimes = mission.maxSweepTimes = row->DailyChallengeTimes;
            mission.adsSweepTimes = row->AdsDailyChallengeTimes;
        }
        Fire(DBDailyMissionRefreshEvent{{DBResponseResultEnum::SUCCESS, "日常本刷新成功！"}});
    }
    AddSweepTimes();
}

std::vector<VODailyMissionInfo> DailyMissionManager::GetDailyMissionInfoList() const
{
    std::vector<VODailyMissionInfo> list;
    for (const DRDailyMissionBase* row : GetDRDailyMissionBaseAll())
        list.emplace_back(*GetDBDailyMissionInfo(row->Id), *row);
    return list;
}

VODailyMissionInfo DailyMissionManager::GetDailyMissionInfo(int missionId) const
{
    if (const auto* saved = GetDBDailyMissionInfo(missionId)) return {*saved, GetDRDailyMissionBase(missionId)};
    engine::Fail("{0}在日常本表中不存在！", missionId);
}

void DailyMissionManager::SetCurSelect(int missionId)
{
    m_Saved.CurSelect = missionId;
    Save();
}

// ---- Battles

bool DailyMissionManager::EnterDailyMissionBattle(int missionId, int stageId)
{
    const auto stages = GetDailyMissionInfo(missionId).DailyMissionStageInfoList;
    if (std::none_of(stages.begin(), stages.end(), [&](const auto& stage) { return stage.StageId == stageId; }))
        return false;
    // Reached only if the stage belongs to the mission, so a wrong pair of ids leaves the earlier
    // choice alone.
    The<ChosenBattle>().DailyStageId = stageId;
    return true;
}

std::optional<VODailyMissionStageInfo> DailyMissionManager::CurDailyMissionStageInfo() const
{
    const int stageId = The<ChosenBattle>().DailyStageId;
    if (stageId == 0) return {};
    // Only the stage id is remembered, so the mission is found through the stage's table row.
    const int missionId = GetDRDailyMissionStage(stageId).DailyMissionId;
    // The loop keeps the temporary mission alive, because the list is a direct member of it. The
    // stage found is returned as a copy.
    for (const VODailyMissionStageInfo& stage : GetDailyMissionInfo(missionId).DailyMissionStageInfoList) {
        if (stage.StageId == stageId) return stage;
    }
    return {};
}

void DailyMissionManager::StagePass(int missionId, int stageId)
{
    DBDailyMissionInfo* mission = Find(missionId);
    if (!mission) engine::Fail("日常本{0}不存在，通关关卡数据异常！", missionId);
    // Winning a stage again neither adds a second entry nor saves.
    if (Contains(mission->stageList, stageId)) return;
    mission->stageList.push_back(stageId);
    Save();
}

bool DailyMissionManager::IsStagePass(int missionId, int stageId) const
{
    const DBDailyMissionInfo* mission = GetDBDailyMissionInfo(missionId);
    return mission && Contains(mission->stageList, stageId);
}

// ---- Sweeps

bool DailyMissionManager::SwipeDailyMissionStage(int stageId)
{
    const int missionId = GetDRDailyMissionStage(stageId).DailyMissionId;
    // Refusals reach the listeners as a failed event without ids. The returned false tells the
    // caller not to charge.
    const auto refuse = [](const char* why) {
        Fire(DBDailyMissionSwipeEvent{{DBResponseResultEnum::FAILURE, why}});
        return false;
    };
    // Also covers a mission without a saved entry, for which IsStagePass returns false. That makes
    // the dereference below valid.
    if (!IsStagePass(missionId, stageId)) return refuse("关卡未通关，不可扫荡！");
    DBDailyMissionInfo& mission = *Find(missionId);
    // A reference to the counter that this sweep uses up: the normal one while it lasts, then the
    // advert one. With 0 normal and 2 advert sweeps left, the decrement below leaves 0 and 1.
    int& times = mission.sweepTimes > 0 ? mission.sweepTimes : mission.adsSweepTimes;
    if (times < 1) return refuse("挑战次数不足！");

    // The reward and the used sweep belong together, so both happen within one transaction.
    const DBService::Transaction transaction;
    const std::string reason = Format("日常本{0}扫荡", stageId);
    auto data = ReceiveReward(stageId, reason, GetDRDailyMissionBase(missionId).Type);
    data.RewardSource = reason + "奖励双倍";
    // Counted down after the grant: if granting throws, the sweep is not used up.
    --times;
    Save();
    // Must come before the event, which moves `data` away.
    ShowGetReward(data);
    Fire(
        DBDailyMissionSwipeEvent{{DBResponseResultEnum::SUCCESS, "扫荡成功！"}, missionId, stageId, std::move(data)});
    return true;
}

CommonGetRewardFormData DailyMissionManager::ReceiveReward(int stageId, const std::string& reason,
                                                           DailyMissionType type) const
{
    const DRDailyMissionStage& stage = GetDRDailyMissionStage(stageId);
    auto rewards = RewardUtility::ParseRewardInfo(stage, stage.StageRewards);
    // Changes the list in place, so the step for duplicates below works on the list with the
    // bonus. The cast relies on both enums giving a mode the same number; keep them in step.
    The<VipManager>().VipBonus_Reward(rewards, BattleModeEnum(type));
    rewards = RewardUtility::GetRewardListExceptDuplicate(rewards);
    return RewardUtility::Grant(RewardUtility::VORewardInfoListToVOUIItemInfoList(rewards), reason);
}

bool DailyMissionManager::CheckDailyMissionRedTag() const
{
    const int level = PlayerLevel();
    const auto hasRedDot = [&](const DRDailyMissionBase* row) {
        // The trial tower is left out, since its passed stages and sweeps are not kept in these
        // entries.
        if (row->Id == TrialLand || row->UnlockPlayerLevel < 1 || level < row->UnlockPlayerLevel) return false;
        const DBDailyMissionInfo& mission = *GetDBDailyMissionInfo(row->Id);
        // Without the test for 0, a mission that grants no sweeps would always show a red dot, as
        // 0 of 0 counts as full.
        if (mission.sweepTimes == mission.maxSweepTimes && mission.sweepTimes != 0) return true;
        const auto stages = GetDRDailyMissionStagesByID(row->Id);
        // Otherwise one stage within the player's level that is not passed yet is enough.
        return std::any_of(stages.begin(), stages.end(), [&](const DRDailyMissionStage* stage) {
            return level >= stage->UnlockPlayerLevel && !Contains(mission.stageList, stage->Id);
        });
    };
    const auto all = GetDRDailyMissionBaseAll();
    return std::any_of(all.begin(), all.end(), hasRedDot);
}

int DailyMissionManager::GetMaxChallengeTimes(int missionId) const
{
    // The table's number without the VIP bonus; the saved maxSweepTimes includes it.
    return GetDRDailyMissionBase(missionId).DailyChallengeTimes;
}
int DailyMissionManager::GetMaxBuyTimes(int missionId) const
{
    return GetDRDailyMissionBase(missionId).BuyTimesLimit;
}
int DailyMissionManager::GetBuyPrice(int missionId, int index, int count) const
{
    const Ints& prices = GetDRDailyMissionBase(missionId).BuyPriceList;
    int sum = 0;
    // Each sweep has its own price, and beyond the end of the list the last price repeats. With
    // prices 10, 20, 30, an index of 1 and a count of 3 cost 20 + 30 + 30 = 80. The list needs at
    // least one price.
    for (int i = index; i < index + count; ++i) sum += prices.at(std::min(size_t(i), prices.size() - 1));
    return sum;
}

}
