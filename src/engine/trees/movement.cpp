/*
 * Moves and turns actors and checks distances for behaviour trees. Seeking gives the navigation
 * agent its settings and a first destination at the start, follows the target in each update and
 * stops the agent at the end. Turning changes the owner's rotation step by step, without the
 * agent. The distance check picks at most one object and hands it on through returnedObject.
 */
#include "engine/trees/movement.h"

#include "engine/world/physics.h"
#include "engine/world/world.h"

namespace engine {

void NavMovement::Fields(Archive& a)
{
    a("speed", speed)("angularSpeed", angularSpeed)("arriveDistance", arriveDistance);
}

void NavMovement::OnStart()
{
    if (speed > 0) Agent().SetSpeed(speed);
    if (angularSpeed > 0) Agent().SetTurnSpeed(angularSpeed);
    // Unlike the two speeds, a 0 is passed on here and replaces the agent's own distance.
    Agent().SetStoppingDistance(arriveDistance);
}

void NavMovement::SetDestination(Vec3 point) { Agent().SetDestination(point); }
bool NavMovement::HasArrived() const { return Agent().HasArrived(); }
void NavMovement::StopAgent() { Agent().Stop(); }

void Seek::Fields(Archive& a)
{
    a("target", target);
    NavMovement::Fields(a);
}

void Seek::OnStart()
{
    NavMovement::OnStart();
    // OnUpdate asks HasArrived before it sets a destination, so the first one must be set here.
    if (SceneObject* goal = target.Get().Get()) SetDestination(goal->Position());
}

Status Seek::OnUpdate()
{
    const SceneObject* goal = target.Get().Get();
    if (!goal || HasArrived()) return Status::Success;
    SetDestination(goal->Position());
    return Status::Running;
}

void Seek::OnEnd() { StopAgent(); }

void TurnTowards::Fields(Archive& a)
{
    a("target", target)("rotation", rotation)("maxAngle", maxAngle)("tolerance", tolerance);
}

Status TurnTowards::OnUpdate()
{
    SceneObject& owner = Owner();
    Quat targetRotation = Euler(rotation.Get());
    if (const SceneObject* goal = target.Get().Get()) {
        const Vec3 offset = (goal->Position() - owner.Position()).Horizontal();
        if (offset == Vec3{}) return Status::Success; // there is no direction to a target at the same position
        targetRotation = LookRotation(offset);
    } else if (target.IsBound()) {
        // A bound target without an object fails; `rotation` is used only if nothing is bound.
        return Status::Failure;
    }
    // With the default values, an owner that is 25 degrees off is 15 and then 5 degrees off after
    // two updates, and succeeds in the third.
    if (Angle(owner.Rotation(), targetRotation) > tolerance)
        owner.SetRotation(RotateTowards(owner.Rotation(), targetRotation, maxAngle));
    return Angle(owner.Rotation(), targetRotation) <= tolerance ? Status::Success : Status::Running;
}

void WithinDistance::Fields(Archive& a)
{
    a("targetObject", targetObject)("targetTag", targetTag)("objectLayerMask", objectLayerMask);
    a("distance", distance)("lineOfSight", lineOfSight)("returnedObject", returnedObject);
}

bool WithinDistance::IsNear(SceneObject& object) const
{
    const Vec3 from = Owner().Position(), offset = object.Position() - from;
    if (LengthSquared(offset) > distance * distance) return false;
    if (!lineOfSight) return true;
    static const LayerMask blocking = ~Layers("Bullet");
    // The ray runs 1 m above the ground, because the ground would block it.
    for (const RayHit& hit :
         The<Physics>().RayCastAll(from + Up, offset, Length(offset), blocking, ColliderFilter::Solid)) {
        const SceneObject* seen = &hit.Collider->Object();
        // The owner's own colliders are skipped. The first other object that the ray reports
        // decides; if there is none, nothing blocks the view.
        if (seen != &Owner()) return seen == &object;
    }
    return true;
}

bool WithinDistance::Check()
{
    SceneObject* found = nullptr;
    if (SceneObject* object = targetObject.Get().Get()) {
        if (IsNear(*object)) found = object;
    } else if (!targetTag.Get().empty()) {
        const auto away = [this](const SceneObject& one) {
            return DistanceSquared(one.Position(), Owner().Position());
        };
        for (SceneObject* tagged : The<World>().AllTagged(Name(targetTag.Get()))) {
            // Objects no nearer than the one found are skipped before IsNear, which may cast a
            // ray.
            if (tagged == &Owner() || (found && away(*tagged) >= away(*found))) continue;
            if (IsNear(*tagged)) found = tagged;
        }
    } else if (objectLayerMask != 0) {
        Collider* near[32];
        const int count = The<Physics>().FindInSphere(Owner().Position(), distance, objectLayerMask, near);
        for (int i = 0; i < count; ++i) {
            SceneObject& object = near[i]->Object();
            if (!found && &object != &Owner() && IsNear(object)) found = &object;
        }
    }
    // Also written if nothing was found, so that no object of an earlier check remains.
    returnedObject = Ref<SceneObject>(found);
    return found != nullptr;
}

}
