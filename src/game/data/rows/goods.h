#pragma once
#include "game/core/enums/items.h"
#include "game/data/rows/row.h"

// Items, what is for sale, and what is drawn.
namespace game {

struct DRItem : DataRow {
    static constexpr const char* Missing = "道具表.xlsx 中没找到id={0}的数据！请检查！";

    ItemTypeEnum ItemType = {};
    int ItemQuality = 0;
    int TransformStarDust = 0;  // for a fragment whose hero has all stars
    float TransformDiamond = 0; // price of one that is missing
    int TransformGold = 0;
    IntLists GetWay;          // [text, PropGetWayEnum]; never empty
    IntLists Optionalrewards; // what a select box offers: [1, item, count]
    int StoreHouseSort = 0;
    int RandomBoxId = 0;     // row of AdsReward
    int Backpackdisplay = 0; // 0: held, but not listed
    int Backpacksort = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("ItemType", ItemType)("ItemQuality", ItemQuality)("TransformStarDust", TransformStarDust);
        a("TransformDiamond", TransformDiamond)("TransformGold", TransformGold)("GetWay", GetWay);
        a("Optionalrewards", Optionalrewards)("StoreHouseSort", StoreHouseSort)("RandomBoxId", RandomBoxId);
        a("Backpackdisplay", Backpackdisplay)("Backpacksort", Backpacksort);
    }
};

// A pack that is offered when a hero has grown, or a stage was won or lost.
struct DRGiftReward : DataRow {
    static constexpr const char* Missing = "礼包表.xlsx中找不到id={0}的数据！";

    int RechargeType = 0; // 1 a hero's level, 2 a stage lost, 3 a stage won
    int GiftId = 0;       // row of RechargeLib
    IntLists Condition;   // [hero, level] or [stage, times]
    int Duration = 0;     // seconds
    int TitleType = 0, ShowRoleSpineId = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("RechargeType", RechargeType)("GiftId", GiftId)("Condition", Condition)("Duration", Duration);
        a("TitleType", TitleType)("ShowRoleSpineId", ShowRoleSpineId);
    }
};

// Everything that is for sale.
struct DRRechargeLib : DataRow {
    static constexpr const char* Missing = "充值表中没有商品：{0}";

    int RechargeType = 0, Storetype = 0;
    IntLists RechargeItem;     // [kind, id, count]
    int RechargeTimes = 0;     // most purchases; a chest's below 0: any number
    int PreferentialTimes = 0; // first purchases that count double
    int Originalprice = 0;
    Floats RechargePrice;     // [1 store, _, price], [3, item, count], or [_, videos]
    int RechargeDiscount = 0; // percent shown; 0: none
    int RefreshTime = 0;      // seconds
    bool Surprise = false;
    int VIPexperience = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("RechargeType", RechargeType)("Storetype", Storetype)("RechargeItem", RechargeItem);
        a("RechargeTimes", RechargeTimes)("PreferentialTimes", PreferentialTimes)("Originalprice", Originalprice);
        a("RechargePrice", RechargePrice)("RechargeDiscount", RechargeDiscount)("RefreshTime", RefreshTime);
        a("Surprise", Surprise)("VIPexperience", VIPexperience);
    }
};

// Tables to draw from: a library by LibWeight, then one of its entries. See RewardUtility::Draw.
struct LibraryRow : DataRow {
    Ints LibWeight;     // one for each library below
    IntLists NormalLib; // [item, least, most, weight], as the next four
    IntLists ExpItemLib, StarItemLib, RoleCardLib, EquipCardLib;
    IntLists Role1Lib; // [hero, weight], as the next two
    IntLists Role2Lib2, Role3Lib;

protected:
    Archive& ItemLibraries(Archive& a)
    {
        return a("LibWeight", LibWeight)("NormalLib", NormalLib)("ExpItemLib", ExpItemLib)(
            "StarItemLib", StarItemLib)("RoleCardLib", RoleCardLib)("EquipCardLib", EquipCardLib);
    }
    Archive& AllLibraries(Archive& a)
    {
        return ItemLibraries(a)("Role1Lib", Role1Lib)("Role2Lib2", Role2Lib2)("Role3Lib", Role3Lib);
    }
};

// A random box.
struct DRAdsReward : LibraryRow {
    static constexpr const char* Missing = "随机宝箱表.xlsx中找不到id={0}的数据！";

    void Fields(Archive& a) override { AllLibraries(a("Id", Id)); }
};

// One card group at one recruit level.
struct DRRecruitCard : DataRow {
    static constexpr const char* Missing = "招募卡池表.xlsx中找不到对应id的数据！";

    int RecruitGroup = 0, RecruitLevel = 0;
    float RecruitFactor = 0; // on what NormalLib gives
    int RecruitUnlock = 0;   // player level
    int RecruitCost = 0;     // ticket
    int RecruitLib = 0;
    DateTime RecruitStart, RecruitEnd;

    void Fields(Archive& a) override
    {
        a("Id", Id)("RecruitGroup", RecruitGroup)("RecruitLevel", RecruitLevel)("RecruitFactor", RecruitFactor);
        a("RecruitUnlock", RecruitUnlock)("RecruitCost", RecruitCost)("RecruitLib", RecruitLib);
        a("RecruitStart", RecruitStart)("RecruitEnd", RecruitEnd);
    }
};

// What recruiting draws from, with its guarantees.
struct DRRecruitLib : LibraryRow {
    static constexpr const char* Missing = "招募库.xlsx中找不到id={0}的数据！";

    IntLists BigGuarantLib; // [hero, weight]
    Ints ProbabilityUp;

    void Fields(Archive& a) override
    {
        AllLibraries(a("Id", Id))("BigGuarantLib", BigGuarantLib)("ProbabilityUp", ProbabilityUp);
    }
};

// The last row of a group that the player's level has reached serves.
struct DRCardPool : LibraryRow {
    int CardRewardGroup = 0;
    int CardRewardUnlock = 0; // player level

    void Fields(Archive& a) override
    {
        ItemLibraries(a("Id", Id)("CardRewardGroup", CardRewardGroup)("CardRewardUnlock", CardRewardUnlock));
    }
};

}
