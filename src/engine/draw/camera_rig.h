#pragma once
#include "engine/world/physics.h"
#include "engine/world/template.h"

namespace engine {

// A camera position for the main camera to use. The one enabled last is active. Pitch and yaw come from its object.
class VirtualCamera : public Component {
public:
    void SetFollow(SceneObject* followed) { m_Follow = followed; }
    SceneObject* Follow() const { return m_Follow.Get(); }
    bool HasFraming() const { return m_HasFraming; } // false: the camera stays at its object's position
    // Sets the distance from the followed point, along the camera's own direction.
    virtual void SetDistance(float metres) { m_Distance = metres; }
    float Distance() const { return m_Distance; }
    // Sets the seconds after which the camera has covered 99 % of the distance to its target position: right, up,
    // forward. 0: immediately.
    virtual void SetDamping(Vec3 seconds) { m_Damping = seconds; }
    // Keeps the camera inside this collider; null: no limit.
    virtual void SetConfiner(Collider* confiner) { m_Confiner = confiner; }
    Collider* Confiner() const { return m_Confiner.Get(); }
    void SetFov(float degrees) { m_Fov = degrees; } // 0: the main camera's own field of view
    float Fov() const { return m_Fov; }
    // layers that are not drawn while this virtual camera is active
    LayerMask HiddenLayers() const { return m_HiddenLayers; }

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;

    // Moves the camera; called by CameraRig in each frame.
    virtual void Move(float elapsed);
    virtual Vec3 Position() const { return Object().Position(); }
    virtual Quat Rotation() const { return Object().Rotation(); }

protected:
    float m_Fov = 0;

private:
    PathRef<SceneObject> m_Follow, m_LookAt;
    PathRef<Collider> m_Confiner;
    Vec3 m_Damping;
    float m_Distance = 20;
    LayerMask m_HiddenLayers = 0;
    bool m_HasFraming = true, m_IsFresh = true; // `m_IsFresh`: jumps to its target position in the next frame
};

// Blends the virtual cameras of its child objects by weight. Its settings apply to all of them.
class MixingCamera : public VirtualCamera {
public:
    void SetDistance(float metres) override;
    void SetDamping(Vec3 seconds) override;
    void SetConfiner(Collider* confiner) override;
    void SetWeight(int child, float weight); // if all weights are 0, the camera keeps its last position
    float Weight(int child) const;
    void Fields(Archive& a) override;
    void Move(float elapsed) override;
    Vec3 Position() const override { return m_Position; }
    Quat Rotation() const override { return m_Rotation; }

private:
    std::vector<VirtualCamera*> Cameras() const;
    std::vector<float> m_Weights{1};
    Vec3 m_Position;
    Quat m_Rotation;
};

class ImpulseSource : public Component {
public:
    void Fire(); // shakes the camera for 0.3 seconds; calling it again restarts the shake, but does not add to it
    void Fields(Archive& a) override;

private:
    float m_Strength = 0.15f; // size of the shake in metres
};

// Moves the main camera once per frame, after the game's steps, by the game time that has passed.
class CameraRig {
public:
    void Frame();
    void Shake(float strength);
    VirtualCamera* Active() const;

private:
    std::vector<VirtualCamera*> m_Cameras; // sorted by the time they were enabled; the newest is last
    double m_LastGameTime = -1;
    float m_Strength = 0, m_ShakeLeft = 0;
    Vec2 m_Shake; // offset of the picture in metres: right, up
    friend class VirtualCamera;
};

}
