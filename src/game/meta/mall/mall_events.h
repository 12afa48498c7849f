#pragma once
#include "game/core/question.h"
#include "game/meta/mall/mall_views.h"
#include "game/save/response_event.h"
#include "game/save/reward_data.h"

// What the shop tells, for pages and tasks.
namespace game {

struct DBCommodityBuyEvent : DBResponseEvent { // of goods of any kind, whatever they cost
    VOMallBaseInfo CommodityInfo;
    CommonGetRewardFormData GetRewardFormData; // what was given; the shop shows it itself
};
struct DBMallGiftRefreshEvent { // goods are there again
    GoodsKind GiftType = {};
};
struct DBExchangeGiftRefreshEvent : DBResponseEvent { // a panel was restocked by hand
    GoodsKind ShopType = {};
    int PanelType = 0;
};

inline const Question<VOExchangePanelInfo()> GetTrialLandShop{"GetTrialLandShop"}; // the tower's shop

}
