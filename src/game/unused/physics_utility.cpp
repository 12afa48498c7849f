/*
 * Wraps physics queries for finding objects around a point and along rays. Layers limit what is
 * found, and a query without a result returns null, an empty list or an empty optional.
 */
#include "game/unused/physics_utility.h"

#include "engine/base/services.h"
#include "engine/draw/camera.h"

#include <array>

namespace game::PhysicsUtility {

using engine::Collider;
using engine::The;

engine::SceneObject* FindNearestGameObject(engine::Vec3 center, float maxRadius, engine::LayerMask layers)
{
    if (maxRadius <= 0) return nullptr;
    Collider* nearest = The<engine::Physics>().NearestCollider(center, maxRadius, layers);
    return nearest ? &nearest->Object() : nullptr;
}

void FindNearestGameObjectList(engine::Vec3 center, float minRadius, float maxRadius, engine::LayerMask layers,
                               std::vector<engine::SceneObject*>& found)
{
    // Results of an earlier call are dropped, so the caller can reuse one vector.
    found.clear();
    // The buffer limits a call to 100 colliders.
    std::array<Collider*, 100> touched;
    const int count = The<engine::Physics>().FindInSphere(center, maxRadius, layers, touched);
    for (int i = 0; i < count; ++i) {
        engine::SceneObject& object = touched[size_t(i)]->Object();
        // Measures to the object's position, not to its collider's surface. With minRadius 2, an
        // object 1.5 away is left out, as 2.25 is less than 4. The list is not sorted by distance,
        // and an object with several colliders can appear repeatedly.
        if (engine::LengthSquared(object.Position() - center) >= minRadius * minRadius) found.push_back(&object);
    }
}

std::vector<engine::RayHit> RayCheckFromUICamera(engine::Vec2 screen, engine::LayerMask layers, float distance)
{
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return {};
    const auto [origin, direction] = camera->RayAt(screen);
    return The<engine::Physics>().RayCastAll(origin, direction, distance, layers);
}

std::optional<engine::RayHit> RayCheckFromPos(engine::Vec3 from, engine::Vec3 to, engine::LayerMask layers,
                                              float distance)
{
    // The second point serves only for the direction; the limit is distance, not the gap between
    // the points.
    return The<engine::Physics>().RayCast(from, to - from, distance, layers);
}

}
