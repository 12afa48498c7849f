/*
 * Runs three kinds of goods that the player earns with adverts or playing time. VideoGiftModule
 * gives goods for one advert each, with a wait in between and a daily reset.
 * AdVideoExchangeGiftModule counts earned adverts until a pack can be claimed. OnLineGiftModule
 * counts down one gift at a time and moves on to the next when it is collected. They keep their
 * progress in DBData and report changes through NotifyAvailable.
 */
#include "game/meta/mall/advert_modules.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/base/calendar.h"
#include "game/core/adverts.h"
#include "game/core/date_time.h"
#include "game/core/form_ids.h"
#include "game/data/rows/goods.h"
#include "game/meta/function_unlock.h"
#include "game/sdk/sdk_component.h"

namespace game {

using engine::Calendar;

// ---- Diamonds and packs for one advert each

namespace {
DateTime SecondsFromNow(int seconds) { return The<Calendar>().Now() + TimeSpan::Seconds(seconds); }
}

std::vector<VOVideoGiftInfo> VideoGiftModule::GetAllVOVideoInfo() const
{
    return GetAllVOCommodityInfoByType(GoodsKind::Video);
}

DateTime VideoGiftModule::GetCDTime(int goodsId) const
{
    const DateTime* until = DBData.CDTime.Find(goodsId);
    // Goods without an entry get the default time, which also marks a wait that Update has
    // cleared.
    return until ? *until : DateTime();
}

bool VideoGiftModule::HasRed(int diamondGiftId) const
{
    // True only if the goods are still in the table, today's purchases are below the limit and the
    // wait is over.
    const DRRechargeLib* row = engine::Rows<DRRechargeLib>().Find(diamondGiftId);
    return row && GetCommodityBuyTimes(diamondGiftId) < row->RechargeTimes &&
           The<Calendar>().IsPast(GetCDTime(diamondGiftId));
}

void VideoGiftModule::PlayVideo(const VOVideoGiftInfo& item, const std::string& pos)
{
    const auto hasReward = [&item] { return item.IsReady(); };
    // The item is captured by value, because the advert ends after this method has returned.
    WatchAdvert(pos, hasReward, [this, item, pos](Outcome outcome) {
        if (outcome == Outcome::NotStarted) return;
        // Starts the waiting time before the next advert, even if this advert failed.
        DBData.CDTime.Set(item.Id, SecondsFromNow(GetDRRechargeLib(item.Id).RefreshTime));
        BuyResult(outcome == Outcome::Done, item, {pos, "", pos});
        // A failed advert has started a wait as well, so the display must be told even though
        // nothing was delivered.
        if (outcome == Outcome::Failed) NotifyAvailable(GoodsKind::Video);
    });
}

void VideoGiftModule::OnLoaded()
{
    for (auto& [goods, until] : DBData.CDTime) {
        const DRRechargeLib* row = engine::Rows<DRRechargeLib>().Find(goods);
        // Goods that have left the table get a waiting time of zero.
        CorrectSavedTime(until, TimeSpan::Seconds(row ? row->RefreshTime : 0));
    }
}

void VideoGiftModule::Update()
{
    bool isRenewed = false;
    for (auto& [goods, until] : DBData.CDTime) {
        // A finished wait is reset to the default time and skipped from then on, so its end is
        // reported once and not on every update.
        if (until == DateTime() || !The<Calendar>().IsPast(until)) continue;
        until = {};
        isRenewed = true;
    }
    // A new day clears both the purchases and the waits, so goods that were used up yesterday can
    // be had at once.
    if (StartNewDay(DBData.NextRefreshTime)) {
        DBData.PurchasedDic = {};
        DBData.CDTime = {};
        isRenewed = true;
    }
    if (isRenewed) NotifyAvailable(GoodsKind::Video);
}

// ---- A hero's pack for many adverts

void AdVideoExchangeGiftModule::OnLoaded()
{
    for (const DRRechargeLib* row : GetDRRechargeLibByType(GoodsKind::AdVideo)) {
        // Adds missing entries and keeps existing counts. The entry is needed because the advert
        // handler only raises counts that are already in the record; a new pack without one would
        // stay at 0.
        if (!DBData.VideoRecord.Find(row->Id)) DBData.VideoRecord.Set(row->Id, 0);
        if (!DBData.Popup.Find(row->Id)) DBData.Popup.Set(row->Id, false);
    }
}

void AdVideoExchangeGiftModule::Subscribe()
{
    m_Scope.On<DBAdVideoPlaySuccessEvent>([this](const DBAdVideoPlaySuccessEvent& event) {
        if (!event.IsEarned || event.Type != AdType::RewardedAd) return;
        // Adverts watched before the function is unlocked do not count towards a pack.
        if (!The<FunctionUnlockManager>().IsUnlocked(Function::DaricGift)) return;
        // One advert counts for every pack in the record, not just for the one whose page is open.
        for (auto& [goods, count] : DBData.VideoRecord) ++count;
        NotifyAvailable(GoodsKind::AdVideo);
    });
}

bool AdVideoExchangeGiftModule::HasGift(int goodsId) const
{
    const DRRechargeLib* row = engine::Rows<DRRechargeLib>().Find(goodsId);
    return row && GetCommodityBuyTimes(goodsId) < row->RechargeTimes;
}

bool AdVideoExchangeGiftModule::IsPopup(int goodsId) const
{
    const bool* wasShown = DBData.Popup.Find(goodsId);
    return wasShown && *wasShown;
}

void AdVideoExchangeGiftModule::SetPopupData(int goodsId)
{
    DBData.Popup.Set(goodsId, true);
    SaveData();
}

int AdVideoExchangeGiftModule::GetCurrentPlayNum(int goodsId) const
{
    const int* count = DBData.VideoRecord.Find(goodsId);
    return count ? *count : 0;
}

bool AdVideoExchangeGiftModule::IsCanGetDaricGift() const
{
    return HasGift(DaricGift) && GetCurrentPlayNum(DaricGift) >= GetVOCommodityInfo(DaricGift).TotalPlayNum;
}

void AdVideoExchangeGiftModule::Claim(const VOAdVideoGiftData& item)
{
    Deliver(item, {"达理克礼包礼包", "活动", "达理克礼包礼包"});
}

void AdVideoExchangeGiftModule::PlayVideo(const VOAdVideoGiftData& item)
{
    // GetCurrentPlayNum does not include this advert yet: DBAdVideoPlaySuccessEvent, which counts it, is fired later.
    // So add 1.
    const auto onAdvertEnd = [this, item](Outcome outcome) {
        // With a target of 10 and a stored count of 9, 9 + 1 reaches the target and the pack is
        // claimed right after this advert. HasGift is asked again, because the pack may have been
        // claimed since the advert began.
        if (outcome == Outcome::Done && HasGift(item.Id) && GetCurrentPlayNum(item.Id) + 1 >= item.TotalPlayNum)
            Claim(item);
    };
    WatchAdvert("领取达里克", [&] { return HasGift(item.Id); }, onAdvertEnd, {.AcceptsTickets = false});
}

void AdVideoExchangeGiftModule::OpenDaricGift(bool autoBuy)
{
    const VOAdVideoGiftData gift = GetVOCommodityInfo(DaricGift);
    // With too few adverts the page opens to show the progress. With enough, the pack is claimed
    // directly if autoBuy is set; otherwise nothing happens.
    if (gift.CurrentPlayNum < gift.TotalPlayNum)
        The<engine::Forms>().Open(UIFormId::RoleDaricGiftForm, gift);
    else if (autoBuy && HasGift(DaricGift))
        Claim(gift);
}

// ---- Gifts for playing time

// If the current gift was removed from the table, continues with the next gift that is available.
void OnLineGiftModule::OnLoaded()
{
    const auto rows = GetDRRechargeLibByType(GoodsKind::OnLine);
    const auto isIt = [this](const DRRechargeLib* row) { return row->Id == DBData.CurrentGiftID; };
    // An id below 1 means that no gift is running, so there is nothing to replace.
    if (DBData.CurrentGiftID < 1 || std::any_of(rows.begin(), rows.end(), isIt)) return;
    // Stays -1 if the loop finds no gift with purchases left.
    DBData.CurrentGiftID = -1;
    for (const DRRechargeLib* row : rows) {
        if (GetCommodityBuyTimes(row->Id) < row->RechargeTimes) return BeginGift(*row);
    }
}

void OnLineGiftModule::BeginGift(const DRRechargeLib& row)
{
    DBData.CurrentGiftID = row.Id;
    DBData.RemainingTime = TimeSpan::Seconds(row.RefreshTime);
}

bool OnLineGiftModule::HasReward() const { return DBData.CurrentGiftID > 0 && DBData.RemainingTime <= TimeSpan(); }

VOOnLineGiftInfo OnLineGiftModule::GetVOOnLineInfo() const
{
    // When the gifts are used up, the last one in the table is shown instead.
    return GetVOCommodityInfo(DBData.CurrentGiftID > 0 ? DBData.CurrentGiftID
                                                       : GetDRRechargeLibByType(GoodsKind::OnLine).back()->Id);
}

void OnLineGiftModule::CollectGift(const VOOnLineGiftInfo& item)
{
    // Passes failure if the time has not run out or the page still holds a gift that is no longer
    // the current one.
    BuyResult(HasReward() && item.Id == DBData.CurrentGiftID, item, {"商店在线礼包", "商店", "商店在线礼包"});
}

void OnLineGiftModule::BuySuccess(VOOnLineGiftInfo& goods)
{
    const auto rows = GetDRRechargeLibByType(GoodsKind::OnLine);
    const auto row = std::find_if(rows.begin(), rows.end(), [&](const auto* item) { return item->Id == goods.Id; });
    // The purchase being handled is not in the count yet, hence the 1. With a limit of 3 and one
    // earlier purchase, 2 < 3 starts the same gift again; with two earlier ones, 3 < 3 fails and
    // the next row starts.
    if (GetCommodityBuyTimes(goods.Id) + 1 < (*row)->RechargeTimes)
        BeginGift(**row);
    else if (row + 1 != rows.end())
        BeginGift(**(row + 1));
    else
        DBData.CurrentGiftID = -1;
}

void OnLineGiftModule::Update()
{
    const auto rows = GetDRRechargeLibByType(GoodsKind::OnLine);
    if (rows.empty()) return;
    // A new day starts again from the first gift with its full time, even if a later gift was
    // running.
    if (StartNewDay(DBData.NextRefreshTime)) {
        DBData.PurchasedDic = {};
        BeginGift(*rows.front());
        return NotifyAvailable(GoodsKind::OnLine);
    }
    // Stops at zero, so the notice below is sent once, in the step that uses up the last second.
    if (DBData.RemainingTime <= TimeSpan()) return;
    // Takes off one second per call and does not measure time, so the countdown is right only if
    // Update runs once a second.
    DBData.RemainingTime = DBData.RemainingTime - TimeSpan::Seconds(1);
    if (HasReward()) NotifyAvailable(GoodsKind::OnLine);
}

}
