#pragma once
#include "engine/world/physics.h"
#include "engine/world/template.h"

namespace engine {

// A place to film from. The main camera takes that of the one enabled last; pitch and yaw are its object's own.
class VirtualCamera : public Component {
public:
    void SetFollow(SceneObject* followed) { m_Follow = followed; }
    SceneObject* Follow() const { return m_Follow.Get(); }
    bool HasFraming() const { return m_HasFraming; }                // without, it stays where its object is put
    virtual void SetDistance(float metres) { m_Distance = metres; } // behind the followed point, along its own view
    float Distance() const { return m_Distance; }
    // Sets the seconds in which the camera covers 99 % of the way to its place: right, up, ahead. 0: immediately.
    virtual void SetDamping(Vec3 seconds) { m_Damping = seconds; }
    virtual void SetConfiner(Collider* confiner) { m_Confiner = confiner; } // the camera stays inside; none: free
    Collider* Confiner() const { return m_Confiner.Get(); }
    void SetFov(float degrees) { m_Fov = degrees; } // 0: the main camera's own
    float Fov() const { return m_Fov; }
    LayerMask Hides() const { return m_Hides; } // who must not stand in its way

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnDisable() override;

    // For the rig.
    virtual void Move(float elapsed);
    virtual Vec3 Place() const { return Object().Position(); }
    virtual Quat Turn() const { return Object().Rotation(); }

protected:
    float m_Fov = 0;

private:
    Tied<SceneObject> m_Follow, m_LookAt;
    Tied<Collider> m_Confiner;
    Vec3 m_Damping;
    float m_Distance = 20;
    LayerMask m_Hides = 0;
    bool m_HasFraming = true, m_IsFresh = true; // fresh: begins at its goal
};

// Stands between the virtual cameras below it, by weight. What is set here holds for all of them.
class MixingCamera : public VirtualCamera {
public:
    void SetDistance(float metres) override;
    void SetDamping(Vec3 seconds) override;
    void SetConfiner(Collider* confiner) override;
    void SetWeight(int child, float weight); // all 0: the last place stays
    float Weight(int child) const;
    void Fields(Archive& a) override;
    void Move(float elapsed) override;
    Vec3 Place() const override { return m_Place; }
    Quat Turn() const override { return m_Turn; }

private:
    std::vector<VirtualCamera*> Below() const;
    std::vector<float> m_Weights{1};
    Vec3 m_Place;
    Quat m_Turn;
};

// Shakes the camera.
class ImpulseSource : public Component {
public:
    void Fire(); // for 0.3 s; again: renews the shake, never adds to it
    void Fields(Archive& a) override;

private:
    float m_Strength = 0.15f; // metres
};

// Moves the main camera once a frame, after the steps, by their time.
class CameraRig {
public:
    void Frame();
    void Shake(float strength);
    VirtualCamera* Active() const;

private:
    std::vector<VirtualCamera*> m_Cameras; // the one enabled last is the last
    double m_Game = -1;
    float m_Strength = 0, m_ShakeLeft = 0;
    Vec2 m_Shake; // the picture's offset in metres: right, up
    friend class VirtualCamera;
};

}
