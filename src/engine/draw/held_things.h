#pragma once
#include "engine/world/object.h"

namespace engine {

// Puts the weapons of a figure's model into its hands, for pictures and cutscenes. In battles weapons are separate
// entities.
class HeldThings : public Component {
public:
    void OnEnable() override;

private:
    bool m_IsHeld = false;
};

}
