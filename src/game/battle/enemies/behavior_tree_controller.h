#pragma once
#include "engine/trees/tree.h"

namespace game {

// Returns the behaviour tree that all ordinary zombies share. Needs no pool, because trees are shared assets.
class BehaviorTreeControllerComponent {
public:
    engine::Asset<engine::TreeAsset> GetValidExternalBehavior() { return engine::LoadTree("Trees/zombie"); }
};

}
