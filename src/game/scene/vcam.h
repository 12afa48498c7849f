#pragma once
#include "engine/draw/camera_rig.h"
#include "game/scene/scene_presets.h"

namespace game {

// A preset for the distance and damping of the battle camera.
struct IVcamSetting : ScenePreset<IVcamSetting> {
    Vec3 cameraDamping{0.6f, 0.4f, 0.6f}; // delay in seconds when the camera follows: to the right, up and forward
    float cameraDistance = 20;
    float cameraDistance_max = 24;

    void Fields(Archive& a);
    void SetVcamValue(engine::VirtualCamera& camera, float distance, Vec3 damping) const;
    void IntiMainVcamValue(engine::VirtualCamera& camera) const; // damping stays off until the battle begins
    void SetMainVcamValue(engine::VirtualCamera& camera) const;
};

// Component of the object with the battle's virtual camera. Turns the camera's damping on when the battle begins.
class CustomVcam : public engine::Component {
public:
    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnEnable() override;

private:
    std::string m_SettingName;
    engine::Asset<IVcamSetting> m_VcamSetting;
};

// The point at which the battle camera looks: the leader, shifted towards a boss that is presented.
class LookatPoint : public engine::Component {
public:
    void SetFollowTarget(engine::SceneObject* target) { m_FollowTarget = target; }
    engine::SceneObject* FollowTarget() const { return m_FollowTarget.Get(); }
    void SetTarget(engine::SceneObject* target) { m_Target = target; }
    engine::SceneObject* GetBoss() const; // returns a living boss in the scene; null: no boss

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnPhysics(float elapsed) override;

private:
    Ref<engine::SceneObject> m_FollowTarget, m_Target;
    Vec3 m_Offset, m_LastPos;
    float m_CmSpeed = 90;    // look-at point: metres per second for each metre to its goal; 60 or more: jumps there
    float m_MaxDistance = 4; // metres; the camera's look-at point shifts towards a boss by at most half of this
    Scope m_Glide{m_Scope};
};

}
