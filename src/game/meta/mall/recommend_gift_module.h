#pragma once
#include "game/meta/mall/mall_module.h"

namespace game {

// Fired when an offer was added, changed or removed.
struct DBRecommendGiftRefreshEvent : DBResponseEvent {};

// Offers with a time limit that start when a hero levels up or a stage ends. Each includes a small free gift.
class RecommendGiftModule : public PayMallModule<DBRecommendGiftInfo, VORecommendGiftData> {
public:
    using PayMallModule::PayMallModule;

    bool AutoPopup = false;                       // true if an offer was added since the lobby last checked
    std::vector<DBRecommendGiftItemInfo> Unknown; // saved offers without a table row

    std::vector<VORecommendGiftData> GetRecommondGiftVOData() const; // open offers, newest first
    bool HasGift() const { return !DBData.AllOpenGift.empty(); }
    TimeSpan GetFirstTime() const; // time left for the offer that ends soonest; 0: no offers
    void ReceiveFreeGift(const VORecommendGiftData& data);
    static PurchaseTexts TextsOf(const VORecommendGiftData& data); // texts for the purchase reports

    void OnLoaded() override;
    void Subscribe() override;
    void Update() override;

protected:
    void BuySuccess(VORecommendGiftData& goods) override;

private:
    enum Reason { HeroGrew = 1, StageLost, StageWon };
    void CheckOpenGift(Reason reason, int number, int id);
    void OnStagePass(int stageId, bool isWon);
};

}
