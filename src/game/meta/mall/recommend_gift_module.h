#pragma once
#include "game/meta/mall/mall_module.h"

namespace game {

struct DBRecommendGiftRefreshEvent : DBResponseEvent {}; // a pack came, changed or went

// Packs that a hero's growth or a stage's end puts on offer for a while, each with a small gift for looking at it.
class RecommendGiftModule : public PayMallModule<DBRecommendGiftInfo, VORecommendGiftData> {
public:
    using PayMallModule::PayMallModule;

    bool AutoPopup = false; // one came since the lobby last looked

    std::vector<VORecommendGiftData> GetRecommondGiftVOData() const; // the newest first
    bool HasGift() const { return !DBData.AllOpenGift.empty(); }
    TimeSpan GetFirstTime() const; // until the first of them goes; 0 without any
    void ReceiveFreeGift(const VORecommendGiftData& data);
    static PurchaseTexts TextsOf(const VORecommendGiftData& data); // of its purchase

    void Complete() override;
    void Listen() override;
    void Update() override;

protected:
    void BuySuccess(VORecommendGiftData& goods) override;

private:
    enum Reason { HeroGrew = 1, StageLost, StageWon };
    void CheckOpenGift(Reason reason, int number, int id);
    void OnStagePass(int stageId, bool isWon);
};

}
