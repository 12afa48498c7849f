#pragma once
#include "game/battle/actors/scene_entity.h"
#include "game/core/entity_kinds.h"

#include <functional>
#include <optional>

namespace game {

// Around what things fall: the leader, or, where nobody leads, the middle of those who stand. None when all have
// fallen.
std::optional<engine::Vec3> MiddleOfTeam();

// Comes down below its canopy, sets down what it carries and is gone. Its object's first child is the canopy.
class Parachute : public SceneEntity {
public:
    static constexpr const engine::EntityKind& Kind = Kinds::Drop;
    static constexpr float FallTime = 2.5f; // seconds

protected:
    // `touch` when it reaches the ground, `land` so many seconds later.
    void Descend(engine::Vec3 target, std::function<void()> touch, float settle, std::function<void()> land);
};

}
