#pragma once
#include "engine/world/object.h"

namespace game {

// On one of the crowd: it is seen for a moment behind the loading page, so that the first real one halts nothing.
class PreDealShaderWarmUp : public engine::Component {
public:
    void OnStart() override;
};

}
