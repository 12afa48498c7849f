#pragma once
#include "engine/base/fields.h"
#include "engine/world/object.h"

namespace game {

// A component of shots that are too fast to be seen. When the shot ends, its path glows for a moment.
class ShotTrace : public engine::Component {
public:
    void Show(engine::Vec3 from, engine::Vec3 to) const;
    void Fields(engine::Archive& a) override { a("colour", m_Color)("width", m_Width); }

private:
    engine::Color m_Color;
    float m_Width = 0.12f;
};

}
