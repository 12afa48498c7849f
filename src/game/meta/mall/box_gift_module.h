#pragma once
#include "game/meta/mall/mall_module.h"

namespace game {

// Three chests. The first opens for an advert a few times a day, the second for diamonds, the third for diamonds or
// free after a waiting time.
class BoxGiftModule : public MallModuleBase<DBBoxGiftInfo, VOBoxGiftData> {
public:
    using MallModuleBase::MallModuleBase;

    std::vector<VOBoxGiftData> GetVOInfo() const;
    bool Box0RedTag() const; // true if the first chest is free now; ignores additional chests for VIP players
    bool Box2RedTag() const;
    int PriceOf(const VOBoxGiftData& data) const { return data.Index == 2 && Box2RedTag() ? 0 : int(data.Price); }
    DateTime Box0RefreshTime() const { return DBData.Box0RefreshTime; }
    DateTime Box2RefreshTime() const { return DBData.Box2RefreshTime; }
    void BuyBox0(const VOBoxGiftData& data);
    void BuyBox1(const VOBoxGiftData& data);
    void BuyBox2(const VOBoxGiftData& data);

    void OnLoaded() override;
    void Update() override;

protected:
    void BuySuccess(VOBoxGiftData& data) override; // randomly chooses the chest's content
    // Shows the drawn cards and offers one more for an advert.
    void Show(const VOMallBaseInfo& goods, CommonGetRewardFormData granted) override;

private:
    void Buy(const VOBoxGiftData& data, const PurchaseTexts& texts);
};

}
