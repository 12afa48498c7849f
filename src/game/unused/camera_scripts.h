#pragma once
#include "engine/draw/material.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

#include <functional>

// Camera components that the game does not use yet: following an object, approaching a boss, and coloured edges.
namespace game {

// Follows an object from behind, or approaches the front of a boss.
class FollowCamera : public engine::Component {
public:
    void SetTarget(engine::SceneObject* target);
    engine::SceneObject* GetTarget() const { return m_Target.Get(); }
    void SetBoss(engine::SceneObject* boss, std::function<void()> onArrival);
    void ShakeCamera();

    void Fields(Archive& a) override { a("m_Offset", m_Offset)("m_EulerAngles", m_EulerAngles)("m_Speed", m_Speed); }
    void OnLateStep(float elapsed) override;

private:
    Ref<engine::SceneObject> m_Target;
    Vec3 m_Offset{0, 20, -20}, m_EulerAngles{45, 0, 0};
    float m_Speed = 0.8f; // part of the path to the boss per second; 1: whole path
    bool m_IsBoss = false;
    Vec3 m_StartPosition, m_TargetPosition; // start and end of the camera's path to the boss
    float m_FollowPro = 0;
    std::function<void()> m_Callback;
    float m_ShakeRemaining = 0; // remaining seconds of shaking
    Vec3 m_ShakeFrom;
};

// Attaches itself to the object with the tag "VcamPoint".
class FollowCameraPoint : public engine::Component {
public:
    void OnFrame(float elapsed) override;
};

// Keeps its object at the position of m_FollowTargets[index].
class LookatPointAnim : public engine::Component {
public:
    int index = 0;
    void Fields(Archive& a) override { a("followTargets", m_FollowTargets)("index", index); }
    void OnFrame(float elapsed) override;

private:
    std::vector<engine::PathRef<engine::SceneObject>> m_FollowTargets;
};

// Separates the colours at the edges of its camera's picture, by chromaticAberrationVal.
class CMPprSet : public engine::Component {
public:
    float chromaticAberrationVal = 0;
    void Fields(Archive& a) override { a("chromaticAberrationVal", chromaticAberrationVal); }
    void OnEnable() override;
    void OnFrame(float elapsed) override;

private:
    engine::MaterialRef m_Fringes;
};

}
