#pragma once
#include "game/core/enums/goods.h"
#include "game/core/enums/items.h"
#include "game/data/rows/column_rules.h"

// Items, goods in the shops, and libraries for random rewards.
namespace game {

struct DRItem : DataRow {
    static constexpr const char* Missing = "道具表.xlsx 中没找到id={0}的数据！请检查！";

    ItemTypeEnum ItemType = {};
    int ItemQuality = 0;
    int TransformStarDust = 0;  // star dust that replaces a fragment whose hero already has all stars
    float TransformDiamond = 0; // diamonds that replace one missing item when the player pays with this item
    int TransformGold = 0;
    IntLists GetWay;          // where to get the item: [text, PropGetWayEnum]; never empty
    IntLists Optionalrewards; // choices of a select box: [1, item, count]
    int StoreHouseSort = 0;
    int RandomBoxId = 0;
    int Backpackdisplay = 0; // 0: the backpack does not show this item
    int Backpacksort = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("ItemType", WithRule(ItemType, "ItemTypeEnum"));
        a("ItemQuality", WithRule(ItemQuality, "Icon_Common/bg_prop_{0}"));
        a("TransformStarDust", TransformStarDust)("TransformDiamond", TransformDiamond);
        a("TransformGold", TransformGold)("GetWay", WithRule(GetWay, "[none or text_access_{0}, PropGetWayEnum]"));
        a("Optionalrewards", WithRule(Optionalrewards, "none or [1, Item, count]"))("StoreHouseSort", StoreHouseSort);
        a("RandomBoxId", WithRule(RandomBoxId, "none or AdsReward"))("Backpackdisplay", Backpackdisplay);
        a("Backpacksort", Backpacksort);
    }
};

// A pack offered after a hero reaches a level or the player wins or loses a stage.
struct DRGiftReward : DataRow {
    static constexpr const char* Missing = "礼包表.xlsx中找不到id={0}的数据！";

    int RechargeType = 0; // event that offers the pack. 1: hero level reached, 2: stage lost, 3: stage won
    int GiftId = 0;
    IntLists Condition; // [hero, level], [lost stage, number of defeats] or [won stage, 1]
    int Duration = 0;   // seconds for which the pack is offered
    int TitleType = 0, ShowRoleSpineId = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("RechargeType", WithRule(RechargeType, "1-3"))("GiftId", WithRule(GiftId, "RechargeLib"));
        a("Condition", WithRule(Condition, "RechargeType=1 [NewRoleBase, level] or [ChapterStage, times]"));
        a("Duration", Duration)("TitleType", WithRule(TitleType, "text_shop_1_gift_{0}"));
        a("ShowRoleSpineId", WithRule(ShowRoleSpineId, "none or NewRoleBase"));
    }
};

// An article for sale.
struct DRRechargeLib : DataRow {
    static constexpr const char* Missing = "充值表中没有商品：{0}";

    GoodsKind RechargeType = {};
    int Storetype = 0; // number of the panel in the shop that sells the goods
    IntLists RechargeItem;
    int RechargeTimes = 0;     // maximum of purchases; 0 or less: unlimited
    int PreferentialTimes = 0; // number of first purchases with a double reward
    int Originalprice = 0;
    enum { ForMoney = 1, ForItem = 3 };
    Floats RechargePrice;     // [ForMoney, unused, price], [ForItem, item, count] or [unused, adverts to watch]
    int RechargeDiscount = 0; // percent shown as the discount; 0: not shown
    int RefreshTime = 0;      // seconds until the article is available again
    bool Surprise = false;    // true: looks like a wrapped present until it is bought
    int VIPexperience = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("RechargeType", WithRule(RechargeType, "GoodsKind"))("Storetype", Storetype);
        a("RechargeItem",
          WithRule(
              RechargeItem,
              "RechargeType=Chest [kind, CardPool.CardRewardGroup, boxes] or RechargeType=BlackMarket [2, "
              "CardPool.CardRewardGroup, cards] or RechargeType=TrialShop [2, CardPool.CardRewardGroup, cards] or "
              "[1, Item, count] or [2, NewRoleBase, count]"));
        a("RechargeTimes", RechargeTimes)("PreferentialTimes", PreferentialTimes)("Originalprice", Originalprice);
        a("RechargePrice",
          WithRule(RechargePrice,
                   "[1-2, value, price] or [3, Item, price] or RechargeType=OnLine [0, value, price]"));
        a("RechargeDiscount", RechargeDiscount)("RefreshTime", RefreshTime)("Surprise", Surprise);
        a("VIPexperience", VIPexperience);
    }
};

