#pragma once
#include "game/meta/mall/mall_module.h"

namespace game {

// Three chests. The first opens for an advert a few times a day, the second for a price, the third for a price or
// when its time has come.
class BoxGiftModule : public MallModuleBase<DBBoxGiftInfo, VOBoxGiftData> {
public:
    using MallModuleBase::MallModuleBase;

    std::vector<VOBoxGiftData> GetVOInfo() const;
    bool Box0RedTag() const; // free now; what VIP grades add does not count
    bool Box2RedTag() const;
    int PriceOf(const VOBoxGiftData& data) const { return data.Index == 2 && Box2RedTag() ? 0 : int(data.Price); }
    DateTime Box0RefreshTime() const { return DBData.Box0RefreshTime; }
    DateTime Box2RefreshTime() const { return DBData.Box2RefreshTime; }
    void BuyBox0(const VOBoxGiftData& data);
    void BuyBox1(const VOBoxGiftData& data);
    void BuyBox2(const VOBoxGiftData& data);

    void Complete() override;
    void Update() override;

protected:
    void BuySuccess(VOBoxGiftData& data) override;                                    // draws its cards
    void Show(const VOMallBaseInfo& goods, CommonGetRewardFormData granted) override; // offers one more for an advert

private:
    void Buy(const VOBoxGiftData& data, const PurchaseTexts& texts);
};

}
