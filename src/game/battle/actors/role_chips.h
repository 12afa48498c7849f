#pragma once
#include "game/core/query.h"

#include <map>
#include <vector>

// Bonuses for heroes from features outside of the battle: equipped chips, relics, and talents of a tower team.
namespace game {

class SkillManager;
enum class ChipType;
enum class TalentTypeEnum;

struct EquippedChip {
    ChipType Type = {};
    float Value = 0; // value as in the chip's table row; usually per mille
};
inline const Query<std::vector<EquippedChip>(int skillId)> GetEquippedChips{"GetEquippedChips"};
inline const Query<std::vector<std::pair<int, int>>(int roleId)> GetRelicPropertyAddition{
    "GetRelicPropertyAddition"}; // returns pairs: kind of bonus, value per mille
inline const Query<float(TalentTypeEnum type)> GetTalentValueByType{"GetTalentValueByType", 0};

// Adds up the chip values for each skill of a hero.
class RoleSkillChipManager {
public:
    void Init(const SkillManager& skills);
    float GetChipValue(int skillId, ChipType type) const;              // 0: no such chip
    const std::map<ChipType, float>* GetSkillChips(int skillId) const; // null: the hero does not have this skill

private:
    std::map<int, std::map<ChipType, float>> m_SkillChips;
};

}
