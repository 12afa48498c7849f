#pragma once
#include "engine/base/ordered_map.h"

#include <string>

namespace game {

enum class AttributeTypeEnum;

// A set of attribute values: what a hero's growth, a weapon or a monster's row brings into a fight.
class VOAttributeInfo {
public:
    VOAttributeInfo() = default;
    VOAttributeInfo(std::initializer_list<std::pair<AttributeTypeEnum, float>> values);

    void SetFloatValue(AttributeTypeEnum attributeType, float value)
    {
        m_FloatValueDict.Set(int(attributeType), value);
    }
    float GetValue(AttributeTypeEnum attributeType) const; // missing: an error with the type
    VOAttributeInfo& AddAttributeInfo(const VOAttributeInfo& other);
    VOAttributeInfo& ScaleAttribute(float factor); // cut to whole numbers; the two speeds stay
    std::string ToString() const;

private:
    engine::OrderedMap<int, float> m_FloatValueDict;
};

}
