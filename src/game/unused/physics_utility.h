#pragma once
#include "engine/world/physics.h"

#include <vector>

namespace game::PhysicsUtility {

// Returns the object of the nearest collider; null: none within the radius.
engine::SceneObject* FindNearestGameObject(engine::Vec3 center, float maxRadius, engine::LayerMask layers);

// Finds objects that touch the outer circle but not the inner one. Empties `found` first.
void FindNearestGameObjectList(engine::Vec3 center, float minRadius, float maxRadius, engine::LayerMask layers,
                               std::vector<engine::SceneObject*>& found);

// RayCheckFromUICamera casts a ray from the camera through `screen` and returns all hits, nearest first.
std::vector<engine::RayHit> RayCheckFromUICamera(engine::Vec2 screen, engine::LayerMask layers, float distance);
std::optional<engine::RayHit> RayCheckFromPos(engine::Vec3 from, engine::Vec3 to, engine::LayerMask layers,
                                              float distance);

}
