#pragma once
#include "game/data/cell_readers.h"
#include "game/save/reward_data.h"
#include "game/save/views/reward_rows.h"

#include <vector>

namespace game {
struct LibraryRow;
enum class VipPrevilegeEnum;
}

// The one road for rewards: what tables, saves and draws name becomes views, and Grant gives it to the player.
namespace game::RewardUtility {

VOItemInfo FragmentsFor(int roleId); // replaces a hero that the player owns; star dust at the highest star
std::vector<VOUIItemInfo> AsReceived(std::vector<VOUIItemInfo> cells); // shows these in place of owned heroes

// Opens every box, gives new heroes, turns those who are owned into fragments and what cannot be kept into star dust,
// and adds the items with one save. Entry i of OriginUIItemInfos became entry i of NewUIItemInfos. The caller shows
// what was granted.
[[nodiscard]] CommonGetRewardFormData Grant(std::vector<VOUIItemInfo> offered, const std::string& reason);

// What a cell of the row names. Doubled, each item comes twice, the copies first and marked; a hero comes once. The
// VIP privilege adds its bonus at the end; 0: none, as for what an advert pays.
[[nodiscard]] CommonGetRewardFormData ReceiveReward(const DataRow& row, const IntLists& cell,
                                                    const std::string& reason, VipPrevilegeEnum privilege = {},
                                                    bool isDouble = false);

struct Picked {
    int Library = 0; // its place in LibWeight
    int Id = 0, Count = 1;
};
// What may be drawn of a library.
using Filter = Library (*)(int library, const Library& entries);
Library FilterFragments(int library, const Library& entries);
// Draws a library as the row's LibWeight says, then one of its entries. The factor scales what the NormalLib gives.
Picked Pick(const LibraryRow& row, float recruitFactor = 1, Filter filter = FilterFragments);
VOUIItemInfo Show(const Picked& picked);
inline VOUIItemInfo Draw(const LibraryRow& row, float recruitFactor = 1) { return Show(Pick(row, recruitFactor)); }
VOUIItemInfo GetRandomReward(bool isDouble, int boxId); // what a random box holds
VOUIItemInfo PropWeightReward(const Library& library, float recruitFactor = 1);
// Without fragments of special heroes who are not owned; all, when nothing else is left.
Library FilterRoleFragLib(const Library& library);
Library FilterWeaponFragLib(const Library& library);
std::vector<VOItemInfo> FilterFragLib(std::vector<VOItemInfo> items); // likewise, though nothing may be left

}
