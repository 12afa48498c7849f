#pragma once
#include "game/core/enums/goods.h"
#include "game/core/enums/items.h"
#include "game/data/rows/names.h"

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
    int RandomBoxId = 0;
    int Backpackdisplay = 0; // 0: held, but not listed
    int Backpacksort = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("ItemType", Naming(ItemType, "ItemTypeEnum"));
        a("ItemQuality", Naming(ItemQuality, "Icon_Common/bg_prop_{0}"));
        a("TransformStarDust", TransformStarDust)("TransformDiamond", TransformDiamond);
        a("TransformGold", TransformGold)("GetWay", Naming(GetWay, "[none or text_access_{0}, PropGetWayEnum]"));
        a("Optionalrewards", Naming(Optionalrewards, "none or [1, Item, count]"))("StoreHouseSort", StoreHouseSort);
        a("RandomBoxId", Naming(RandomBoxId, "none or AdsReward"))("Backpackdisplay", Backpackdisplay);
        a("Backpacksort", Backpacksort);
    }
};

// A pack that is offered when a hero has grown, or a stage was won or lost.
struct DRGiftReward : DataRow {
    static constexpr const char* Missing = "礼包表.xlsx中找不到id={0}的数据！";

    int RechargeType = 0; // 1 a hero's level, 2 a stage lost, 3 a stage won
    int GiftId = 0;
    IntLists Condition; // [hero, level] or [stage, times]
    int Duration = 0;   // seconds
    int TitleType = 0, ShowRoleSpineId = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("RechargeType", Naming(RechargeType, "1-3"))("GiftId", Naming(GiftId, "RechargeLib"));
        a("Condition", Naming(Condition, "RechargeType=1 [NewRoleBase, level] or [ChapterStage, times]"));
        a("Duration", Duration)("TitleType", Naming(TitleType, "text_shop_1_gift_{0}"));
        a("ShowRoleSpineId", Naming(ShowRoleSpineId, "none or NewRoleBase"));
    }
};

// Everything that is for sale.
struct DRRechargeLib : DataRow {
    static constexpr const char* Missing = "充值表中没有商品：{0}";

    GoodsKind RechargeType = {};
    int Storetype = 0;
    IntLists RechargeItem;
    int RechargeTimes = 0;     // most purchases; a chest's below 0: any number
    int PreferentialTimes = 0; // first purchases that count double
    int Originalprice = 0;
    enum { ForMoney = 1, ForItem = 3 };
    Floats RechargePrice;     // [ForMoney, _, price], [ForItem, item, count], or [_, videos]
    int RechargeDiscount = 0; // percent shown; 0: none
    int RefreshTime = 0;      // seconds
    bool Surprise = false;
    int VIPexperience = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("RechargeType", Naming(RechargeType, "GoodsKind"))("Storetype", Storetype);
        a("RechargeItem",
          Naming(RechargeItem,
                 "RechargeType=Chest [kind, CardPool.CardRewardGroup, boxes] or RechargeType=BlackMarket [2, "
                 "CardPool.CardRewardGroup, cards] or RechargeType=TrialShop [2, CardPool.CardRewardGroup, cards] or "
                 "[1, Item, count] or [2, NewRoleBase, count]"));
        a("RechargeTimes", RechargeTimes)("PreferentialTimes", PreferentialTimes)("Originalprice", Originalprice);
        a("RechargePrice",
          Naming(RechargePrice, "[1-2, value, price] or [3, Item, price] or RechargeType=OnLine [0, value, price]"));
        a("RechargeDiscount", RechargeDiscount)("RefreshTime", RefreshTime)("Surprise", Surprise);
        a("VIPexperience", VIPexperience);
    }
};

// Tables to draw from: a library by LibWeight, then one of its entries. See RewardUtility::Draw.
struct LibraryRow : DataRow {
    enum { HeroFragments = 3, WeaponFragments, FirstHeroes }; // places of libraries
    Ints LibWeight;                                           // one for each library below
    IntLists NormalLib;                                       // [item, least, most, weight], as the next four
    IntLists ExpItemLib, StarItemLib, RoleCardLib, EquipCardLib;
    IntLists Role1Lib; // [hero, weight], as the next two
    IntLists Role2Lib2, Role3Lib;

protected:
    Archive& ItemLibraries(Archive& a, const char* entry = "[Item, least, most, weight]",
                           const char* weights = "[normal, exp, star, hero, weapon]")
    {
        a("LibWeight", Naming(LibWeight, weights))("NormalLib", Naming(NormalLib, entry))("ExpItemLib",
                                                                                          Naming(ExpItemLib, entry));
        a("StarItemLib", Naming(StarItemLib, entry))("RoleCardLib", Naming(RoleCardLib, entry));
        return a("EquipCardLib", Naming(EquipCardLib, entry));
    }
    Archive& AllLibraries(Archive& a)
    {
        ItemLibraries(a, "[Item, least, most, weight]", "[normal, exp, star, hero, weapon, role1, role2, role3]");
        a("Role1Lib", Naming(Role1Lib, "none or [NewRoleBase, weight]"));
        return a("Role2Lib2", Naming(Role2Lib2, "none or [NewRoleBase, weight]"))(
            "Role3Lib", Naming(Role3Lib, "none or [NewRoleBase, weight]"));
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
        a("Id", Id)("RecruitGroup", Naming(RecruitGroup, "text_recruit_title_{0}"))("RecruitLevel", RecruitLevel);
        a("RecruitFactor", RecruitFactor)("RecruitUnlock", RecruitUnlock)("RecruitCost", Naming(RecruitCost, "Item"));
        a("RecruitLib", Naming(RecruitLib, "RecruitLib"))("RecruitStart", RecruitStart)("RecruitEnd", RecruitEnd);
    }
};

// What recruiting draws from, with its guarantees.
struct DRRecruitLib : LibraryRow {
    static constexpr const char* Missing = "招募库.xlsx中找不到id={0}的数据！";

    IntLists BigGuarantLib; // [hero, weight]
    Ints ProbabilityUp;

    void Fields(Archive& a) override
    {
        AllLibraries(a("Id", Id))("BigGuarantLib", Naming(BigGuarantLib, "none or [NewRoleBase, weight]"));
        a("ProbabilityUp", Naming(ProbabilityUp, "NewRoleBase"));
    }
};

// The last row of a group that the player's level has reached serves.
struct DRCardPool : LibraryRow {
    int CardRewardGroup = 0;
    int CardRewardUnlock = 0; // player level

    void Fields(Archive& a) override
    {
        a("Id", Id)("CardRewardGroup", CardRewardGroup)("CardRewardUnlock", CardRewardUnlock);
        ItemLibraries(a, "[Item or RelicStarLevelLib, least, most, weight]");
    }
};

}
