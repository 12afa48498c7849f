#pragma once
#include "engine/base/calendar.h"
#include "engine/base/fields.h"
#include "engine/base/services.h"

namespace game {

using engine::Archive;
using engine::DateTime;
using engine::OrderedMap;
using engine::TimeSpan;

struct DBMallBaseInfo {
    OrderedMap<int, int> PurchasedDic; // key: goods id; value: number of purchases
    void Fields(Archive& a) { a("PurchasedDic", PurchasedDic); }
};

struct DBDiamondMallInfo : DBMallBaseInfo {};

struct DBTimeGiftInfo : DBMallBaseInfo {
    DateTime NextRefreshTime;
    void Fields(Archive& a)
    {
        DBMallBaseInfo::Fields(a);
        a("NextRefreshTime", NextRefreshTime);
    }
};

struct DBVideoGiftInfo : DBTimeGiftInfo {
    OrderedMap<int, DateTime> CDTime; // key: gift id; value: end of the gift's waiting time
    void Fields(Archive& a)
    {
        DBTimeGiftInfo::Fields(a);
        a("CDTime", CDTime);
    }
};

struct DBOnLineGiftInfo : DBTimeGiftInfo {
    TimeSpan RemainingTime; // playing time left until the gift can be collected
    int CurrentGiftID = 0;
    void Fields(Archive& a)
    {
        DBTimeGiftInfo::Fields(a);
        a("RemainingTime", RemainingTime)("CurrentGiftID", CurrentGiftID);
    }
};

struct DBExchangeRewardItemInfo {
    int Id = 0, Num = 0;
    float Ratio = 0; // factor for the price; 0: no discount
    void Fields(Archive& a) { a("Id", Id)("Num", Num)("Ratio", Ratio); }
};

struct DBExchangeRewardPanelInfo {
    int Refresh = 0;                                 // how often the player has restocked the shop today
    OrderedMap<int, DBExchangeRewardItemInfo> Items; // key: number of the slot in the shop
    void Fields(Archive& a) { a("Refresh", Refresh)("Items", Items); }
};

struct DBExchangeGiftInfo : DBTimeGiftInfo {
    OrderedMap<int, DBExchangeRewardPanelInfo> RoleShopData; // key: panel number; value: the panel's goods
    DBExchangeRewardPanelInfo TrialLandShopData;
    void Fields(Archive& a)
    {
        DBTimeGiftInfo::Fields(a);
        a("RoleShopData", RoleShopData)("TrialLandShopData", TrialLandShopData);
    }
};

struct DBFirstImpulseInfo : DBMallBaseInfo {
    OrderedMap<int, bool> Popup; // key: gift id; true: the gift's popup was shown
    void Fields(Archive& a)
    {
        DBMallBaseInfo::Fields(a);
        a("Popup", Popup);
    }
};

struct DBRecommendGiftItemInfo {
    int GiftId = 0;
    DateTime EndTime;
    bool CollectClickGift = false; // true: the free gift of this offer can still be collected
    void Fields(Archive& a) { a("GiftId", GiftId)("EndTime", EndTime)("CollectClickGift", CollectClickGift); }
};

struct DBRecommendGiftInfo : DBMallBaseInfo {
    OrderedMap<int, int> NormalStageFail, DiffStageFail; // key: stage id; value: number of defeats
    std::vector<DBRecommendGiftItemInfo> AllOpenGift;
    void Fields(Archive& a)
    {
        DBMallBaseInfo::Fields(a);
        a("NormalStageFail", NormalStageFail)("DiffStageFail", DiffStageFail)("AllOpenGift", AllOpenGift);
    }
};

struct DBAdVideoExchangeGiftInfo : DBMallBaseInfo {
    OrderedMap<int, int> VideoRecord; // key: goods id; value: number of adverts watched for these goods
    OrderedMap<int, bool> Popup;
    void Fields(Archive& a)
    {
        DBMallBaseInfo::Fields(a);
        a("VideoRecord", VideoRecord)("Popup", Popup);
    }
};

struct DBBoxGiftInfo : DBMallBaseInfo {
    DateTime Box0RefreshTimeDay, Box0RefreshTime, Box2RefreshTime;
    OrderedMap<int, int> BoxExtraNum;
    void Fields(Archive& a)
    {
        DBMallBaseInfo::Fields(a);
        a("Box0RefreshTimeDay", Box0RefreshTimeDay)("Box0RefreshTime", Box0RefreshTime);
        a("Box2RefreshTime", Box2RefreshTime)("BoxExtraNum", BoxExtraNum);
    }
};

struct MallSave {
    DBDiamondMallInfo DiamondMallInfo;
    DBVideoGiftInfo VideoGiftInfo;
    DBOnLineGiftInfo OnLineGiftInfo;
    DBFirstImpulseInfo FirstGiftInfo;
    DBRecommendGiftInfo RecommendGiftInfo;
    DBAdVideoExchangeGiftInfo AdVideoExchangeGiftInfo;
    DBBoxGiftInfo BoxGiftInfo;
    DBExchangeGiftInfo ExchangeModule;
    void Fields(Archive& a)
    {
        a("DiamondMallInfo", DiamondMallInfo)("VideoGiftInfo", VideoGiftInfo)("OnLineGiftInfo", OnLineGiftInfo);
        a("FirstGiftInfo", FirstGiftInfo)("RecommendGiftInfo", RecommendGiftInfo);
        a("AdVideoExchangeGiftInfo", AdVideoExchangeGiftInfo)("BoxGiftInfo", BoxGiftInfo);
        a("ExchangeModule", ExchangeModule);
    }
};

struct DBVipInfo {
    int CurrentVipId = 0, CurrentVipGrade = 0, CurrentVipExp = 0; // new players get id and grade of the first VIP row
    DateTime FreeGiftReceive;                                     // time from which the daily gift can be collected
    OrderedMap<int, int> PurchasedDic;                            // key: id of a VIP gift; value: number of purchases
    void Fields(Archive& a)
    {
        a("CurrentVipId", CurrentVipId)("CurrentVipGrade", CurrentVipGrade)("CurrentVipExp", CurrentVipExp);
        a("FreeGiftReceive", FreeGiftReceive)("PurchasedDic", PurchasedDic);
    }
};

struct VipSave {
    game::DBVipInfo DBVipInfo;
    void Fields(Archive& a) { a("DBVipInfo", DBVipInfo); }
};

struct DBBattlePassInfo {
    bool BuyVip = false;
    // Time from which the next free gift can be collected.
    DateTime FreeGiftReceive = engine::The<engine::Calendar>().Now();
    // Key: id of a step in the table BattlePass. Value: 1 if the step is reached, 2 if the free reward was collected,
    // 3 if both rewards were collected.
    OrderedMap<int, int> BattlePassStatus;
    void Fields(Archive& a)
    {
        a("BuyVip", BuyVip)("FreeGiftReceive", FreeGiftReceive)("BattlePassStatus", BattlePassStatus);
    }
};

struct BattlePassSave {
    OrderedMap<int, DBBattlePassInfo> BattlePassInfo; // key: type of the pass
    void Fields(Archive& a) { a("BattlePassInfo", BattlePassInfo); }
};

struct DBPermanentAdFreeGiftInfo {
    bool IsBuyGift = false, IsBuyPermanent = false;
    bool IsVipNoAdsDifficult = false, IsVipNoAdsNomal = false; // VIP grade removes adverts in hard; in normal stages
    DateTime FreeGiftReceive = engine::The<engine::Calendar>().Now();
    DateTime FreeGiftReceive1 = engine::The<engine::Calendar>().Now();
    void Fields(Archive& a)
    {
        a("IsBuyGift", IsBuyGift)("IsBuyPermanent", IsBuyPermanent)("IsVipNoAdsDifficult", IsVipNoAdsDifficult);
        a("IsVipNoAdsNomal", IsVipNoAdsNomal)("FreeGiftReceive", FreeGiftReceive);
        a("FreeGiftReceive1", FreeGiftReceive1);
    }
};

struct PermanentAdFreeGiftSave {
    DBPermanentAdFreeGiftInfo PermanentAdFreeGiftInfo;
    void Fields(Archive& a) { a("PermanentAdFreeGiftInfo", PermanentAdFreeGiftInfo); }
};

}
