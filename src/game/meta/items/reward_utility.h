#pragma once
#include "game/data/cell_readers.h"
#include "game/save/reward_data.h"
#include "game/save/views/reward_rows.h"

#include <vector>

namespace game {
struct LibraryRow;
enum class VipPrevilegeEnum;
}

// Reads rewards from tables and saves, draws random rewards, converts them to views, and grants them with Grant.
namespace game::RewardUtility {

// Returns the fragments that replace a hero whom the player already owns, or star dust if this hero has the highest
// star.
VOItemInfo FragmentsFor(int roleId);
// Replaces owned heroes with fragments, for display.
std::vector<VOUIItemInfo> ReplaceOwnedHeroes(std::vector<VOUIItemInfo> cells);

// Grants the rewards: opens every box, unlocks new heroes, turns owned heroes into fragments and useless fragments
// into star dust, and adds all items with one save. NewUIItemInfos[i] is what OriginUIItemInfos[i] became. The caller
// shows the result.
[[nodiscard]] CommonGetRewardFormData Grant(std::vector<VOUIItemInfo> offered, const std::string& reason);

// Grants the rewards in a table cell. isDouble: grants items twice, heroes once; the extra items come first, marked
// with IsDouble. `privilege` adds a VIP bonus at the end; 0: no bonus, as for rewards from adverts.
[[nodiscard]] CommonGetRewardFormData ReceiveReward(const DataRow& row, const IntLists& cell,
                                                    const std::string& reason, VipPrevilegeEnum privilege = {},
                                                    bool isDouble = false);

struct DrawnEntry {
    int Library = 0; // index in LibWeight
    int Id = 0, Count = 1;
};
// Function that returns those entries of a library that can be chosen as a reward.
using Filter = Library (*)(int library, const Library& entries);
Library FilterFragments(int library, const Library& entries);
// Chooses a library by the row's LibWeight, then one of its entries. recruitFactor multiplies the amounts from
// NormalLib.
DrawnEntry DrawEntry(const LibraryRow& row, float recruitFactor = 1, Filter filter = FilterFragments);
VOUIItemInfo ToUIItemInfo(const DrawnEntry& drawn);
inline VOUIItemInfo DrawReward(const LibraryRow& row, float recruitFactor = 1)
{
    return ToUIItemInfo(DrawEntry(row, recruitFactor));
}
VOUIItemInfo GetRandomReward(bool isDouble, int boxId); // draws the content of a random box
VOUIItemInfo PropWeightReward(const Library& library, float recruitFactor = 1);
// Removes fragments of special heroes that the player does not own. If nothing would remain, returns the whole
// library.
Library FilterRoleFragLib(const Library& library);
Library FilterWeaponFragLib(const Library& library);
// Removes fragments of special heroes whom the player does not own, and of their weapons. The result can be empty.
std::vector<VOItemInfo> FilterFragLib(std::vector<VOItemInfo> items);
}
