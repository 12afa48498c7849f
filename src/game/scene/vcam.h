#pragma once
#include "engine/draw/rig.h"
#include "game/scene/scene_presets.h"

namespace game {

// How the battle is framed, as a preset.
struct IVcamSetting : ScenePreset<IVcamSetting> {
    Vec3 cameraDamping{0.6f, 0.4f, 0.6f}; // seconds: right, up, ahead
    float cameraDistance = 20;
    float cameraDistance_max = 24;

    void Fields(Archive& a);
    void SetVcamValue(engine::VirtualCamera& camera, float distance, Vec3 damping) const;
    void IntiMainVcamValue(engine::VirtualCamera& camera) const; // without lag, for the entrance
    void SetMainVcamValue(engine::VirtualCamera& camera) const;
};

// Beside the battle's virtual camera: follows closely at first, with its lag once the fight has begun.
class CustomVcam : public engine::Component {
public:
    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnEnable() override;

private:
    std::string m_SettingName;
    engine::Asset<IVcamSetting> m_VcamSetting;
};

// What the virtual camera looks at: the leader, half the way towards a boss that is shown.
class LookatPoint : public engine::Component {
public:
    void SetFollowTarget(engine::SceneObject* target) { m_FollowTarget = target; }
    engine::SceneObject* FollowTarget() const { return m_FollowTarget.Get(); }
    void SetTarget(engine::SceneObject* target) { m_Target = target; }
    void GlideTo(engine::SceneObject& target); // follows it alone, and comes there slowly
    engine::SceneObject* GetBoss() const;      // in the scene and alive, else none

    void Fields(Archive& a) override;
    void OnEnable() override;
    void OnPhysics(float elapsed) override;

private:
    void Glide(float speed); // for a moment, instead of jumping
    Ref<engine::SceneObject> m_FollowTarget, m_Target;
    Vec3 m_Offset, m_LastPos;
    float m_CmSpeed = 90;    // share of the way in a second; from 60 on it is there at once
    float m_MaxDistance = 4; // from the leader, twice
    Scope m_Glide{m_Scope};
};

}
