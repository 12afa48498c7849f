#include "game/lobby/ads_reward_manager.h"

#include "engine/base/calendar.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/reward_utility.h"

namespace game {

AdsRewardManager::AdsRewardManager() : SavedFeature(Constant::DBModule::AdsReward) {}

void AdsRewardManager::OnLoaded()
{
    if (m_Saved.AdBoxTimeRefresh == DateTime()) { // the first box is available at once
        const auto& calendar = The<engine::Calendar>();
        m_Saved = {calendar.Now(), GetDRGameBasic().AdBoxTime, calendar.NextRefresh(), true};
    }
    CorrectSavedTime(m_Saved.AdBoxRefresh, TimeSpan::Seconds(GetDRGameBasic().AdBoxRefresh));
    CorrectSavedTime(m_Saved.AdBoxTimeRefresh, TimeSpan::Days(1));
    PlaceNextBox();
}

void AdsRewardManager::Tick()
{
    if (PlaceNextBox()) Save();
}

bool AdsRewardManager::PlaceNextBox()
{
    if (!IsUnlocked(Function::AdBox)) return false;
    const auto& calendar = The<engine::Calendar>();
    if (calendar.IsDue(m_Saved.AdBoxTimeRefresh)) {
        m_Saved.AdBoxTime = GetDRGameBasic().AdBoxTime;
        m_Saved.AdBoxTimeRefresh = calendar.NextRefresh();
    } else if (!m_Saved.IsRefreshBox && m_Saved.AdBoxTime > 0 && calendar.IsDue(m_Saved.AdBoxRefresh))
        --m_Saved.AdBoxTime;
    else
        return false;
    m_Saved.IsRefreshBox = true;
    Fire(DBAdsBoxRefreshEvent{});
    return true;
}

bool AdsRewardManager::IsRefreshBox() const { return m_Saved.IsRefreshBox && IsUnlocked(Function::AdBox); }

void AdsRewardManager::SetBoxAlready(bool isOut)
{
    m_Saved.IsRefreshBox = isOut;
    if (!isOut)
        m_Saved.AdBoxRefresh = The<engine::Calendar>().Now() + TimeSpan::Seconds(GetDRGameBasic().AdBoxRefresh);
    Save();
}

CommonGetRewardFormData AdsRewardManager::TakeReward()
{
    constexpr int Crate = 1001;
    const DBService::Transaction transaction;
    SetBoxAlready(false);
    return RewardUtility::Grant({RewardUtility::GetRandomReward(false, Crate)}, "广告随机宝箱获得");
}

}
