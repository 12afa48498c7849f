#pragma once
#include "game/save/records/hero_records.h"
#include "game/save/saved_feature.h"

#include <span>
#include <vector>

namespace game {

struct DRSkillChipLib;

// Chips change a hero's skills. One is bought once, for diamonds, and then worn or not.
class ChipSystemManager : public SavedFeature<ChipSystemSave> {
public:
    ChipSystemManager();

    std::span<const DRSkillChipLib* const> GetSkillDrChipData(int skillId) const; // all that there are for it
    const DBChipInfo* GetChip(int chipId) const                                   // none: not bought
    {
        return const_cast<ChipSystemManager*>(this)->Find(chipId);
    }
    std::vector<DBChipInfo> GetUnlockChips(int skillId) const;      // bought
    std::vector<DBChipInfo> GetEquipChipDbInfos(int skillId) const; // worn
    int CountChips(int roleId) const;                               // bought, for all skills of a hero
    int GetChipCe(int skillId) const;                               // what the worn ones add to its power

    // Each answers by DBSkillChipRelatedEvent.
    void BuyChip(int roleId, int skillId, int chipId); // and worn at once; too few diamonds: the shop is offered
    void EquipChip(int roleId, int skillId, int chipId) { Wear(roleId, skillId, chipId, true); }
    void UninstallChip(int roleId, int skillId, int chipId) { Wear(roleId, skillId, chipId, false); }
    void UninstallAllChip(int roleId, int skillId);

private:
    void Complete() override;
    void Listen() override;
    DBChipInfo* Find(int chipId);
    void Wear(int roleId, int skillId, int chipId, bool isWorn);
};

}
