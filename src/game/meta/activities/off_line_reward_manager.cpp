/*
 * Calculates idle earnings from a saved start time instead of adding them up while the game runs.
 * The time since that start, limited to the maximum, is turned into items by the table row of the
 * saved reward level. Receive grants them and moves the start to the present; FastHangup grants a
 * fixed span, leaves the start alone and raises a daily counter. Both go through Grant, then save
 * and fire an event that the page and the tasks can react to.
 */
#include "game/meta/activities/off_line_reward_manager.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "game/core/common_utility.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/form_ids.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/activities.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_events.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/go_to.h"
#include "game/lobby/lobby_entry.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"

#include <algorithm>

namespace game {

OffLineRewardManager::OffLineRewardManager() : SavedFeature(Constant::DBModule::OffLineReward) {}

void OffLineRewardManager::OnLoaded()
{
    const auto& calendar = The<engine::Calendar>();
    // New players start with the earnings of six hours.
    if (m_Saved.OffLineTime == DateTime()) m_Saved.OffLineTime = calendar.Now() - TimeSpan::Hours(6);
    CorrectSavedTime(m_Saved.OffLineTime);
    // A save without a refresh time waits for the next daily refresh, so Tick has a valid time to
    // compare with.
    if (m_Saved.HangupRefreshTime == DateTime()) m_Saved.HangupRefreshTime = calendar.NextRefresh();
    UpdateLevel();
}

void OffLineRewardManager::Subscribe()
{
    m_Scope.On<DBChapterStagePassEvent>([this](const DBChapterStagePassEvent& event) {
        if (event.ResponseResult != DBResponseResultEnum::SUCCESS) return;
        // Must come before Save so that the new level is stored. Minutes not yet collected are
        // paid at the new level too, because Earned reads the current row for the whole time.
        UpdateLevel();
        Save();
    });
    The<LobbyEntries>().Add({.Slot = LobbySlot::BesideStart,
                             .Order = 0,
                             .Form = UIFormId::OffLineRewardForm,
                             .RequiredFunction = Function::OffLine,
                             .Picture = "main_btn_HandUp",
                             .TextKey = "text_main_btn_HangUp",
                             .RedDot = RedDots::Patrol,
                             .OpensBehindMask = true,
                             .IsShining = [this] { return GetOffLineTime() >= TimeSpan::Minutes(15); }});
    The<RedTags>().Check(RedDots::PatrolReward, [this] { return IsUnlocked(Function::OffLine) && HasRedTag(); });
    The<RedTags>().Check(RedDots::FreePatrolReady,
                         [this] { return IsUnlocked(Function::OffLine) && GetFastHangupNum() < 1; });
}

void OffLineRewardManager::UpdateLevel()
{
    // Level 1 applies until a stage from the table is passed. Taking the maximum makes the order
    // of the rows irrelevant: passed rows with levels 2, 5 and 3 give 5.
    m_Saved.Level = 1;
    for (const DROffLineReward* row : engine::Rows<DROffLineReward>().All()) {
        if (The<ChapterManager>().IsStagePassed(row->Unlocklevel))
            m_Saved.Level = std::max(m_Saved.Level, row->Offlinelevel);
    }
}

const DROffLineReward& OffLineRewardManager::CurrentRow() const { return GetDrOffLineRewardData(m_Saved.Level); }

void OffLineRewardManager::Tick()
{
    if (StartNewDay(m_Saved.HangupRefreshTime)) m_Saved.FastHangupNum = 0; // the next change saves the reset
}

TimeSpan OffLineRewardManager::GetMaxOffLineTime() const
{
    return TimeSpan::Seconds(The<VipManager>().VipBonus_Time(CurrentRow().Hanguptime, VipPrevilegeEnum::hangupTime));
}

TimeSpan OffLineRewardManager::GetOffLineTime() const
{
    const TimeSpan earningTime = The<engine::Calendar>().Now() - m_Saved.OffLineTime;
    // With a limit of 12 hours, an absence of 30 hours counts as 12, and a start time in the
    // future counts as zero.
    return std::clamp(earningTime, TimeSpan(), GetMaxOffLineTime()); // the clock may have been set back
}

int OffLineRewardManager::GetHangupMaxNum() const
{
    return The<VipManager>().VipBonus_Count(CurrentRow().HangupMaxNum, VipPrevilegeEnum::hangupCount);
}

bool OffLineRewardManager::HasRedTag() const
{
    return GetFastHangupNum() < 1 || GetOffLineTime() >= TimeSpan::Minutes(15);
}

// Returns the price of the next quick patrol in diamonds. After the last price in the row, it stays the same.
static int PriceOf(const DROffLineReward& row, int patrolsToday)
{
    const Ints& prices = row.Bezahlenaufgelegt;
    // With prices 50 and 100, the patrols cost 0, 50, 100, 100 and so on. The test for less than 1
    // also keeps the index from falling below zero.
    return patrolsToday < 1 || prices.empty() ? 0 : prices[std::min(size_t(patrolsToday), prices.size()) - 1];
}

// ---- Earnings

std::vector<VOItemInfo> OffLineRewardManager::Earned(int minutes) const
{
    const DROffLineReward& row = CurrentRow();
    std::vector<VOItemInfo> items;
    const auto add = [&](const IntLists& cell, int times) {
        // Keeps items with a count of zero out of the list, for example the half-hour bonus before
        // 30 minutes have passed.
        if (times < 1) return;
        for (const Reward& reward : ReadRewards(row, cell)) items.emplace_back(reward.Id, times * reward.Count);
    };
    add(row.Hangupbonus1, minutes);
    // Integer division counts full half hours: 95 minutes give 95 times the first bonus and 3
    // times the second.
    add(row.Hangupbonus2, minutes / 30);
    return items;
}

static std::vector<VOUIItemInfo> Cells(const std::vector<VOItemInfo>& items)
{
    std::vector<VOUIItemInfo> cells;
    for (const VOItemInfo& item : items) cells.push_back(RewardUtility::VOItemInfoToVOUIItemInfo(item));
    return cells;
}

VOOffLineRewardInfo OffLineRewardManager::GetViewData() const
{
    VOOffLineRewardInfo view{GetHangupMaxNum(), 0, {}, Cells(Earned(int(GetOffLineTime().TotalMinutes())))};
    // The price stays 0 when no patrol is left today.
    if (CanHangup()) view.HangupDiam = PriceOf(CurrentRow(), GetFastHangupNum());
    for (const Reward& reward : ReadRewards(CurrentRow(), CurrentRow().Hangupbonus1))
        view.TitleReward.emplace_back(reward.Id, reward.Count);
    // Uses the same privilege as Receive, so that the page shows the amounts with the bonus
    // included.
    The<VipManager>().VipBonus_Reward(view.Reward, VipPrevilegeEnum::receiveReward);
    return view;
}

// Applies the bonus before duplicates are replaced and the items granted. It changes neither the
// start time nor the patrol counter; the callers must do that.
CommonGetRewardFormData OffLineRewardManager::Grant(int minutes, const char* reason, VipPrevilegeEnum privilege) const
{
    auto items = Earned(minutes);
    The<VipManager>().VipBonus_Reward(items, privilege);
    auto data = RewardUtility::Grant(Cells(RewardUtility::GetRewardListExceptDuplicate(std::move(items))), reason);
    data.RewardSource = "挂机奖励双倍";
    return data;
}

void OffLineRewardManager::Receive()
{
    const int minutes = int(GetOffLineTime().TotalMinutes());
    if (minutes < 1) return;
    // Lives until the function returns, so it spans the grant, the new start time and the save.
    const DBService::Transaction transaction;
    auto data = Grant(minutes, "挂机奖励", VipPrevilegeEnum::receiveReward);
    // Minutes beyond the last full half hour and seconds beyond the last full minute are not
    // carried over.
    m_Saved.OffLineTime = The<engine::Calendar>().Now();
    Save();
    Fire(DBOffLineRewardReceiveEvent{{DBResponseResultEnum::SUCCESS, "成功"}, std::move(data)});
}

void OffLineRewardManager::FastHangup()
{
    constexpr int minutes = 120;
    // Count and price are read before the counter rises; afterwards, PriceOf would return the
    // price of the following patrol.
    const int patrolsToday = GetFastHangupNum(), price = PriceOf(CurrentRow(), patrolsToday);
    // CanHangup compares with <=, so 3 paid patrols allow counts 0 to 3, which makes four patrols
    // with the free one.
    if (!CanHangup()) return CommonUtility::FlyUIText(engine::Text("text_hangup_runout"));
    if (!RequireItems(ItemIdEnum::Diamond, price, {UIFormId::OffLineRewardForm})) return;
    const DBService::Transaction purchase;
    // Grants 120 times the amount per minute and 4 half-hour bonuses, regardless of the limit on
    // earning time.
    auto data =
        Grant(minutes, patrolsToday == 0 ? "快速挂机奖励-免费" : "快速挂机奖励-钻石", VipPrevilegeEnum::hangupReward);
    ++m_Saved.FastHangupNum;
    Save();
    The<ItemManager>().RemoveItem(ItemIdEnum::Diamond, price, "快速挂机-钻石");
    // Has to come before Fire, which moves `data` away.
    ShowGetReward(data);
    Fire(DBOffLineRewardHangupEvent{{DBResponseResultEnum::SUCCESS, "成功"}, std::move(data)});
}

}
