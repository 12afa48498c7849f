#pragma once
#include "game/data/cell_readers.h"
#include "game/save/records/progress_records.h"
#include "game/save/saved_feature.h"
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

// The player's bag: how many of each item. Every change is saved before it is told.
class ItemManager : public SavedFeature<ItemSave> {
public:
    ItemManager();

    void AddItem(int itemId, int addNum, const std::string& method); // below 1: nothing
    void AddItem(ItemIdEnum itemId, int addNum, const std::string& method) { AddItem(int(itemId), addNum, method); }
    void AddItemList(const std::vector<VOItemInfo>& items, const std::string& method); // one save for all
    bool RemoveItem(int itemId, int removeNum, const std::string& reason); // false: not enough, and nothing changes
    bool RemoveItem(ItemIdEnum itemId, int removeNum, const std::string& reason)
    {
        return RemoveItem(int(itemId), removeNum, reason);
    }
    // Takes the whole price or nothing of it. A DBService::Transaction writes it together with what it pays for.
    bool Pay(const std::vector<Reward>& costs, const std::string& reason);
    const Reward* FindMissing(const std::vector<Reward>& costs) const; // the first that the bag does not cover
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
    std::vector<VOItemInfo> GetAllItemInfo() const;  // in the order in which they first came
    std::vector<VOItemInfo> GetBackpackInfo() const; // what the bag shows, sorted

    // Boxes to choose from
    bool HasSelectBox() const;
    std::vector<VOItemInfo> GetSelectBoxReward(int boxId) const; // all that one may become
    VOSelectBoxPopupInfo GetSelectBoxInfo(int boxId) const; // nothing is chosen yet; without what he may not have
    void UseSelectBox(int boxId, int boxNum, const std::vector<VOItemInfo>& reward); // fires DBSelectBoxExchangeEvent

    // Fragments of a hero who cannot rise further turn to star dust.
    VOItemInfo GetTransformItemInfo(const VOItemInfo& item) const;

private:
    void Complete() override;
    void Listen() override;
    void AddItemToDB(const VOItemInfo& item, const std::string& method);
};

}
