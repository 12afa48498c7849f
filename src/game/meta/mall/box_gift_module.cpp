/*
 * Manages three chests that differ in how they are paid for: by advert, by diamonds, or by
 * diamonds with a free opening after a pause. OnLoaded prepares the saved counters and pauses, and
 * Update renews them when a day begins or a pause ends. The BuyBox methods check the conditions
 * and hand over to BuyResult of the base class. BuySuccess supplies the drawn cards, and Show
 * presents them with the offer of an extra draw.
 */
#include "game/meta/mall/box_gift_module.h"

#include "engine/app/forms.h"
#include "engine/base/calendar.h"
#include "game/core/adverts.h"
#include "game/core/date_time.h"
#include "game/core/form_ids.h"
#include "game/data/rows/goods.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/mall/mall_open_box_gift_form.h"
#include "game/meta/relics/card_utility.h"

namespace game {

using engine::Calendar;

namespace {
constexpr int ExtraRewardsPerDay = 5;
// The chest's number is its position among the chest rows, so the order in the table decides which
// chest is which. The index is not checked; OnLoaded, Update and the red tags call HasAllChests
// first.
const DRRechargeLib& ChestRow(int chest) { return *GetDRRechargeLibByType(GoodsKind::Chest)[size_t(chest)]; }
// True if the table contains all three chests.
bool HasAllChests() { return GetDRRechargeLibByType(GoodsKind::Chest).size() >= 3; }
DateTime PauseEnd(int chest) { return The<Calendar>().Now() + TimeSpan::Seconds(ChestRow(chest).RefreshTime); }
}

void BoxGiftModule::OnLoaded()
{
    if (!HasAllChests()) return;
    for (const DRRechargeLib* row : GetDRRechargeLibByType(GoodsKind::Chest)) {
        // Fills in only missing counters, so extra draws used today stay used after a restart.
        if (!DBData.BoxExtraNum.Find(row->Id)) DBData.BoxExtraNum.Set(row->Id, ExtraRewardsPerDay);
    }
    // New players have to wait for the first free opening of the third chest.
    if (DBData.Box0RefreshTimeDay == DateTime()) DBData.Box2RefreshTime = PauseEnd(2);
    // Limits times that were saved while the clock was wrong.
    DBData.Box0RefreshTime = std::min(DBData.Box0RefreshTime, PauseEnd(0));
    DBData.Box2RefreshTime = std::min(DBData.Box2RefreshTime, PauseEnd(2));
}

void BoxGiftModule::Update()
{
    if (!HasAllChests()) return;
    bool isRenewed = false;
    // A new day ends the first chest's pause early and refills its openings and the extra draws of
    // every chest. The third chest's pause runs on across days.
    if (StartNewDay(DBData.Box0RefreshTimeDay)) {
        DBData.Box0RefreshTime = {};
        DBData.PurchasedDic.Set(ChestRow(0).Id, 0);
        for (auto& [chest, extra] : DBData.BoxExtraNum) extra = ExtraRewardsPerDay;
        isRenewed = true;
    }
    for (DateTime* until : {&DBData.Box0RefreshTime, &DBData.Box2RefreshTime}) {
        // An empty date means that no pause is running. Clearing an ended pause makes the
        // notification go out once instead of at every update.
        if (*until == DateTime() || !The<Calendar>().IsPast(*until)) continue;
        *until = {};
        isRenewed = true;
    }
    if (isRenewed) NotifyAvailable(GoodsKind::Chest);
}

std::vector<VOBoxGiftData> BoxGiftModule::GetVOInfo() const
{
    std::vector<VOBoxGiftData> chests;
    for (const DRRechargeLib* row : GetDRRechargeLibByType(GoodsKind::Chest)) {
        // Taken before the chest is added, so the first chest gets 0 and the third gets 2, the
        // index that PriceOf tests for.
        const int index = int(chests.size());
        chests.emplace_back().Init(*row, DBData, index);
    }
    return chests;
}

bool BoxGiftModule::Box0RedTag() const
{
    return HasAllChests() && GetCommodityBuyTimes(ChestRow(0).Id) < ChestRow(0).RechargeTimes &&
           The<Calendar>().IsPast(DBData.Box0RefreshTime);
}
bool BoxGiftModule::Box2RedTag() const { return HasAllChests() && The<Calendar>().IsDue(DBData.Box2RefreshTime); }

// ---- Opening chests

void BoxGiftModule::BuyBox0(const VOBoxGiftData& data)
{
    const auto hasReward = [&] { return data.Surplus > 0 && The<Calendar>().IsPast(DBData.Box0RefreshTime); };
    WatchAdvert("商城免费宝箱", hasReward, [this, data](Outcome outcome) {
        if (outcome != Outcome::Done) return;
        // The last opening of the day starts no pause, as nothing is left to wait for: with a
        // Surplus of 3 a pause begins, with 1 it does not.
        if (data.Surplus > 1) DBData.Box0RefreshTime = PauseEnd(0);
        BuyResult(true, data, {"商城免费宝箱", "", "免费宝箱"});
    });
}

void BoxGiftModule::Buy(const VOBoxGiftData& data, const PurchaseTexts& texts)
{
    const int price = PriceOf(data);
    BuyResult(The<ItemManager>().GetItemNum(data.MoneyId) >= price, data, texts, {{ItemReward, data.MoneyId, price}});
}

void BoxGiftModule::BuyBox1(const VOBoxGiftData& data) { Buy(data, {"商城经典宝箱", "", "经典宝箱"}); }

void BoxGiftModule::BuyBox2(const VOBoxGiftData& data)
{
    const PurchaseTexts texts{"商城至尊宝箱", "", "至尊宝箱"};
    if (PriceOf(data) > 0) return Buy(data, texts);
    // Only a free opening restarts the pause; a paid one leaves the running time alone. The price
    // has to be read before this line, because the new pause ends the free offer.
    DBData.Box2RefreshTime = PauseEnd(2);
    BuyResult(true, data, texts);
}

void BoxGiftModule::BuySuccess(VOBoxGiftData& data)
{
    data.RewardInfoList = CardUtility::ExtractCard(data.RecruitGroup, data.Num);
}

void BoxGiftModule::Show(const VOMallBaseInfo& goods, CommonGetRewardFormData granted)
{
    // The goods arrive as the base type, so the chest is looked up again for its index and card
    // group. The id must belong to a chest row, since the search result is used without a test.
    const auto chests = GetVOInfo();
    const auto chest =
        std::find_if(chests.begin(), chests.end(), [&goods](const VOBoxGiftData& one) { return one.Id == goods.Id; });
    granted.PanelStatu = CommonGetRewardFormData::OffersExtra;
    granted.RewardSource += "-额外奖励";
    granted.ExtraNum = DBData.BoxExtraNum[chest->Id];
    granted.ExtraTotal = ExtraRewardsPerDay;
    // Copies id and group because the list of chests is gone when the form calls this.
    granted.ExtraAction = [this, id = chest->Id, group = chest->RecruitGroup] {
        --DBData.BoxExtraNum[id];
        SaveData();
        return CardUtility::ExtractCardOnlyRole(group);
    };
    The<engine::Forms>().Open(UIFormId::MallOpenBoxGiftForm, VOMallOpenBoxGiftForm{chest->Index, std::move(granted)});
}

}
