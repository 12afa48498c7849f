/*
 * Keeps the list of bought chips in the save and answers what they add to a skill. Table rows
 * supply the price, type, value and power, while the save holds only ids and flags, so most reads
 * join the two through RowOf. Battle and hero code can ask through the two queries set in
 * Subscribe. Each change edits m_Saved, calls Save and then fires DBSkillChipRelatedEvent, so
 * listeners see the new state.
 */
#include "game/meta/heroes/chip_system_manager.h"

#include "engine/app/tables.h"
#include "game/battle/actors/role_chips.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/meta/heroes/role_events.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/save/known_rows.h"

#include <algorithm>

namespace game {

namespace {
// Null if the table no longer has the chip, which an older save can still contain.
const DRSkillChipLib* RowOf(const DBChipInfo& chip) { return engine::Rows<DRSkillChipLib>().Find(chip.ChipId); }
}

ChipSystemManager::ChipSystemManager() : SavedFeature(Constant::DBModule::ChipSystem) {}

void ChipSystemManager::OnLoaded()
{
    // Only looks up each row and drops the result. The entries stay in the save, and
    // GetUnlockChips and GetChipCe skip those without a row.
    for (const DBChipInfo& chip : m_Saved.chipSystemInfo.ChipInfos) FindRowOrLog<DRSkillChipLib>("chip", chip.ChipId);
}

void ChipSystemManager::Subscribe()
{
    // The qualifier is needed, because inside the class the plain name means the member function.
    game::GetChipCe.SetHandler(m_Scope, [this](int skillId) { return GetChipCe(skillId); });
    GetEquippedChips.SetHandler(m_Scope, [this](int skillId) {
        std::vector<EquippedChip> equipped;
        // RowOf needs no null check here, since GetUnlockChips has already removed chips without a
        // row.
        for (const DBChipInfo& chip : GetEquipChipDbInfos(skillId))
            equipped.push_back({RowOf(chip)->Chiptype, RowOf(chip)->Chipvalue});
        return equipped;
    });
}

std::span<const DRSkillChipLib* const> ChipSystemManager::GetSkillDrChipData(int skillId) const
{
    return engine::Rows<DRSkillChipLib>().Where<&DRSkillChipLib::SkillId>(skillId);
}

DBChipInfo* ChipSystemManager::Find(int chipId)
{
    auto& chips = m_Saved.chipSystemInfo.ChipInfos;
    const auto chip =
        std::find_if(chips.begin(), chips.end(), [&](const auto& item) { return item.ChipId == chipId; });
    // Points into the saved list, so it becomes invalid when BuyChip adds a chip. Do not keep it.
    return chip == chips.end() ? nullptr : &*chip;
}

std::vector<DBChipInfo> ChipSystemManager::GetUnlockChips(int skillId) const
{
    // Works on a copy, so erasing here leaves the save untouched, and changes to the result are
    // not saved.
    std::vector<DBChipInfo> chips = m_Saved.chipSystemInfo.ChipInfos;
    std::erase_if(chips, [&](const DBChipInfo& chip) { return chip.SkillId != skillId || !RowOf(chip); });
    return chips;
}

std::vector<DBChipInfo> ChipSystemManager::GetEquipChipDbInfos(int skillId) const
{
    std::vector<DBChipInfo> chips = GetUnlockChips(skillId);
    std::erase_if(chips, [](const DBChipInfo& chip) { return !chip.IsEquipment; });
    return chips;
}

int ChipSystemManager::CountChips(int roleId) const
{
    int chips = 0;
    for (const int skill : GetDRRoleBaseNew(roleId).RoleSkill) chips += int(GetUnlockChips(skill).size());
    return chips;
}

int ChipSystemManager::GetChipCe(int skillId) const
{
    int power = 0;
    // Reads the list without copying it, because every view of a hero calls this function.
    for (const DBChipInfo& chip : m_Saved.chipSystemInfo.ChipInfos) {
        // Must apply the same conditions as GetEquipChipDbInfos, or the power shown would differ
        // from the chips that take effect.
        const DRSkillChipLib* row = chip.SkillId == skillId && chip.IsEquipment ? RowOf(chip) : nullptr;
        if (row) power += row->ChipCE;
    }
    return power;
}

void ChipSystemManager::BuyChip(int roleId, int skillId, int chipId)
{
    const DRSkillChipLib& row = GetOneChipsLib(chipId);
    if (row.SkillId != skillId) engine::Fail("chip {0} does not belong to skill {1}", chipId, skillId);
    // A second purchase takes no diamonds and reports FAILURE. Missing diamonds, in contrast, end
    // the call below without an event.
    if (GetChip(chipId))
        return Fire(DBSkillChipRelatedEvent{{DBResponseResultEnum::FAILURE}, ChipNotifyEnum::BUY, roleId});
    if (!RequireItems(ItemIdEnum::Diamond, row.UnlockDiamonds, {UIFormId::RoleEquipCultivateForm})) return;

    // Lives until the function returns, so adding the chip, removing the diamonds and firing the
    // events all happen inside one transaction.
    const DBService::Transaction purchase;
    m_Saved.chipSystemInfo.ChipInfos.push_back({skillId, chipId, true, true});
    Save();
    Fire(ItemReport{true, chipId, 1, Format("购买角色{0}技能{1}芯片{2}", roleId, skillId, chipId), ItemReport::Chip});
    The<ItemManager>().RemoveItem(ItemIdEnum::Diamond, row.UnlockDiamonds,
                                  Format("角色{0}技能{1}芯片{2}解锁消耗", roleId, skillId, chipId));
    // Counted after the chip was added, so the number includes it. The other events in this class
    // carry no count.
    Fire(DBSkillChipRelatedEvent{{}, ChipNotifyEnum::BUY, roleId, CountChips(roleId)});
}

void ChipSystemManager::SetEquipped(int roleId, int skillId, int chipId, bool isEquipped)
{
    DBChipInfo* chip = Find(chipId);
    // A chip that is not bought, or belongs to another skill, is ignored without an event. Setting
    // the state it already has still saves and fires.
    if (!chip || chip->SkillId != skillId) return;
    chip->IsEquipment = isEquipped;
    Save();
    Fire(DBSkillChipRelatedEvent{{}, isEquipped ? ChipNotifyEnum::EQUIPMENT : ChipNotifyEnum::UNINSTALL, roleId});
}

void ChipSystemManager::UninstallAllChip(int roleId, int skillId)
{
    if (GetUnlockChips(skillId).empty()) return;
    // Changes the saved entries themselves, because GetUnlockChips returns copies. The check above
    // avoids a save and an event when the skill has no chips.
    for (DBChipInfo& chip : m_Saved.chipSystemInfo.ChipInfos) {
        if (chip.SkillId == skillId) chip.IsEquipment = false;
    }
    Save();
    Fire(DBSkillChipRelatedEvent{{}, ChipNotifyEnum::UNINSTALL, roleId});
}

}
