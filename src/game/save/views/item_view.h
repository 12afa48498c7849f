#pragma once
#include <string>
#include <vector>

namespace game {

struct DBItemInfo;
struct VOUIItemInfo;
enum class ItemIdEnum;
enum class ItemTypeEnum;
enum class UIItemTypeEnum;

// One item with a count, as its row and the player's language describe it.
struct VOItemInfo {
    int Id = 0; // 0: none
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
    bool IsVip = false; // from the VIP bonus

    VOItemInfo() = default;
    VOItemInfo(int id, int num, bool isVip = false);
    VOItemInfo(ItemIdEnum id, int num) : VOItemInfo(int(id), num) {}
    explicit VOItemInfo(const VOUIItemInfo& cell);
    explicit VOItemInfo(const DBItemInfo& saved);
    VOItemInfo CopySelf() const; // neither doubled nor VIP
};

// What one reward looks like in a list: an item, fragments, a box or a hero.
struct VOUIItemInfo {
    int Number = 0;
    int ID = 0; // of the item or the hero
    std::string Icon;
    UIItemTypeEnum Type = {};
    int StoreHouseSort = 0;
    std::string ItemName, ItemDes;
    int ShowNumber = 0;    // written on the cell
    int Quality = 0;       // its frame; a hero's star + 2
    int PropSituation = 0; // see PropSituation
    int RandomBoxId = 0;
    bool IsNew = false; // a hero whom the player did not own
    bool IsVip = false; // from the VIP bonus: neither merged nor doubled

    void SetNumber(int number) { Number = ShowNumber = number; }
    VOUIItemInfo CopySelf() const; // shows its real number, and is not VIP
};

struct VOSelectBoxItemInfo { // what one box may become
    VOItemInfo Reward;
    int SelectNum = 0; // boxes that do
};

// Boxes to choose from, and what is chosen: SelectNum is the sum over AllReward, and at most BoxNum.
struct VOSelectBoxPopupInfo {
    int BoxId = 0;
    std::string BoxName, BoxLevel, BoxIcon; // BoxLevel: its frame
    int BoxNum = 0, SelectNum = 0;
    std::vector<VOSelectBoxItemInfo> AllReward;
};

}
