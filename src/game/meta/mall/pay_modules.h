#pragma once
#include "game/meta/mall/mall_module.h"

// Modules of goods that cost real money and need few rules of their own.
namespace game {

// Packs of diamonds. The first PreferentialTimes purchases of each pack grant twice the diamonds. Every purchase
// grants VIP experience.
class DiamonMallModule : public PayMallModule<DBDiamondMallInfo, VoDiamondInfo> {
public:
    using PayMallModule::PayMallModule;

protected:
    void BuySuccess(VoDiamondInfo& goods) override;
};

// The newcomer's pack and packs of single heroes. Each can be bought once, and its offer opens by itself once.
class FirstImpulseModule : public PayMallModule<DBFirstImpulseInfo, VOFirstImpulseInfo> {
public:
    enum Pack { Newcomer = 2001, Rosalia = 4001, Jero, Omega };
    using PayMallModule::PayMallModule;

    bool HasFirstGift(int goodsId) const; // true if the player can still buy this pack
    bool IsPopup(int goodsId) const;      // true if the offer has already opened by itself
    void SetPopupData(int goodsId);
};

}
