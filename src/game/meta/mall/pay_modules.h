#pragma once
#include "game/meta/mall/mall_module.h"

// Goods for money that ask for nothing special.
namespace game {

// Packs of gems. The first ones bring twice as many, all bring VIP experience.
class DiamonMallModule : public PayMallModule<DBDiamondMallInfo, VoDiamondInfo> {
public:
    using PayMallModule::PayMallModule;

protected:
    void BuySuccess(VoDiamondInfo& goods) override;
};

// A newcomer's pack and those of single heroes: each can be had once, and pops up by itself once.
class FirstImpulseModule : public PayMallModule<DBFirstImpulseInfo, VOFirstImpulseInfo> {
public:
    enum Pack { Newcomer = 2001, Rosalia = 4001, Jarrow, Omega };
    using PayMallModule::PayMallModule;

    bool HasFirstGift(int goodsId) const; // it can still be had
    bool IsPopup(int goodsId) const;      // it was shown
    void SetPopupData(int goodsId);
};

}
