#pragma once
#include "engine/world/object.h"

#include <vector>

namespace game::PhysicsUtility {

// The nearest collider's object; none within the radius.
engine::SceneObject* FindNearestGameObject(engine::Vec3 center, float maxRadius, engine::LayerMask layers);

// Objects that touch the outer circle and stand outside of the inner one. `found` is emptied first.
void FindNearestGameObjectList(engine::Vec3 center, float minRadius, float maxRadius, engine::LayerMask layers,
                               std::vector<engine::SceneObject*>& found);

}
