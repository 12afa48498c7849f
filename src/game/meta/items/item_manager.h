#pragma once
#include "game/data/cell_readers.h"
#include "game/save/records/progress_records.h"
#include "game/save/saved_feature.h"
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

// The player's bag: the amount owned of each item. Every change is saved before its event fires.
class ItemManager : public SavedFeature<ItemSave> {
public:
    ItemManager();

    void AddItem(int itemId, int addNum, const std::string& method); // addNum below 1: nothing changes
    void AddItem(ItemIdEnum itemId, int addNum, const std::string& method) { AddItem(int(itemId), addNum, method); }
    void AddItemList(const std::vector<VOItemInfo>& items, const std::string& method); // saves once for all items
    bool RemoveItem(int itemId, int removeNum, const std::string& reason); // false: not enough items, nothing changed
    bool RemoveItem(ItemIdEnum itemId, int removeNum, const std::string& reason)
    {
        return RemoveItem(int(itemId), removeNum, reason);
    }
    // Removes the whole price, or nothing if the player has too little. Use a DBService::Transaction to save the
    // price together with the goods.
    bool Pay(const std::vector<Reward>& costs, const std::string& reason);
    // First cost that the player cannot pay; null: all can be paid.
    const Reward* FindMissing(const std::vector<Reward>& costs) const;
    bool RemoveItemHas(int itemId, const std::string& reason)
    {
        return RemoveItem(itemId, GetItemNum(itemId), reason);
    }

    int GetItemNum(int itemId) const;
    int GetItemNum(ItemIdEnum itemId) const { return GetItemNum(int(itemId)); }
    VOItemInfo GetItemInfo(int itemId) const { return {itemId, GetItemNum(itemId)}; }
    bool IsEnoughItem(int itemId, int checkNum) const { return GetItemNum(itemId) >= checkNum; }
    bool IsEnoughItem(ItemIdEnum itemId, int checkNum) const { return IsEnoughItem(int(itemId), checkNum); }
    bool IsEnoughRoleFrag(int roleId, int checkNum) const;
    std::vector<VOItemInfo> GetAllItemInfo() const;  // in the order in which the player first received the items
    std::vector<VOItemInfo> GetBackpackInfo() const; // items that the bag page shows, sorted

    // True if the player owns a choice box: a box whose reward the player chooses.
    bool HasSelectBox() const;
    std::vector<VOItemInfo> GetSelectBoxReward(int boxId) const; // all rewards that the box offers
    // Returns the rewards to choose from, without fragments of special heroes that the player does not own.
    VOSelectBoxPopupInfo GetSelectBoxInfo(int boxId) const;
    // Grants the chosen rewards; fires DBSelectBoxExchangeEvent.
    void UseSelectBox(int boxId, int boxNum, const std::vector<VOItemInfo>& reward);

    // Returns what the player receives instead of `item`: star dust for fragments of a hero at the highest star.
    VOItemInfo GetTransformItemInfo(const VOItemInfo& item) const;

private:
    void OnLoaded() override;
    void Subscribe() override;
    void AddItemToDB(const VOItemInfo& item, const std::string& method);
};

}
