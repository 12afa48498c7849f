#pragma once
#include "game/core/query.h"
#include "game/meta/mall/mall_views.h"
#include "game/save/response_event.h"
#include "game/save/reward_data.h"

// Events of the shop, for pages and tasks.
namespace game {

struct DBCommodityBuyEvent : DBResponseEvent { // fired after every purchase: paid with money, items or adverts
    VOMallBaseInfo CommodityInfo;
    CommonGetRewardFormData GetRewardFormData; // the granted rewards; the shop itself shows them
};
struct DBMallGiftRefreshEvent { // fired when goods are available again
    GoodsKind GiftType = {};
};
struct DBExchangeGiftRefreshEvent : DBResponseEvent { // fired when the player has restocked a panel of a shop
    GoodsKind ShopType = {};
    int PanelType = 0;
};

inline const Query<VOExchangePanelInfo()> GetTrialLandShop{"GetTrialLandShop"}; // shop of the trial tower

}
