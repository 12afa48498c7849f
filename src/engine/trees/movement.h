#pragma once
#include "engine/trees/task.h"
#include "engine/world/navigation.h"

namespace engine {

// Base class of tasks that move an actor. Derived tasks name the actor's class first, as in `struct EnemySeekPlayer :
// Action<Enemy, Seek>`, and add their own fields after Seek::Fields(a).

class NavMovement : public Action<NavAgent> {
public:
    Shared<float> speed, angularSpeed; // 0: the agent keeps its own value
    Shared<float> arriveDistance;

    void Fields(Archive& a) override;
    void OnStart() override;

protected:
    NavAgent& Agent() const { return Action<NavAgent>::Self(); }
    void SetDestination(Vec3 point); // also restarts a stopped agent
    bool HasArrived() const;
    void StopAgent();
};

// Moves to an object. Success: arrived, or the target does not exist any more.
class Seek : public NavMovement {
public:
    Shared<Ref<SceneObject>> target;

    void Fields(Archive& a) override;
    void OnStart() override;
    Status OnUpdate() override;
    void OnEnd() override;
};

// Turns the owner horizontally towards `target`, or to `rotation` if the tree file does not set `target`.
class TurnTowards : public Action<SceneObject> {
public:
    Shared<Ref<SceneObject>> target;
    Shared<Vec3> rotation;        // rotation to turn to, in degrees
    Shared<float> maxAngle{10.f}; // maximum turn in degrees per step
    Shared<float> tolerance{1.f};

    void Fields(Archive& a) override;
    Status OnUpdate() override; // Failure: the target does not exist
};

// Checks whether an object is within `distance` and, if lineOfSight is set, visible. Checks targetObject if it is
// set, otherwise the nearest object with targetTag, otherwise any object on the layers of objectLayerMask.
class WithinDistance : public Condition<SceneObject> {
public:
    Shared<Ref<SceneObject>> targetObject;
    Shared<std::string> targetTag;
    Shared<LayerMask> objectLayerMask;
    Shared<float> distance{10.f};
    Shared<bool> lineOfSight;
    Shared<Ref<SceneObject>> returnedObject;

    void Fields(Archive& a) override;
    bool Check() override;

private:
    bool IsNear(SceneObject& object) const;
};

}
