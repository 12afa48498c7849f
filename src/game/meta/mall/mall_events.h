#pragma once
#include "game/core/question.h"
#include "game/meta/mall/mall_views.h"
#include "game/save/response_event.h"
#include "game/save/reward_data.h"

// Events of the shop, for pages and tasks.
namespace game {

struct DBCommodityBuyEvent : DBResponseEvent { // fired after every purchase, also with items or adverts
    VOMallBaseInfo CommodityInfo;
    CommonGetRewardFormData GetRewardFormData; // what was granted; the shop shows it itself
};
struct DBMallGiftRefreshEvent { // goods are available again
    GoodsKind GiftType = {};
};
struct DBExchangeGiftRefreshEvent : DBResponseEvent { // the player restocked a panel
    GoodsKind ShopType = {};
    int PanelType = 0;
};

inline const Question<VOExchangePanelInfo()> GetTrialLandShop{"GetTrialLandShop"}; // shop of the trial tower

}
