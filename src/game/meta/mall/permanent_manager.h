#pragma once
#include "game/meta/mall/mall_views.h"
#include "game/save/response_event.h"
#include "game/save/saved_feature.h"

namespace game {

struct DBPermanentAdFreeGiftEvent : DBResponseEvent {};
struct DBPermanentAdFreeGiftRefreshEvent : DBResponseEvent {};

// A pack that removes adverts.
struct VOPermanentAdFreeGiftInfo : VORechargeInfo {
    int VipId = 0; // id, in the table Vip, of the grade that the pack raises the player to
};

// Sells packs whose VIP experience raises the player to a grade without adverts. Also knows in which stages the
// player sees no adverts.
class PermanentManager : public SavedFeature<PermanentAdFreeGiftSave> {
public:
    PermanentManager();

    void OpenUiPermanentAdForm(int difficulty); // opens the page if a pack is available
    void UpdatePermanentInfo(int difficulty);   // chooses the packs to offer for this difficulty
    // Packs chosen by the last UpdatePermanentInfo, in tab order.
    const std::vector<VOPermanentAdFreeGiftInfo>& Packs() const { return m_Packs; }
    void BuyPermanentAdFreeGift(int permanentId);

    bool GetIsBuyGift() const { return Record().IsBuyGift; }
    bool IsAdFree(int difficulty) const;
    bool HasBuy() const;
    bool HasFreeGift(int offer) const;
    void CollectFreeGift(int offer); // `offer` is 0 or 1; each has one gift a day

private:
    void OnLoaded() override;
    void Subscribe() override;
    const DBPermanentAdFreeGiftInfo& Record() const { return m_Saved.PermanentAdFreeGiftInfo; }
    bool CopyVipFlags(); // copies the VIP grade's advert privileges to the save; true: a privilege changed
    void Deliver(const DRRechargeLib& row);

    std::vector<VOPermanentAdFreeGiftInfo> m_Packs;
};

}
