/*
 * Offers goods for items, from two sources: randomly drawn panels kept in the save, and the
 * heroes' shop read directly from the table. Update draws all panels anew when a day begins, and
 * Restock does so for diamonds. The view methods combine the saved draws with table rows, and Buy
 * works on such a view. A surprise is disguised only in the view: ChangeIcon hides its content and
 * BuySuccess restores it, while the saved draw keeps the real item.
 */
#include "game/meta/mall/exchange_gift_module.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/random.h"
#include "game/core/common_utility.h"
#include "game/core/date_time.h"
#include "game/data/rows/goods.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/relics/card_utility.h"
#include "game/save/known_rows.h"
#include "game/save/views/pictures.h"

#include <algorithm>

namespace game {

namespace {

constexpr int TrialPanel = 12;
constexpr int PresentIcon = 10021;
constexpr int Diamond = int(ItemIdEnum::Diamond);

// Uses only the first reward of the row, a list of kind, id and number. With the kind ItemReward,
// an id of 7 and a number of 20 give 20 of item 7. For other kinds the second value is a card
// group from which one card is drawn. An empty draw gives an empty entry, and GetVOExchangeData
// leaves out entries without a positive id.
DBExchangeRewardItemInfo DrawReward(const DRRechargeLib& row)
{
    const Ints& reward = row.RechargeItem.at(0);
    if (reward.at(0) == ItemReward) return {reward.at(1), reward.at(2)};
    const auto cards = CardUtility::ExtractCard(reward.at(1), 1);
    return cards.empty() ? DBExchangeRewardItemInfo() : DBExchangeRewardItemInfo{cards[0].ID, cards[0].Number};
}

// Gives one of the panel's goods a discount of 50%, and another one with a different item a discount of 20%.
void SetRandomRatio(DBExchangeRewardPanelInfo& panel)
{
    // The pointers lead into the panel itself, so the ratios set below change the saved goods. The
    // panel must not gain or lose goods while they are in use.
    std::vector<std::pair<int, DBExchangeRewardItemInfo*>> goods;
    for (auto& [id, item] : panel.Items) goods.emplace_back(id, &item);
    // With at least three goods, two or more remain after the surprise is removed, so both draws
    // have something to choose from.
    if (goods.size() < 3) return;
    std::erase_if(goods, [](const auto& one) { return one.first == ExchangeGiftModule::SurpriseGoods; });
    auto& dice = The<engine::Random>();
    auto* half = dice.OneOf(goods).second;
    auto* fifth = dice.OneOf(goods).second;
    // Compares items, not goods: the second draw can hit the same goods or other goods with the
    // same item. If three goods hold items 7, 7 and 9 and both draws hit a 7, the goods with item
    // 9 get the 20%. If all hold the same item, only the first discount is given.
    if (fifth->Id == half->Id) {
        const auto other =
            std::find_if(goods.begin(), goods.end(), [half](const auto& one) { return one.second->Id != half->Id; });
        fifth = other == goods.end() ? nullptr : other->second;
    }
    // The ratio is the part of the price that remains, so 0.8 means 20% off.
    half->Ratio = 0.5f;
    if (fifth) fifth->Ratio = 0.8f;
}

// Gives the surprise goods the picture and name of a present, to hide their content.
void ChangeIcon(std::vector<VOExchangeGiftData>& goods)
{
    for (VOExchangeGiftData& one : goods) {
        if (one.Id != ExchangeGiftModule::SurpriseGoods) continue;
        for (VOUIItemInfo& reward : one.RewardInfoList) {
            // Only a diamond reward is disguised. ID and Number stay real, because BuySuccess
            // rebuilds the reward from them; ShowNumber hides the amount.
            if (reward.ID != Diamond) continue;
            reward.Icon = Pictures::Item(PresentIcon);
            reward.ItemName = engine::Text("text_name_item_7001");
            reward.ItemDes = engine::Text("text_des_item_7001");
            reward.ShowNumber = 1;
        }
    }
}

}

void ExchangeGiftModule::InitBlackMartketPanelData()
{
    for (const DRRechargeLib* row : GetDRRechargeLibByType(GoodsKind::BlackMarket))
        DBData.RoleShopData[row->Storetype].Items.Set(row->Id, DrawReward(*row));
    // Runs after all rows were drawn, because the discounts are chosen among the complete goods of
    // a panel. Storing a fresh draw replaces the old entry, so discounts do not pile up over
    // several restocks.
    for (auto& [number, panel] : DBData.RoleShopData) SetRandomRatio(panel);
}

void ExchangeGiftModule::InitShopPanelData()
{
    for (const DRRechargeLib* row : GetDRRechargeLibByType(GoodsKind::TrialShop))
        DBData.TrialLandShopData.Items.Set(row->Id, DrawReward(*row));
    SetRandomRatio(DBData.TrialLandShopData);
}

void ExchangeGiftModule::Update()
{
    if (!StartNewDay(DBData.NextRefreshTime)) return;
    // StartNewDay has already moved this date, and clearing the data would lose it, so that the
    // next update would start a new day again. The reset is wanted for the rest: purchase counts,
    // drawn goods and restock counts.
    const DateTime next = DBData.NextRefreshTime;
    DBData = {};
    DBData.NextRefreshTime = next;
    InitBlackMartketPanelData();
    InitShopPanelData();
    NotifyAvailable(GoodsKind::NewDay);
}

// ---- Queries

std::vector<VOExchangeGiftData> ExchangeGiftModule::GetVOExchangeData(const DBExchangeRewardPanelInfo& panel) const
{
    std::vector<VOExchangeGiftData> goods;
    for (const auto& [id, drawn] : panel.Items) {
        const DRRechargeLib* row = FindRowOrLog<DRRechargeLib>("shop offer", id);
        // Skips goods that left the table, draws that gave nothing and items that no longer exist.
        // The id is tested before the item lookup, so an empty draw is not logged as a missing
        // item.
        if (row && drawn.Id > 0 && FindRowOrLog<DRItem>("shop item", drawn.Id))
            goods.emplace_back().Init(*row, DBData, drawn);
    }
    return goods;
}

std::vector<VOExchangePanelInfo> ExchangeGiftModule::GetRoleShopRoleVOData() const
{
    std::vector<VOExchangePanelInfo> panels;
    for (const auto& [number, panel] : DBData.RoleShopData) {
        panels.push_back({GoodsKind::BlackMarket, number, GetVOExchangeData(panel), panel.Refresh});
        ChangeIcon(panels.back().GiftList);
    }
    for (const DRRechargeLib* row : GetDRRechargeLibByType(GoodsKind::HeroShop)) {
        // Compares the shop type too, since a black market panel can have the same number. A new
        // panel is added at the end, which keeps the black market first.
        auto panel = std::find_if(panels.begin(), panels.end(), [row](const VOExchangePanelInfo& one) {
            return one.ShopType == GoodsKind::HeroShop && one.PanelType == row->Storetype;
        });
        if (panel == panels.end()) panel = panels.insert(panels.end(), {GoodsKind::HeroShop, row->Storetype});
        panel->GiftList.emplace_back().Init(*row, DBData, 0);
    }
    return panels;
}

VOExchangePanelInfo ExchangeGiftModule::GetTrialLandShopVOData() const
{
    return {GoodsKind::TrialShop, TrialPanel, GetVOExchangeData(DBData.TrialLandShopData),
            DBData.TrialLandShopData.Refresh};
}

// ---- Buying and restocking

void ExchangeGiftModule::Buy(const VOExchangeGiftData& data)
{
    if (data.Surplus < 1) return;
    // The currency decides the shop name used in the reports. The reason adds each reward to it,
    // for example the name followed by "*5" for five pieces.
    const std::string position = data.MoneyId == Diamond                 ? "英雄强化商店"
                                 : data.MoneyId == int(ItemIdEnum::Gold) ? "试炼商店"
                                                                         : "xx兑换";
    const int price = int(data.Price);
    const bool isEnough = The<ItemManager>().GetItemNum(data.MoneyId) >= price;
    std::string reason = position;
    for (const VOUIItemInfo& reward : data.RewardInfoList)
        reason += Format("{0}*{1}", reward.ItemName, reward.Number);
    BuyResult(isEnough, data, {reason, "商店", reason}, {{ItemReward, data.MoneyId, price}});
}

void ExchangeGiftModule::BuySuccess(VOExchangeGiftData& goods)
{
    if (goods.Id != SurpriseGoods) return;
    for (VOUIItemInfo& reward : goods.RewardInfoList)
        reward = RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(reward.ID, reward.Number));
}

