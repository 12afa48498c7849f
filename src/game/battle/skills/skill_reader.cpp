/*
 * Looks up one skill value by name in the hero's skill row and adds what chips and talents give,
 * scaled by `unit`.
 */
#include "game/battle/skills/skill_reader.h"

#include "engine/base/text.h"
#include "game/battle/actors/role_base.h"
#include "game/data/rows/heroes.h"

namespace game {

float HeroSkillReader::Number(std::string_view name, ChipType chip, TalentTypeEnum talent, float unit)
{
    float value = 0;
    if (name.empty()) {
    } else if (name == "every" || name == "chance" || name == "at") {
        value = m_Row.SkillTriggerValue;
    } else if (name == "range") {
        value = m_Row.SkillRange;
    } else if (name == "distance") {
        value = m_Row.SkillCastDistance;
    } else if (name == "seconds") {
        value = m_Row.SkillDuration;
    } else {
        const Texts& own = name == "damage" ? m_Row.SkillValue : m_Row.OtherParams;
        // OtherParams is read in call order and the name only serves the error text: Window, Hits
        // and Guard take entries 0, 1 and 2. Names handled above and "damage" do not advance
        // m_Next.
        const size_t index = name == "damage" ? 0 : m_Next++;
        if (index >= own.size()) engine::Fail("NewRoleSkill {0}: there is no {1}", m_Row.Id, name);
        value = engine::ToFloat(own[index]);
    }
    // A Percent passes 0.1 as `unit`, so a chip value of 50 adds 5 percentage points.
    if (chip != ChipType{}) value += m_Role.Bonuses().ChipValue(m_Row.SkillGroup, chip) * unit;
    if (talent != TalentTypeEnum::None) value += GetTalentValueByType(talent) * unit;
    return value;
}

}
