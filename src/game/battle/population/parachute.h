#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/core/entity_kinds.h"

#include <functional>

namespace game {

// Carries something down, releases it on the ground and vanishes. The first child of its object is the canopy.
class Parachute : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;
    static constexpr float FallTime = 2.5f; // seconds until the load reaches the ground

protected:
    // Calls `onTouchdown` when the load reaches the ground, and `onLanded` after another `settleSeconds`.
    void Descend(engine::Vec3 target, std::function<void()> onTouchdown, float settleSeconds,
                 std::function<void()> onLanded);
};

}
