#pragma once
#include "engine/world/physics.h"

#include <vector>

namespace game::PhysicsUtility {

// The nearest collider's object; none within the radius.
engine::SceneObject* FindNearestGameObject(engine::Vec3 center, float maxRadius, engine::LayerMask layers);

// Objects that touch the outer circle and stand outside of the inner one. `found` is emptied first.
void FindNearestGameObjectList(engine::Vec3 center, float minRadius, float maxRadius, engine::LayerMask layers,
                               std::vector<engine::SceneObject*>& found);

// What a ray meets: from the camera through a place on the screen, the nearest first, and between two points.
std::vector<engine::RayHit> RayCheckFromUICamera(engine::Vec2 screen, engine::LayerMask layers, float distance);
std::optional<engine::RayHit> RayCheckFromPos(engine::Vec3 from, engine::Vec3 to, engine::LayerMask layers,
                                              float distance);

}
