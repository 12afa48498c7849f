#pragma once
#include "engine/gui/widget.h"
#include "game/core/engine_names.h"
#include "game/save/views/item_view.h"

// Data for forms that the game does not have yet.
namespace game {

struct VOChipInfo { // a skill chip in the bag
    int ChipID = 0, RoleID = 0;
    std::string ChipName, ChipIcon;
    int ChipPart = 0, ChipStar = 0, ChipLevel = 0, ChipMaxLevel = 0;
    std::vector<std::string> ChipPropertyList, ChipSuitInfoList;
    bool IsLock = false, IsNewGain = false;
    std::vector<VOItemInfo> RecoveryRewardList; // items that the player gets for taking the chip apart
};

struct VOBagItemInfo { // a slot of the bag: an item or a chip
    static constexpr int Chip = 3;
    int ItemId = 0;
    int ItemType = 0; // `Chip`, or the item's StoreHouseSort
    VOUIItemInfo ItemInfo;
    VOChipInfo ChipInfo;

    explicit VOBagItemInfo(VOUIItemInfo cell)
        : ItemId(cell.ID), ItemType(cell.StoreHouseSort), ItemInfo(std::move(cell))
    {}
    explicit VOBagItemInfo(VOChipInfo chip) : ItemId(chip.ChipID), ItemType(Chip), ChipInfo(std::move(chip)) {}
};

struct VOFunctionUnlockInfo { // a feature of the game that a player level unlocks
    int FunctionType;
    std::string FunctionName, FunctionIcon; // names of pictures without their package
    int LimitLevel;

    VOFunctionUnlockInfo(int functionType, int limitLevel)
        : FunctionType(functionType), FunctionName("FunctionName" + std::to_string(functionType)),
          FunctionIcon("function_" + std::to_string(functionType)), LimitLevel(limitLevel)
    {}
};

struct VOFunctionUnlockAniData { // data for the icon of an unlocked function that flies to its button
    Ref<engine::Widget> Root;
    std::string Icon;
    Vec2 Target;
};

}
