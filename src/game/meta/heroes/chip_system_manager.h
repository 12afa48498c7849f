#pragma once
#include "game/save/records/hero_records.h"
#include "game/save/saved_feature.h"

#include <span>
#include <vector>

namespace game {

struct DRSkillChipLib;

// Keeps the chips that change heroes' skills. A chip is bought once for diamonds; then it can be equipped and removed
// freely.
class ChipSystemManager : public SavedFeature<ChipSystemSave> {
public:
    ChipSystemManager();

    std::span<const DRSkillChipLib* const> GetSkillDrChipData(int skillId) const; // all chips for this skill
    // Returns a bought chip. null: the player has not bought it.
    const DBChipInfo* GetChip(int chipId) const { return const_cast<ChipSystemManager*>(this)->Find(chipId); }
    std::vector<DBChipInfo> GetUnlockChips(int skillId) const;      // chips that the player has bought for this skill
    std::vector<DBChipInfo> GetEquipChipDbInfos(int skillId) const; // chips equipped for this skill
    int CountChips(int roleId) const;                               // bought chips for all skills of the hero
    int GetChipCe(int skillId) const;                               // combat power that the equipped chips add

    // Buys a chip and equips it, or offers the shop if diamonds are missing. Fires DBSkillChipRelatedEvent, as do
    // EquipChip, UninstallChip and UninstallAllChip.
    void BuyChip(int roleId, int skillId, int chipId);
    void EquipChip(int roleId, int skillId, int chipId) { SetEquipped(roleId, skillId, chipId, true); }
    void UninstallChip(int roleId, int skillId, int chipId) { SetEquipped(roleId, skillId, chipId, false); }
    void UninstallAllChip(int roleId, int skillId);

private:
    void OnLoaded() override;
    void Subscribe() override;
    DBChipInfo* Find(int chipId);
    void SetEquipped(int roleId, int skillId, int chipId, bool isEquipped);
};

}
