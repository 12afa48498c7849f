/*
 * Converts text entries of a skill's row to floats; a missing or unreadable entry ends in
 * engine::Fail with the row's Id.
 */
#include "game/battle/skills/hero/skill_parameters.h"

#include "engine/base/text.h"
#include "game/data/rows/heroes.h"

namespace game {

namespace {
const std::string& At(const DRNewRoleSkill& row, const char* column, const Texts& values, size_t index)
{
    // Indexes count from 0: a list of three values accepts 0 to 2.
    if (index >= values.size()) engine::Fail("NewRoleSkill {0}: {1} has no value {2}", row.Id, column, index);
    return values[index];
}
}

float SkillNumber(const DRNewRoleSkill& row, const std::string& text)
{
    // Caught only to add the row to the message. Fail must not return, as no value follows.
    try {
        return engine::ToFloat(text);
    } catch (const std::exception& error) {
        engine::Fail("NewRoleSkill {0}: {1}", row.Id, error.what());
    }
}

float SkillValue(const DRNewRoleSkill& row, size_t index)
{
    return SkillNumber(row, At(row, "SkillValue", row.SkillValue, index));
}
float OtherParam(const DRNewRoleSkill& row, size_t index)
{
    return SkillNumber(row, At(row, "OtherParams", row.OtherParams, index));
}

}
