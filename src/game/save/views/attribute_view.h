#pragma once
#include "engine/base/ordered_map.h"

#include <string>

namespace game {

enum class AttributeTypeEnum;

// Attribute values, such as attack and health, that a hero, weapon or monster has in battle.
class VOAttributeInfo {
public:
    VOAttributeInfo() = default;
    VOAttributeInfo(std::initializer_list<std::pair<AttributeTypeEnum, float>> values);

    void SetFloatValue(AttributeTypeEnum attributeType, float value)
    {
        m_FloatValueDict.Set(int(attributeType), value);
    }
    float GetValue(AttributeTypeEnum attributeType) const; // throws if the type is missing
    VOAttributeInfo& AddAttributeInfo(const VOAttributeInfo& other);
    // Scales all values except movement and attack speed. Cuts off the decimals of the scaled values.
    VOAttributeInfo& ScaleAttribute(float factor);
    std::string ToString() const;

private:
    engine::OrderedMap<int, float> m_FloatValueDict;
};

}
