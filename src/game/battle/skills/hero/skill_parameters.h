#pragma once
#include <cstddef>
#include <string>

namespace game {

struct DRNewRoleSkill;

// Numbers that a skill reads from the lists of its row. A missing or misspelt one is an error with table and row.
float SkillValue(const DRNewRoleSkill& row, size_t index);
float OtherParam(const DRNewRoleSkill& row, size_t index);
float SkillNumber(const DRNewRoleSkill& row, const std::string& text);

}
