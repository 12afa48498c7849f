/*
 * Keeps attribute values in a map keyed by the number of the attribute type, and adds, scales and
 * prints them; the names of the types are needed only for texts.
 */
#include "game/save/views/attribute_view.h"

#include "engine/base/type_names.h"
#include "game/core/enums/attributes.h"

#include <cmath>

namespace game {

namespace {
std::string_view NameOf(int type)
{
    // The names end at ADD_DAMAGE_MULTIPLE. A number outside this range gives an empty name
    // instead of a read past the array.
    static constexpr auto names = engine::NamesUpTo<AttributeTypeEnum::ADD_DAMAGE_MULTIPLE>();
    return type >= 0 && size_t(type) < names.size() ? names[size_t(type)] : std::string_view();
}
}

VOAttributeInfo::VOAttributeInfo(std::initializer_list<std::pair<AttributeTypeEnum, float>> values)
{
    for (const auto& [type, value] : values) SetFloatValue(type, value);
}

float VOAttributeInfo::GetValue(AttributeTypeEnum attributeType) const
{
    if (const float* value = m_FloatValueDict.Find(int(attributeType))) return *value;
    engine::Fail("找不到属性值attributeType = {0}!", NameOf(int(attributeType)));
}

VOAttributeInfo& VOAttributeInfo::AddAttributeInfo(const VOAttributeInfo& other)
{
    for (const auto& [type, value] : other.m_FloatValueDict) m_FloatValueDict[type] += value;
    return *this;
}

VOAttributeInfo& VOAttributeInfo::ScaleAttribute(float factor)
{
    for (auto& [type, value] : m_FloatValueDict) {
        // Speeds stay as they are. Other values are cut toward zero: 15 scaled by 1.25 is 18.75
        // and becomes 18. Scaling again by 1.25 gives 22, while a single scaling by 1.5625 gives
        // 23, so the number of steps matters.
        if (type != int(AttributeTypeEnum::ATTACK_SPEED) && type != int(AttributeTypeEnum::MOVE_SPEED))
            value = std::trunc(value * factor);
    }
    return *this;
}

std::string VOAttributeInfo::ToString() const
{
    std::string text = "属性详情：";
    for (const auto& [type, value] : m_FloatValueDict) text += engine::Format("{0} : {1} | ", NameOf(type), value);
    return text;
}

}
