/*
 * Builds the item data for display from an id and a number. The item table gives the type, sorting
 * and conversion values, and the type then decides which picture and which text keys are used. The
 * constructors for popup cells and saved records delegate to the same one, so these rules exist
 * once.
 */
#include "game/save/views/item_view.h"

#include "engine/app/texts.h"
#include "game/core/enums/states.h"
#include "game/data/rows/goods.h"
#include "game/data/tables.h"
#include "game/save/records/progress_records.h"
#include "game/save/views/pictures.h"

namespace game {

VOItemInfo::VOItemInfo(int id, int num, bool isVip) : Id(id), Num(num), IsVip(isVip)
{
    const DRItem& row = GetDRItem(id);
    ItemType = row.ItemType;
    StoreHouseSort = row.StoreHouseSort;
    ItemQuality = row.ItemQuality;
    TransformStarDust = row.TransformStarDust;
    TransformDiamond = row.TransformDiamond;
    RandomBoxId = row.RandomBoxId;
    InBackpack = row.Backpackdisplay != 0;
    BackpackSort = row.Backpacksort;

    // The division drops the last digit: fragment 1012 belongs to owner 101. The result is used
    // only for the two fragment types.
    const int owner = id / 10; // id of the fragment's hero or weapon
    std::string kind = "item_" + std::to_string(id);
    if (ItemType == ItemTypeEnum::ROLE_FRAG) {
        Icon = Pictures::RoleFragment(owner);
        kind = "piece_role_" + std::to_string(owner);
    } else if (ItemType == ItemTypeEnum::WEAPON_FRAG) {
        Icon = Pictures::WeaponFragment(owner);
        // Weapon fragments use the owner for the picture but the full id for the texts: 1012 gives
        // piece_weapon_1012, while a hero fragment with that id gives piece_role_101.
        kind = "piece_weapon_" + std::to_string(id);
    } else {
        Icon = Pictures::Item(id);
    }
    Name = engine::Text("text_name_" + kind);
    Desc = engine::Text("text_des_" + kind);
}

VOItemInfo::VOItemInfo(const VOUIItemInfo& cell) : VOItemInfo(cell.ID, cell.Number, cell.IsVip)
{
    IsDouble = cell.PropSituation == PropSituation::Added;
}

VOItemInfo::VOItemInfo(const DBItemInfo& saved) : VOItemInfo(saved.id, saved.num) {}

VOItemInfo VOItemInfo::CopySelf() const
{
    VOItemInfo copy = *this;
    copy.IsDouble = copy.IsVip = false;
    return copy;
}

VOUIItemInfo VOUIItemInfo::CopySelf() const
{
    VOUIItemInfo copy = *this;
    // Discards a displayed number that differs from the real one, so the copy shows what Number
    // holds.
    copy.ShowNumber = Number;
    copy.IsVip = false;
    return copy;
}

}
