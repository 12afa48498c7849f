#pragma once
#include "game/meta/mall/advert_modules.h"
#include "game/meta/mall/box_gift_module.h"
#include "game/meta/mall/exchange_gift_module.h"
#include "game/meta/mall/pay_modules.h"
#include "game/meta/mall/recommend_gift_module.h"
#include "game/save/saved_feature.h"

#include <functional>
#include <map>
#include <vector>

namespace game {

// Owns the shop's modules, one for each kind of goods, and their common save. Delivers orders that were paid for but
// not delivered before the game exited.
class MallManager : public SavedFeature<MallSave> {
public:
    MallManager();
    void Tick() override;
    bool SaveData(bool updateRedTag);

    // Function that grants goods of one kind when an order from an earlier run is delivered.
    using Deliverer = std::function<void(const DRRechargeLib& row)>;
    void SetDeliverer(GoodsKind kind, Deliverer deliverer);
    bool RecoverBuy(int goodsId); // false: no deliverer for these goods, the order stays open

    DiamonMallModule DiamondMall{m_Saved.DiamondMallInfo};
    FirstImpulseModule FirstGift{m_Saved.FirstGiftInfo};
    OnLineGiftModule OnLineGift{m_Saved.OnLineGiftInfo};
    VideoGiftModule VideoGift{m_Saved.VideoGiftInfo};
    RecommendGiftModule RecommendGift{m_Saved.RecommendGiftInfo};
    BoxGiftModule Chests{m_Saved.BoxGiftInfo};
    ExchangeGiftModule ExchangeModule{m_Saved.ExchangeModule};
    AdVideoExchangeGiftModule AdVideoExchangeGift{m_Saved.AdVideoExchangeGiftInfo};

private:
    void OnLoaded() override;
    void AddUnknown(MallSave& saved) const override;
    void Subscribe() override;

    // The modules, in the order in which they are updated.
    const std::vector<MallModule*> m_Modules{&DiamondMall,   &FirstGift, &OnLineGift,     &VideoGift,
                                             &RecommendGift, &Chests,    &ExchangeModule, &AdVideoExchangeGift};
    std::map<GoodsKind, Deliverer> m_Deliverers;
    int m_SaveTime = 0;
};

}
