#pragma once
#include "game/core/enums/goods.h"
#include "game/save/records/mall_records.h"
#include "game/save/views/item_view.h"

#include <limits>
#include <vector>

// Views of the shop's goods, made from a table row and the purchases so far.
namespace game {

struct DRBattlePass;
struct DRGiftReward;
struct DRRechargeLib;

struct VOMallBaseInfo {
    static constexpr int Endless = std::numeric_limits<int>::max();

    int Id = 0; // id of a row in RechargeLib
    GoodsKind Type = {};
    int PurchasedTimes = 0, Surplus = 0;      // times bought, and purchases left
    std::vector<VOUIItemInfo> RewardInfoList; // highest quality first

    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved);

protected:
    void InitCounts(const DRRechargeLib& row, const DBMallBaseInfo& saved); // sets all fields except the rewards
};

// Goods that cost real money.
struct VORechargeInfo : VOMallBaseInfo {
    std::string Price; // price as a text from the app store
    // Benefit shown on the pack. Diamond packs: number of extra diamonds. Newcomer and recommended packs: value
    // divided by price. Other packs: value in percent of the price.
    int Ratio = 0;
    int PreferentialTimes = 0; // diamond packs: number of first purchases that grant twice the diamonds

    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved);
};
struct VOFirstImpulseInfo : VORechargeInfo {};
// A pack of diamonds. It can be bought without limit.
struct VoDiamondInfo : VORechargeInfo {
    int vipExp = 0;

    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved);
};
// An offer with a time limit.
struct VORecommendGiftData : VORechargeInfo {
    int GiftType = 0, TitleType = 0;
    std::string RoleImage;
    bool CollectClickGift = false; // true: the free gift can still be collected
    DateTime EndTime;
    std::vector<VOUIItemInfo> RewardInfoList2; // second row: rewards after the first three

    VORecommendGiftData() = default;
    VORecommendGiftData(const DRGiftReward& gift, const DBRecommendGiftItemInfo& saved);
    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved);
};
// Goods that the player gets for watching an advert.
struct VOVideoGiftInfo : VOMallBaseInfo {
    DateTime CDTiem;   // end of the pause between purchases; DateTime(): no pause
    int RewardNum = 0; // sum of the amounts of all rewards

    bool IsReady() const { return Surplus > 0 && CDTiem == DateTime(); }
    void Init(const DRRechargeLib& row, const DBVideoGiftInfo& saved);
};
struct VOOnLineGiftInfo : VOMallBaseInfo {
    enum { Later, Ready, CountsDown }; // Later: the player must take other gifts first
    int GiftStatu = Later;

    void Init(const DRRechargeLib& row, const DBOnLineGiftInfo& saved);
};
// A hero's pack that the player gets for watching a number of adverts.
struct VOAdVideoGiftData : VOMallBaseInfo {
    int CurrentPlayNum = 0, TotalPlayNum = 0;

    void Init(const DRRechargeLib& row, const DBAdVideoExchangeGiftInfo& saved);
};

// A chest with randomly drawn cards.
struct VOBoxGiftData : VOMallBaseInfo {
    int Index = 0;                 // position in the list of chests
    int MoneyId = 0;               // id of the item that opening the chest costs; 0: free
    int RecruitGroup = 0, Num = 0; // card group to draw from, and number of cards
    float Price = 0;

    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved, int index);
};

// Goods that cost items.
struct VOExchangeGiftData : VOMallBaseInfo {
    int MoneyId = 0;
    float Price = 0, OrgPrice = 0; // price to pay, and price before the discount
    float Ratio = 0;               // factor for the price, 0–1; 0: no discount
    int PreferentialTimes = 0;
    bool Surprise = false;

    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved, float ratio);
    void Init(const DRRechargeLib& row, const DBMallBaseInfo& saved, const DBExchangeRewardItemInfo& drawn);

private:
    void InitPrice(const DRRechargeLib& row, float ratio);
};
struct VOExchangePanelInfo {
    GoodsKind ShopType = {}; // heroes' shop, black market or tower's shop
    int PanelType = 0;       // which panel of the shop: the Storetype of its goods
    std::vector<VOExchangeGiftData> GiftList;
    int RefreshTimes = 0; // restocks by the player today
};

// One step of a battle pass: the stage that unlocks it, and its rewards.
struct VOBattlePassRewardInfo {
    enum State { Locked, Open, NormalTaken, AllTaken };
    int Id = 0;
    State Statu = Locked;
    std::string Stage, StageTitle; // stage that unlocks this step of the battle pass: "Corner Shop", "1-2"
    bool IsHard = false;
    std::vector<VOUIItemInfo> NormalReward, VipReward;
};
struct VOBattlePassInfo {
    std::string Price;
    bool BuyVip = false; // true if the player bought this battle pass (not a VIP grade)
    std::vector<VOBattlePassRewardInfo> Reward;

    VOBattlePassInfo() = default;
    VOBattlePassInfo(std::string price, const std::vector<const DRBattlePass*>& rows, const DBBattlePassInfo& saved);
};

}
