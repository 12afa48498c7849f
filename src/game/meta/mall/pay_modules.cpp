/*
 * Holds the rules that set diamond packs and packs sold once apart from other paid goods.
 */
#include "game/meta/mall/pay_modules.h"

#include "engine/app/tables.h"
#include "game/data/rows/goods.h"
#include "game/meta/mall/vip_manager.h"

namespace game {

void DiamonMallModule::BuySuccess(VoDiamondInfo& goods)
{
    // Changes the amounts in `goods` itself. With PreferentialTimes = 1, a pack of 60 gives 120
    // while PurchasedTimes is 0, and 60 afterwards.
    if (goods.PurchasedTimes < goods.PreferentialTimes) {
        for (VOUIItemInfo& reward : goods.RewardInfoList) reward.SetNumber(2 * reward.Number);
    }
    The<VipManager>().CollectExp(goods.vipExp);
}

// False if the pack was bought or has no table row.
bool FirstImpulseModule::HasFirstGift(int goodsId) const
{
    const DRRechargeLib* row = engine::Rows<DRRechargeLib>().Find(goodsId);
    return row && GetCommodityBuyTimes(goodsId) < row->RechargeTimes;
}

bool FirstImpulseModule::IsPopup(int goodsId) const
{
    // A pack without an entry counts as not shown.
    const bool* wasShown = DBData.Popup.Find(goodsId);
    return wasShown && *wasShown;
}

void FirstImpulseModule::SetPopupData(int goodsId)
{
    DBData.Popup.Set(goodsId, true);
    SaveData();
}

}