int ExchangeGiftModule::RefreshCost(const VOExchangePanelInfo& panel)
{
    // The first restock of a day is free and each further one costs 10 diamonds more. The trial
    // shop allows ten, the last for 90; other shops allow six, the last for 50. After that the
    // result is -1.
    return panel.RefreshTimes > (panel.ShopType == GoodsKind::TrialShop ? 9 : 5) ? -1 : panel.RefreshTimes * 10;
}

bool ExchangeGiftModule::Restock(DBExchangeRewardPanelInfo& saved, const VOExchangePanelInfo& panel,
                                 const std::string& reason, const std::function<void()>& onTooFewDiamonds,
                                 const std::function<void()>& drawGoods)
{
    // Takes the count from the save, not from the panel passed in, which may have been built
    // before an earlier restock.
    const int cost = RefreshCost({panel.ShopType, panel.PanelType, {}, saved.Refresh});
    if (cost < 0) return false;
    if (The<ItemManager>().GetItemNum(Diamond) < cost) {
        if (onTooFewDiamonds) onTooFewDiamonds();
        return false;
    }
    const DBService::Transaction restock;
    // Raised only after the cost was computed, so this restock is charged at the old count and the
    // next one costs more.
    ++saved.Refresh;
    drawGoods();
    // Sets the purchase counts of the shown goods back to zero, so that the new goods under the
    // same ids can be bought again. Goods without a count need no reset.
    for (const VOExchangeGiftData& goods : panel.GiftList) {
        if (int* count = DBData.PurchasedDic.Find(goods.Id)) *count = 0;
    }
    SaveData();
    if (cost > 0) The<ItemManager>().Pay({{ItemReward, Diamond, cost}}, reason);
    Fire(DBExchangeGiftRefreshEvent{{}, panel.ShopType, panel.PanelType});
    return true;
}

void ExchangeGiftModule::RefreshBlackMartketGift(const VOExchangePanelInfo& panel)
{
    DBExchangeRewardPanelInfo* saved = DBData.RoleShopData.Find(panel.PanelType);
    // Restock needs a saved panel to work on, so an unknown panel number is treated as an error
    // instead of creating a panel.
    if (!saved) engine::Fail("数据错误请检查！");
    const auto onTooFewDiamonds = [] {
        CommonUtility::FlyUIText(
            engine::Text("text_role_1_prompt_lackitem", VOItemInfo(ItemIdEnum::Diamond, 1).Name));
    };
    Restock(*saved, panel, "角色强化商品刷新", onTooFewDiamonds, [this] { InitBlackMartketPanelData(); });
}

void ExchangeGiftModule::RefreshShopGift(const VOExchangePanelInfo& panel,
                                         const std::function<void()>& onTooFewDiamonds)
{
    Restock(DBData.TrialLandShopData, panel, "试炼积分刷新", onTooFewDiamonds, [this] { InitShopPanelData(); });
}

}
