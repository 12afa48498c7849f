#pragma once
#include "game/core/enums/goods.h"
#include "game/save/records/mall_records.h"
#include "game/save/views/item_view.h"

#include <limits>
#include <vector>

// Goods as the shop's pages show them, each made from its row and from what was bought of it so far.
namespace game {

struct DRBattlePass;
struct DRGiftReward;
struct DRRechargeLib;

struct VOMallBaseInfo {
    static constexpr int Endless = std::numeric_limits<int>::max();

    int Id = 0; // row of RechargeLib
    GoodsKind Type = {};
    int PurchasedTimes = 0, Surplus = 0;      // bought, and still to be had
    std::vector<VOUIItemInfo> RewardInfoList; // the best first

    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved);

protected:
    void InitCounts(const DRRechargeLib& row, const DBMallBaseInfo& saved); // all but the rewards
};

struct VORechargeInfo : VOMallBaseInfo { // for money
    std::string Price;                   // as the store writes it
    int Ratio = 0;                       // percent, or what its row means by it
    int PreferentialTimes = 0;           // the first ones bring more

    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved);
};
struct VOFirstImpulseInfo : VORechargeInfo {};
struct VoDiamondInfo : VORechargeInfo { // a pack of gems never runs out
    int vipExp = 0;

    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved);
};
struct VORecommendGiftData : VORechargeInfo { // on offer for a while
    int GiftType = 0, TitleType = 0;
    std::string RoleImage;
    bool CollectClickGift = false; // its free part can still be taken
    DateTime EndTime;
    std::vector<VOUIItemInfo> RewardInfoList2; // the second row, beyond three

    VORecommendGiftData() = default;
    VORecommendGiftData(const DRGiftReward& gift, const DBRecommendGiftItemInfo& saved);
    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved);
};
struct VOVideoGiftInfo : VOMallBaseInfo { // for adverts
    DateTime CDTiem;                      // not before
    int RewardNum = 0;                    // all its things together

    bool IsReady() const { return Surplus > 0 && CDTiem == DateTime(); }
    void Init(const DRRechargeLib& row, const DBVideoGiftInfo& saved);
};
struct VOOnLineGiftInfo : VOMallBaseInfo {
    enum { Later, Ready, CountsDown }; // Later: other gifts come before it
    int GiftStatu = Later;

    void Init(const DRRechargeLib& row, const DBOnLineGiftInfo& saved);
};
struct VOAdVideoGiftData : VOMallBaseInfo { // a hero's pack for a number of adverts
    int CurrentPlayNum = 0, TotalPlayNum = 0;

    void Init(const DRRechargeLib& row, const DBAdVideoExchangeGiftInfo& saved);
};

struct VOBoxGiftData : VOMallBaseInfo { // a chest: what it holds is drawn
    int Index = 0;                      // among the chests
    int MoneyId = 0;                    // item it is paid with; 0: none
    int RecruitGroup = 0, Num = 0;      // group of cards, and how many are drawn
    float Price = 0;

    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved, int index);
};

struct VOExchangeGiftData : VOMallBaseInfo { // for other items
    int MoneyId = 0;
    float Price = 0, OrgPrice = 0; // to pay, and before the discount
    float Ratio = 0;               // of the price; 0: no discount
    int PreferentialTimes = 0;
    bool Surprise = false;

    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved, float ratio);
    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved, const DBExchangeRewardItemInfo& drawn);

private:
    void InitPrice(const DRRechargeLib& row, float ratio);
};
struct VOExchangePanelInfo {
    GoodsKind ShopType = {}; // of the heroes, the black market or the tower
    int PanelType = 0;       // the kind of store in it
    std::vector<VOExchangeGiftData> GiftList;
    int RefreshTimes = 0; // restocked by hand today
};

struct VOBattlePassRewardInfo { // a step of a pass
    enum State { Locked, Open, NormalTaken, AllTaken };
    int Id = 0;
    State Statu = Locked;
    std::string Stage, StageTitle; // whose victory opens it: "Corner Shop", "1-2"
    bool IsHard = false;
    std::vector<VOUIItemInfo> NormalReward, VipReward;
};
struct VOBattlePassInfo {
    std::string Price;
    bool BuyVip = false; // the better half is paid for
    std::vector<VOBattlePassRewardInfo> Reward;

    VOBattlePassInfo() = default;
    VOBattlePassInfo(std::string price, const std::vector<const DRBattlePass*>& rows, const DBBattlePassInfo& saved);
};

}
