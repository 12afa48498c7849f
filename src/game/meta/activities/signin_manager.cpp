/*
 * Keeps a cycle of eight daily gifts in the save and grants them one by one. BeginDay makes the
 * next gift ready when a new day starts and runs at loading and at each Tick; ReceiveSigninReward
 * marks it as taken and advances both counters. CurrentSigninDays is the number of gifts collected
 * in the cycle and also the list index of the next one, while TotalSigninDays decides which
 * cycle's gifts the table supplies. A finished cycle stays in the list until the next day, when
 * BeginDay builds a new one.
 */
#include "game/meta/activities/signin_manager.h"

#include "engine/app/forms.h"
#include "engine/app/values.h"
#include "game/core/constants.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/lobby/lobby_entry.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/known_rows.h"

#include <algorithm>

namespace game {

static constexpr int CycleDays = 8;

// An amount below 1 and a reward type other than item or hero also count as missing.
static bool ExistsInTables(const DBRewardInfo* reward)
{
    if (!reward || reward->num < 1) return false;
    return reward->rewardType == ItemReward   ? FindRowOrLog<DRItem>("daily gift item", reward->id) != nullptr
           : reward->rewardType == RoleReward ? FindRowOrLog<DRNewRoleBase>("daily gift hero", reward->id) != nullptr
                                              : false;
}

SigninManager::SigninManager() : SavedFeature(Constant::DBModule::Signin) {}

void SigninManager::OnLoaded()
{
    // A reference, so the correction below changes the save itself.
    int& taken = m_Saved.CurrentSigninDays;
    m_Saved.TotalSigninDays = std::max(m_Saved.TotalSigninDays, 0);
    // Rebuilds the position from the total: 19 gifts give 19 % 8 = 3. The total is raised to at
    // least 0 first, because a negative remainder would be no valid index.
    if (taken < 0 || taken >= CycleDays) taken = m_Saved.TotalSigninDays % CycleDays;
    // Comes after the repair of the counters, because BeginCycle reads both.
    if (m_Saved.SigninInfoList.size() != CycleDays) BeginCycle();
    // Replaces gifts that no longer exist with those of the table.
    for (int day = 1; day <= CycleDays; ++day) {
        DBSigninInfo& info = m_Saved.SigninInfoList[size_t(day - 1)];
        info.signDayIndex = day;
        if (!ExistsInTables(info.RewardInfo.get())) info.RewardInfo = std::make_shared<DBRewardInfo>(RewardOf(day));
    }
    BeginDay();
    // BeginDay does nothing if the day is not new. This line then makes the uncollected gift
    // ready, whatever state the save holds for it.
    if (!m_Saved.IsTodaySigned) m_Saved.SigninInfoList[size_t(taken)].signState = RewardState::Ready;
}

void SigninManager::Subscribe()
{
    The<LobbyEntries>().Add({.Slot = LobbySlot::Right,
                             .Order = 1,
                             .Form = UIFormId::SigninForm,
                             .RequiredFunction = Function::Signin,
                             .Picture = "main_Icon_qiandao",
                             .TextKey = "text_main_btn_sign",
                             .RedDot = RedDots::SignIn});
    // The lobby opens the gift page once per run of the game, if today's gift is not collected.
    The<LobbyEntries>().Add({.Slot = LobbySlot::OpensWithLobby,
                             .Order = 5,
                             .Form = UIFormId::SigninForm,
                             .RequiredFunction = Function::Signin,
                             .OncePerRunKey = Constant::ProcedureData::IsAutoShowSignin,
                             .CanShow = [this] { return !GetIsTodaySigned(); },
                             .UnlockStep = NewGuideId::SIGNIN_UNLOCK,
                             .SeenStep = NewGuideId::SIGNIN_CLOSE});
    The<RedTags>().Check(RedDots::NotSignedIn,
                         [this] { return IsUnlocked(Function::Signin) && !GetIsTodaySigned(); });
}

DBRewardInfo SigninManager::RewardOf(int day) const
{
    const DRSignin& row = GetDRSigninByDayIndex(day);
    // The eighth gift raises the total to 8, so 8 / 8 = 1 already selects the gifts of the next
    // cycle when BeginDay builds its list.
    const int cycle = m_Saved.TotalSigninDays / CycleDays;
    const auto& later = row.SigninFollowup;
    // Later cycles go through the list in order and then repeat its last entry. With 3 entries,
    // cycle 2 reads index 1 and cycle 5 reads index min(5, 3) - 1 = 2.
    return DBRewardInfo(cycle == 0 ? row.SigninWeek : later.at(std::min(size_t(cycle), later.size()) - 1));
}

void SigninManager::BeginCycle()
{
    m_Saved.SigninInfoList.clear();
    for (int day = 1; day <= CycleDays; ++day) {
        // Number of gifts already collected in this cycle. Usually 0, because this function begins a cycle; higher
        // only if a damaged save has lost its list of gifts in the middle of a cycle.
        const int taken = m_Saved.CurrentSigninDays;
        const bool isToday = day == taken + 1 && !GetIsTodaySigned();
        // With 3 gifts collected, days 1–3 are taken and day 4 is ready, unless today's gift was
        // already collected; the rest are not reached.
        const int state = day <= taken ? RewardState::Taken : isToday ? RewardState::Ready : RewardState::NotReached;
        m_Saved.SigninInfoList.push_back({day, state, std::make_shared<DBRewardInfo>(RewardOf(day))});
    }
}

// Returns true if a new day has begun, which tells Tick to save and to inform the pages. Needs a
// list of eight entries, as OnLoaded prepares it.
bool SigninManager::BeginDay()
{
    if (!StartNewDay(m_Saved.SigninRefreshTime)) return false;
    m_Saved.IsTodaySigned = false;
    // A count of 0 with a total of at least 8 means that the last cycle is complete. For a new
    // player both are 0, and the list from loading stays.
    if (m_Saved.TotalSigninDays >= CycleDays && m_Saved.CurrentSigninDays == 0) BeginCycle();
    // The count moves only when a gift is collected, so after a missed day this is the same gift
    // as before.
    m_Saved.SigninInfoList.at(size_t(m_Saved.CurrentSigninDays)).signState = RewardState::Ready;
    return true;
}

void SigninManager::Tick()
{
    if (!BeginDay()) return;
    Save();
    Fire(DBSigninDailyRefreshEvent{});
}

std::vector<VOSigninInfo> SigninManager::GetAllSigninInfo() const
{
    std::vector<VOSigninInfo> days;
    // Each entry has a gift to read, since OnLoaded and BeginCycle leave none empty.
    for (const DBSigninInfo& day : m_Saved.SigninInfoList)
        days.push_back({day.signDayIndex, day.signState, VORewardInfo(*day.RewardInfo)});
    return days;
}

std::optional<int> SigninManager::DaysUntil(int roleId) const
{
    for (const DBSigninInfo& day : m_Saved.SigninInfoList) {
        // With 2 gifts collected and the hero on day 5, the result is 5 - 1 - 2 = 2. If today's
        // gift is among those 2, the next one has to wait until tomorrow, so 1 is added.
        if (day.signState != RewardState::Taken && day.RewardInfo->rewardType == RoleReward &&
            day.RewardInfo->id == roleId)
            return day.signDayIndex - 1 - m_Saved.CurrentSigninDays + m_Saved.IsTodaySigned;
    }
    return std::nullopt;
}

void SigninManager::ReceiveSigninReward(int dayIndex)
{
    DBSigninInfo& day = m_Saved.SigninInfoList.at(size_t(dayIndex - 1));
    // Also stops a second click on the same gift: the first one has set it to Taken. Nothing is
    // granted or saved in this case.
    if (day.signState != RewardState::Ready)
        return Fire(DBSingninReceiveRewardEvent{{DBResponseResultEnum::FAILURE, "当前签到奖励不可领取"}, dayIndex});
    std::vector<VORewardInfo> rewards;
    for (const DBRewardInfo& reward :
         The<VipManager>().VipBonus_RewardNew(*day.RewardInfo, VipPrevilegeEnum::SignReward))
        rewards.emplace_back(reward);
    const DBService::Transaction transaction;
    auto data = RewardUtility::Grant(RewardUtility::VORewardInfoListToVOUIItemInfoList(rewards), "领取签到奖励");
    day.signState = RewardState::Taken;
    m_Saved.IsTodaySigned = true;
    // Goes from 7 back to 0 with the eighth gift, while the total keeps rising. BeginDay
    // recognises a finished cycle by this.
    m_Saved.CurrentSigninDays = (m_Saved.CurrentSigninDays + 1) % CycleDays;
    ++m_Saved.TotalSigninDays;
    Save();
    ShowGetReward(data);
    // `data` is moved away only here, after the popup has used it.
    Fire(DBSingninReceiveRewardEvent{{DBResponseResultEnum::SUCCESS, "签到成功！"}, dayIndex, std::move(data)});
}

}