// A random reward: LibWeight decides which library is used, then one of its entries is chosen. See
// RewardUtility::DrawEntry.
struct LibraryRow : DataRow {
    enum { HeroFragments = 3, WeaponFragments, FirstHeroes }; // indexes in LibWeight
    Ints LibWeight;                                           // one weight per library, from NormalLib to Role3Lib
    IntLists NormalLib; // [item, minimum, maximum, weight]; the next four libraries have the same format
    IntLists ExpItemLib, StarItemLib, RoleCardLib, EquipCardLib;
    IntLists Role1Lib; // [hero, weight], also in the next two libraries
    IntLists Role2Lib2, Role3Lib;

protected:
    Archive& ItemLibraries(Archive& a, const char* entry = "[Item, least, most, weight]",
                           const char* weights = "[normal, exp, star, hero, weapon]")
    {
        a("LibWeight", WithRule(LibWeight, weights))("NormalLib", WithRule(NormalLib, entry))(
            "ExpItemLib", WithRule(ExpItemLib, entry));
        a("StarItemLib", WithRule(StarItemLib, entry))("RoleCardLib", WithRule(RoleCardLib, entry));
        return a("EquipCardLib", WithRule(EquipCardLib, entry));
    }
    Archive& AllLibraries(Archive& a)
    {
        ItemLibraries(a, "[Item, least, most, weight]", "[normal, exp, star, hero, weapon, role1, role2, role3]");
        a("Role1Lib", WithRule(Role1Lib, "none or [NewRoleBase, weight]"));
        return a("Role2Lib2", WithRule(Role2Lib2, "none or [NewRoleBase, weight]"))(
            "Role3Lib", WithRule(Role3Lib, "none or [NewRoleBase, weight]"));
    }
};

// The possible contents of a random box.
struct DRAdsReward : LibraryRow {
    static constexpr const char* Missing = "随机宝箱表.xlsx中找不到id={0}的数据！";

    void Fields(Archive& a) override { AllLibraries(a("Id", Id)); }
};

// A pool of heroes and items to draw, at one of its levels. The player's level decides which level of the pool is
// used.
struct DRRecruitCard : DataRow {
    static constexpr const char* Missing = "招募卡池表.xlsx中找不到对应id的数据！";

    int RecruitGroup = 0, RecruitLevel = 0;
    float RecruitFactor = 0; // factor for the counts of items from NormalLib
    int RecruitUnlock = 0;   // required player level
    int RecruitCost = 0;     // id of the item that pays for drawing a hero
    int RecruitLib = 0;
    DateTime RecruitStart, RecruitEnd;

    void Fields(Archive& a) override
    {
        a("Id", Id)("RecruitGroup", WithRule(RecruitGroup, "text_recruit_title_{0}"))("RecruitLevel", RecruitLevel);
        a("RecruitFactor", RecruitFactor)("RecruitUnlock", RecruitUnlock)("RecruitCost",
                                                                          WithRule(RecruitCost, "Item"));
        a("RecruitLib", WithRule(RecruitLib, "RecruitLib"))("RecruitStart", RecruitStart)("RecruitEnd", RecruitEnd);
    }
};

// Libraries from which recruiting draws, and the heroes that are guaranteed after a number of draws.
struct DRRecruitLib : LibraryRow {
    static constexpr const char* Missing = "招募库.xlsx中找不到id={0}的数据！";

    IntLists BigGuarantLib; // guaranteed hero: [hero, weight]
    Ints ProbabilityUp;

    void Fields(Archive& a) override
    {
        AllLibraries(a("Id", Id))("BigGuarantLib", WithRule(BigGuarantLib, "none or [NewRoleBase, weight]"));
        a("ProbabilityUp", WithRule(ProbabilityUp, "NewRoleBase"));
    }
};

// A card group has one row per required player level. The last row that the player has reached is used.
struct DRCardPool : LibraryRow {
    int CardRewardGroup = 0;
    int CardRewardUnlock = 0; // required player level

    void Fields(Archive& a) override
    {
        a("Id", Id)("CardRewardGroup", CardRewardGroup)("CardRewardUnlock", CardRewardUnlock);
        ItemLibraries(a, "[Item or RelicStarLevelLib, least, most, weight]");
    }
};

}
