/*
 * Carries out the steps that all kinds of goods share: granting, counting, saving, taking the
 * price and announcing the result. Payments with real money pass through PayForGoods first, and
 * its callback leads back to Deliver or Refuse. Both end in a DBCommodityBuyEvent, so pages learn
 * of success and failure in the same way.
 */
#include "game/meta/mall/mall_module.h"

#include "engine/app/texts.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/mall_manager.h"
#include "game/sdk/reports.h"
#include "game/sdk/sdk_component.h"

namespace game {

int MallModule::GetCommodityBuyTimes(int goodsId) const
{
    const int* count = m_Purchases.PurchasedDic.Find(goodsId);
    return count ? *count : 0;
}

bool MallModule::SaveData() const { return The<MallManager>().SaveData(true); }

void MallModule::Deliver(const VOMallBaseInfo& goods, const PurchaseTexts& texts, const std::vector<Reward>& price)
{
    const bool isChest = goods.Type == GoodsKind::Chest; // chests are reported by Position, other goods by Name
    DBCommodityBuyEvent event{{}, goods, {}};
    {
        // Keeps the grant, the purchase count and the price in one transaction. The block ends
        // before the popup and the event, so listeners find the new count and the new item
        // amounts.
        const DBService::Transaction purchase;
        event.GetRewardFormData = RewardUtility::Grant(goods.RewardInfoList, isChest ? texts.Position : texts.Name);
        event.GetRewardFormData.RewardSource = texts.Name;
        ++m_Purchases.PurchasedDic[goods.Id];
        SaveData();
        // The price is empty for goods paid with real money, because the store has already charged
        // for them.
        The<ItemManager>().Pay(price, texts.Name);
    }
    Show(goods, event.GetRewardFormData);
    Fire(event);
}

void MallModule::Show(const VOMallBaseInfo&, CommonGetRewardFormData granted) { ShowGetReward(std::move(granted)); }

void MallModule::NotifyAvailable(GoodsKind kind) const
{
    SaveData();
    Fire(DBMallGiftRefreshEvent{kind});
}

// Sends the goods with a failure result and a translated message, but with no rewards.
void MallModule::Refuse(const VOMallBaseInfo& goods, const std::string& textKey)
{
    Fire(DBCommodityBuyEvent{{DBResponseResultEnum::FAILURE, engine::Text(textKey)}, goods, {}});
}

// ---- Purchases with real money

void PayForGoods(const VORechargeInfo& goods, const PurchaseTexts& texts,
                 std::function<void(bool isPaid)> onPaymentEnd)
{
    // Copies goods and texts, because the payment ends after PayForGoods has returned.
    const auto report = [goods, texts](bool isAttempt, bool hasSucceeded) {
        Fire(PurchaseReport{isAttempt, goods.Id, texts.Position, texts.Kind, texts.Name, goods.Price, hasSucceeded});
    };
    report(true, true);
    The<SDKComponent>().Pay(std::to_string(goods.Id), [report, onPaymentEnd](Outcome outcome, const std::string&) {
        // The attempt is already reported, but no result follows and onPaymentEnd is not called.
        // In contrast, a completed payment sends an attempt and a success, and any other outcome
        // an attempt and a failure.
        if (outcome == Outcome::NotStarted) return; // no network, or another payment is in progress
        report(false, outcome == Outcome::Done);
        onPaymentEnd(outcome == Outcome::Done);
    });
}

void ReportRecoveredOrder(int goodsId, const PurchaseTexts& texts)
{
    // Only the goods id is known for a late order, so the price is asked from the SDK.
    const std::string price = The<SDKComponent>().GetGoodsPrice(goodsId);
    Fire(PurchaseReport{false, goodsId, texts.Position, texts.Kind, texts.Name, price, true});
}

}
