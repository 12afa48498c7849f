#pragma once
#include "engine/trees/task.h"
#include "engine/world/navigation.h"

namespace engine {

// What moving and looking tasks have in common. Derive with the actor in front: `struct EnemySeekPlayer :
// Action<Enemy, Seek>`, and add own fields after Seek::Fields(a).

class NavMovement : public Action<NavAgent> {
public:
    Shared<float> speed, angularSpeed; // 0 leaves the agent's own
    Shared<float> arriveDistance;

    void Fields(Archive& a) override;
    void OnStart() override;

protected:
    NavAgent& Agent() const { return Action<NavAgent>::Self(); }
    void SetDestination(Vec3 point); // lets the agent go again
    bool HasArrived() const;
    void StopAgent();
};

// Goes to an object. Success when there, or when the target is gone.
class Seek : public NavMovement {
public:
    Shared<Ref<SceneObject>> target;

    void Fields(Archive& a) override;
    void OnStart() override;
    Status OnUpdate() override;
    void OnEnd() override;
};

// Turns the owner level towards its target; without a field for that, to a rotation.
class TurnTowards : public Action<SceneObject> {
public:
    Shared<Ref<SceneObject>> target;
    Shared<Vec3> rotation;        // degrees
    Shared<float> maxAngle{10.f}; // an update
    Shared<float> tolerance{1.f};

    void Fields(Archive& a) override;
    Status OnUpdate() override; // Failure without a target
};

// The object, else the nearest with the tag, else one on the layers is near and, if wanted, in sight.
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
