#pragma once
#include "engine/world/object.h"

namespace game {

// Belongs on an ordinary enemy shown for a moment behind the loading page. This compiles its shaders, so that the
// first enemy in the battle does not interrupt the game.
class PreDealShaderWarmUp : public engine::Component {
public:
    void OnStart() override;
};

}
