#pragma once
#include "engine/world/object.h"

namespace engine {

// Puts into a figure's hands what its model holds, for pictures and films. In a fight weapons are entities.
class HeldThings : public Component {
public:
    void OnEnable() override;

private:
    bool m_IsHeld = false;
};

}
