#pragma once
#include "game/core/question.h"

#include <map>
#include <vector>

// What features outside of the battle add to a hero: equipped chips, relics, talents of a tower team.
namespace game {

class SkillManager;
enum class ChipType;
enum class TalentTypeEnum;

struct EquippedChip {
    ChipType Type = {};
    float Value = 0; // as its row has it: most are per mille
};
inline const Question<std::vector<EquippedChip>(int skillId)> GetEquippedChips{"GetEquippedChips"};
inline const Question<std::vector<std::pair<int, int>>(int roleId)> GetRelicPropertyAddition{
    "GetRelicPropertyAddition"}; // kind, per mille
inline const Question<float(TalentTypeEnum type)> GetTalentValueByType{"GetTalentValueByType", 0};

// The sums of the chips on each of a hero's skills.
class RoleSkillChipManager {
public:
    void Init(const SkillManager& skills);
    float GetChipValue(int skillId, ChipType type) const;              // 0: it has none
    const std::map<ChipType, float>* GetSkillChips(int skillId) const; // none: not a skill of his

private:
    std::map<int, std::map<ChipType, float>> m_SkillChips;
};

}
