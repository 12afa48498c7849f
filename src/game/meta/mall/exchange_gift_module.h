#pragma once
#include "game/meta/mall/mall_module.h"

namespace game {

// Goods for other items: the heroes' shop as its table has it, the black market and the tower's shop with stock that
// is drawn each day, and anew when the player pays for it.
class ExchangeGiftModule : public MallModuleBase<DBExchangeGiftInfo, VOExchangeGiftData> {
public:
    static constexpr int SurpriseGoods = 10302; // nobody sees what it is before he has bought it
    using MallModuleBase::MallModuleBase;

    std::vector<VOExchangePanelInfo> GetRoleShopRoleVOData() const; // the black market's first
    VOExchangePanelInfo GetTrialLandShopVOData() const;
    void Buy(const VOExchangeGiftData& data);

    static int RefreshCost(const VOExchangePanelInfo& panel); // gems; below 0: no more today
    void RefreshBlackMartketGift(const VOExchangePanelInfo& panel);
    void RefreshShopGift(const VOExchangePanelInfo& panel, const std::function<void()>& toShop); // gems are short

    void Update() override;

protected:
    void BuySuccess(VOExchangeGiftData& goods) override; // the surprise shows what it is

private:
    void InitBlackMartketPanelData();
    void InitShopPanelData();
    std::vector<VOExchangeGiftData> GetVOExchangeData(const DBExchangeRewardPanelInfo& panel) const;
    // Counts and pays. False: nothing has changed.
    bool Restock(DBExchangeRewardPanelInfo& saved, const VOExchangePanelInfo& panel, const std::string& reason,
                 const std::function<void()>& isShort, const std::function<void()>& draw);
};

}
