/*
 * Adds up the equipped chips once per skill, so that battle code can look up the sums without
 * asking for the equipment again.
 */
#include "game/battle/actors/role_chips.h"

#include "game/battle/combat/skill_manager.h"

namespace game {

void RoleSkillChipManager::Init(const SkillManager& skills)
{
    m_SkillChips.clear();
    for (const SkillData& skill : skills.All()) {
        // Creates an entry even without chips, which sets an empty skill apart from an unknown
        // one. Two chips of 50 give 100.
        auto& sums = m_SkillChips[skill.ID];
        for (const EquippedChip& chip : GetEquippedChips(skill.ID)) sums[chip.Type] += chip.Value;
    }
}

float RoleSkillChipManager::GetChipValue(int skillId, ChipType type) const
{
    const auto* chips = GetSkillChips(skillId);
    const auto found = chips ? chips->find(type) : std::map<ChipType, float>::const_iterator{};
    return chips && found != chips->end() ? found->second : 0;
}

const std::map<ChipType, float>* RoleSkillChipManager::GetSkillChips(int skillId) const
{
    const auto found = m_SkillChips.find(skillId);
    return found == m_SkillChips.end() ? nullptr : &found->second;
}

}
