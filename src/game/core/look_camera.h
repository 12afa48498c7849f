#pragma once
#include "engine/world/object.h"

namespace game {

class LookCamera : public engine::Component { // copies the direction of the main camera in every physics step
public:
    void OnPhysics(float elapsed) override;
};

}
