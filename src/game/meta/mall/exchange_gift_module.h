#pragma once
#include "game/meta/mall/mall_module.h"

namespace game {

// Goods that cost items. The heroes' shop sells fixed goods. The black market and the tower's shop draw new goods
// each day, or when the player pays diamonds.
class ExchangeGiftModule : public MallModuleBase<DBExchangeGiftInfo, VOExchangeGiftData> {
public:
    static constexpr int SurpriseGoods = 10302; // these goods look like a wrapped present until they are bought
    using MallModuleBase::MallModuleBase;

    std::vector<VOExchangePanelInfo> GetRoleShopRoleVOData() const; // black market panels first
    VOExchangePanelInfo GetTrialLandShopVOData() const;
    void Buy(const VOExchangeGiftData& data);

    static int RefreshCost(const VOExchangePanelInfo& panel); // price in diamonds; below 0: no further restock today
    void RefreshBlackMartketGift(const VOExchangePanelInfo& panel);
    // `onTooFewDiamonds` is called if the player has too few diamonds.
    void RefreshShopGift(const VOExchangePanelInfo& panel, const std::function<void()>& onTooFewDiamonds);

    void Update() override;

protected:
    void BuySuccess(VOExchangeGiftData& goods) override; // shows the real item instead of the wrapped present

private:
    void InitBlackMartketPanelData();
    void InitShopPanelData();
    std::vector<VOExchangeGiftData> GetVOExchangeData(const DBExchangeRewardPanelInfo& panel) const;
    // Replaces a panel's goods by new random ones and takes the price in diamonds. False: nothing changed.
    bool Restock(DBExchangeRewardPanelInfo& saved, const VOExchangePanelInfo& panel, const std::string& reason,
                 const std::function<void()>& onTooFewDiamonds, const std::function<void()>& drawGoods);
};

}
