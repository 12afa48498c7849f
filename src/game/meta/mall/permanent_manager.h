#pragma once
#include "game/meta/mall/mall_views.h"
#include "game/save/response_event.h"
#include "game/save/saved_feature.h"

namespace game {

struct DBPermanentAdFreeGiftEvent : DBResponseEvent {};
struct DBPermanentAdFreeGiftRefreshEvent : DBResponseEvent {};

struct VOPermanentAdFreeGiftInfo : VORechargeInfo { // a pack without adverts
    int VipId = 0;                                  // the grade that it leads to
};

// Packs whose VIP experience leads to a grade without adverts, and what that grade spares the player.
class PermanentManager : public SavedFeature<PermanentAdFreeGiftSave> {
public:
    PermanentManager();

    void OpenUiPermanentAdForm(int difficulty);                                     // nothing to offer: it stays shut
    void UpdatePermanentInfo(int difficulty);                                       // what there is to offer now
    const std::vector<VOPermanentAdFreeGiftInfo>& Offer() const { return m_Offer; } // of the last opening, as tabs
    void BuyPermanentAdFreeGift(int permanentId);

    bool GetIsBuyGift() const { return Record().IsBuyGift; }
    bool OwnsNoAds(int difficulty) const;
    bool HasBuy() const;
    bool HasFreeGift(int offer) const;
    void CollectFreeGift(int offer); // 0 or 1: each has one a day

private:
    void Complete() override;
    void Listen() override;
    const DBPermanentAdFreeGiftInfo& Record() const { return m_Saved.PermanentAdFreeGiftInfo; }
    bool TakeFlags(); // of the present grade; true: one is new
    void Deliver(const DRRechargeLib& row);

    std::vector<VOPermanentAdFreeGiftInfo> m_Offer;
};

}
