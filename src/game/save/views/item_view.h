#pragma once
#include <string>
#include <vector>

namespace game {

struct DBItemInfo;
struct VOUIItemInfo;
enum class ItemIdEnum;
enum class ItemTypeEnum;
enum class UIItemTypeEnum;

// An item with a count, and its name, picture and other data in the player's language.
struct VOItemInfo {
    int Id = 0; // 0: no item
    ItemTypeEnum ItemType = {};
    int StoreHouseSort = 0, ItemQuality = 0;
    int Num = 0;
    std::string Icon, Name, Desc;
    int TransformStarDust = 0;
    float TransformDiamond = 0;
    int RandomBoxId = 0;
    bool InBackpack = false;
    int BackpackSort = 0;
    bool IsDouble = false;
    bool IsVip = false; // true: the player's VIP grade added this item

    VOItemInfo() = default;
    VOItemInfo(int id, int num, bool isVip = false);
    VOItemInfo(ItemIdEnum id, int num) : VOItemInfo(int(id), num) {}
    explicit VOItemInfo(const VOUIItemInfo& cell);
    explicit VOItemInfo(const DBItemInfo& saved);
    VOItemInfo CopySelf() const; // returns a copy with IsDouble and IsVip reset
};

// A reward as shown in a list: an item, fragments, a box or a hero.
struct VOUIItemInfo {
    int Number = 0;
    int ID = 0; // item id or hero id
    std::string Icon;
    UIItemTypeEnum Type = {};
    int StoreHouseSort = 0;
    std::string ItemName, ItemDes;
    int ShowNumber = 0;    // number written on the cell
    int Quality = 0;       // colour of the frame; for a hero: stars + 2
    int PropSituation = 0; // sign on the item in lists: a constant from the namespace PropSituation
    int RandomBoxId = 0;
    bool IsNew = false; // true: a hero that the player did not own before
    bool IsVip = false; // true: the player's VIP grade added this reward; never merged or doubled

    void SetNumber(int number) { Number = ShowNumber = number; }
    VOUIItemInfo CopySelf() const; // returns a copy with ShowNumber = Number and IsVip reset
};

struct VOSelectBoxItemInfo { // one of the rewards that a select box offers
    VOItemInfo Reward;
    int SelectNum = 0; // number of boxes to exchange for this reward
};

// The player's boxes of one kind and the rewards chosen for them. SelectNum: sum over AllReward, at most BoxNum.
struct VOSelectBoxPopupInfo {
    int BoxId = 0;
    std::string BoxName, BoxLevel, BoxIcon; // BoxLevel: picture of the frame around the icon
    int BoxNum = 0, SelectNum = 0;
    std::vector<VOSelectBoxItemInfo> AllReward;
};

}
