#pragma once
#include "engine/trees/tree.h"

namespace game {

// The one tree of all ordinary zombies. Trees are shared and cost nothing to hand out, so nothing is kept ready.
class BehaviorTreeControllerComponent {
public:
    engine::Asset<engine::TreeAsset> GetValidExternalBehavior() { return engine::LoadTree("Trees/zombie"); }
};

}
