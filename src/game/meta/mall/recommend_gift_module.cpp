/*
 * Opens, lists and ends the offers with a time limit, all kept in DBData.AllOpenGift. Level-ups
 * and the results of chapter stages lead to CheckOpenGift, which compares them with the table and
 * puts a new offer at the front. Update removes offers whose time is over, while ReceiveFreeGift
 * and BuySuccess remove those that are sold out. Views are built from the list on request, so a
 * caller may hold an outdated one, and FindOffer looks up the saved offer again before it is
 * changed.
 */
#include "game/meta/mall/recommend_gift_module.h"

#include "engine/base/calendar.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/date_time.h"
#include "game/core/enums/states.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/progress.h"
#include "game/meta/heroes/role_events.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/known_rows.h"

#include <algorithm>

namespace game {

using engine::Calendar;

void RecommendGiftModule::OnLoaded()
{
    // Comes first, because other methods fetch the RechargeLib row of each offer that stays in the
    // list.
    Unknown = RemoveUnknown<DRRechargeLib>("recommended offer", DBData.AllOpenGift, &DBRecommendGiftItemInfo::GiftId);
    for (DBRecommendGiftItemInfo& open : DBData.AllOpenGift) {
        // The save does not tell which table row opened the offer, so the longest duration of that
        // pack is the limit. Rows of 3600 and 7200 seconds allow an end time up to 7200 seconds
        // ahead.
        int longest = 0;
        for (const DRGiftReward* row : GetAllDRGiftReward()) {
            if (row->GiftId == open.GiftId) longest = std::max(longest, row->Duration);
        }
        CorrectSavedTime(open.EndTime, TimeSpan::Seconds(longest));
    }
}

void RecommendGiftModule::Subscribe()
{
    m_Scope.On<DBRoleLevelUpEvent>([this](const DBRoleLevelUpEvent& event) {
        if (event.ResponseResult == DBResponseResultEnum::SUCCESS)
            CheckOpenGift(HeroGrew, event.Role.RoleLevel, event.RoleId);
    });
    m_Scope.On<StagePassEvent>([this](const StagePassEvent& event) {
        if (event.StageType == StagePassEvent::Chapter)
            OnStagePass(event.StageId, event.ResultEnum == BattleFinishResultEnum::MISSION_SUCESS);
    });
}

void RecommendGiftModule::OnStagePass(int stageId, bool isWon)
{
    // A reference, so the changes below go to the saved counters. Normal stages and the others are
    // counted apart.
    auto& failures = GetDRChapterStage(stageId).StageDifficulty == StageDifficulty::Normal ? DBData.NormalStageFail
                                                                                           : DBData.DiffStageFail;
    // Increments first, so the current defeat counts: the third one at a stage passes 3.
    if (!isWon) return CheckOpenGift(StageLost, ++failures[stageId], stageId);
    CheckOpenGift(StageWon, 1, stageId);
    // A win clears the defeats of all stages counted in this group, not just those of the stage
    // won.
    failures = {};
}

void RecommendGiftModule::CheckOpenGift(Reason reason, int number, int id)
{
    for (const DRGiftReward* row : GetAllDRGiftReward()) {
        // A condition fits if its second number equals `number` and the id is in the list. With
        // {101, 3}, the third defeat at stage 101 fits, but the second and the fourth do not. The
        // size is checked first, because one[1] needs two entries.
        const bool fits = std::any_of(row->Condition.begin(), row->Condition.end(), [number, id](const Ints& one) {
            return one.size() > 1 && one[1] == number && Contains(one, id);
        });
        if (row->RechargeType != reason || !fits) continue;
        // The first row that fits decides. If its pack is sold out, the search ends and no later
        // row is tried.
        if (GetCommodityBuyTimes(row->GiftId) >= GetDRRechargeLib(row->GiftId).RechargeTimes) return;
        const DateTime end = The<Calendar>().Now() + TimeSpan::Seconds(row->Duration);
        // Inserted at the front, which keeps the list sorted from newest to oldest. The same pack
        // may already be in it with another end time.
        DBData.AllOpenGift.insert(DBData.AllOpenGift.begin(), {row->GiftId, end, true});
        AutoPopup = true;
        return Fire(DBRecommendGiftRefreshEvent{});
    }
}

void RecommendGiftModule::Update()
{
    // Returns the number of removed offers. Without the early return, each call would save and
    // fire the event even if nothing had changed.
    if (std::erase_if(DBData.AllOpenGift, [](const auto& item) { return The<Calendar>().IsDue(item.EndTime); }) == 0)
        return;
    SaveData();
    Fire(DBRecommendGiftRefreshEvent{});
}

std::vector<VORecommendGiftData> RecommendGiftModule::GetRecommondGiftVOData() const
{
    std::vector<VORecommendGiftData> packs;
    for (const DBRecommendGiftItemInfo& open : DBData.AllOpenGift) {
        for (const DRGiftReward* row : GetAllDRGiftReward()) {
            // Several rows can name the same pack. The first one is used and the loop stops, so an
            // offer yields one view at most.
            if (row->GiftId != open.GiftId) continue;
            packs.emplace_back(*row, open).Init(GetDRRechargeLib(open.GiftId), DBData);
            break;
        }
    }
    return packs;
}

TimeSpan RecommendGiftModule::GetFirstTime() const
{
    const auto& open = DBData.AllOpenGift;
    const auto first = std::min_element(open.begin(), open.end(),
                                        [](const auto& a, const auto& b) { return a.EndTime < b.EndTime; });
    // Can be zero or negative if an offer has run out and Update has not removed it yet.
    return first == open.end() ? TimeSpan() : first->EndTime - The<Calendar>().Now();
}

namespace {
// The name under which an offer appears in the reports.
struct ReportNames {
    bool IsOfHero;
    int Id; // id of the pack; 0: all packs without an entry of their own
    const char* Text;
    const char* Gift = Text; // name in the reports for the offer's free gift
};
// The first match wins, so an entry with id 0 must follow the specific ones of its group. For a
// hero offer, id 30002 finds the second entry, while 30009 falls through to the fourth. Both
// groups need their entry with id 0, because FindReportNames uses the result without a check for
// the end.
constexpr ReportNames AllReportNames[] = {
    {true, 30001, "卡尔专属礼包"},   {true, 30002, "泰隆专属礼包"},
    {true, 30003, "杰西卡专属礼包"}, {true, 0, "角色专属(成长)礼包", "角色专属(成长/升级)礼包"},
    {false, 10001, "英雄升星礼包"},  {false, 20001, "英雄强化礼包"},
    {false, 20002, "英雄强化礼包2"}, {false, 0, "关卡成功/失败推荐礼包", "推荐礼包"}};
const ReportNames& FindReportNames(bool isOfHero, int id)
{
    return *std::find_if(std::begin(AllReportNames), std::end(AllReportNames), [=](const ReportNames& one) {
        return one.IsOfHero == isOfHero && (one.Id == 0 || one.Id == id);
    });
}
}

PurchaseTexts RecommendGiftModule::TextsOf(const VORecommendGiftData& data)
{
    return {"主界面", "活动", FindReportNames(data.GiftType == HeroGrew, data.Id).Text};
}

namespace {
// Finds an open offer. The same pack can be offered twice, so the end time must match as well. Orders delivered late
// have no end time: the first offer of that pack is used.
auto FindOffer(std::vector<DBRecommendGiftItemInfo>& all, const VORecommendGiftData& data)
{
    return std::find_if(all.begin(), all.end(), [&data](const DBRecommendGiftItemInfo& one) {
        return one.GiftId == data.Id && (one.EndTime == data.EndTime || data.EndTime == DateTime());
    });
}
}

void RecommendGiftModule::ReceiveFreeGift(const VORecommendGiftData& data)
{
    constexpr int Bills = 1000;
    const auto open = FindOffer(DBData.AllOpenGift, data);
    // Does nothing if the offer has ended in the meantime or its gift was already taken.
    if (open == DBData.AllOpenGift.end() || !open->CollectClickGift) return;
    const auto gift = RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(ItemIdEnum::Bill, Bills));
    const DBService::Transaction transaction;
    auto popup = RewardUtility::Grant({gift}, FindReportNames(data.GiftType == HeroGrew, data.Id).Gift +
                                                  std::string("每日礼"));
    // Must be set before the erase below, which makes `open` invalid.
    open->CollectClickGift = false;
    if (data.Surplus < 1) DBData.AllOpenGift.erase(open); // sold out, and no free gift left: remove the offer
    SaveData();
    ShowGetReward(std::move(popup));
    Fire(DBRecommendGiftRefreshEvent{});
}

void RecommendGiftModule::BuySuccess(VORecommendGiftData& goods)
{
    // `goods` still has the count from before this purchase, so 1 means that the last one was just
    // bought. With 2 or more, the offer stays open.
    if (goods.Surplus == 1) {
        const auto open = FindOffer(DBData.AllOpenGift, goods);
        if (open != DBData.AllOpenGift.end()) DBData.AllOpenGift.erase(open);
        // Also remove other offers of the sold-out pack, unless their free gift remains.
        std::erase_if(DBData.AllOpenGift, [&goods](const DBRecommendGiftItemInfo& twin) {
            return twin.GiftId == goods.Id && !twin.CollectClickGift;
        });
    }
    // Adds the second reward list to the first, so that RewardInfoList holds everything the pack
    // gives.
    goods.RewardInfoList.insert(goods.RewardInfoList.end(), goods.RewardInfoList2.begin(),
                                goods.RewardInfoList2.end());
}

}
