#pragma once
#include "engine/draw/material.h"
#include "engine/draw/rig.h"
#include "game/core/names.h"

// What else films a battle. Scenes hang these where they want them.
namespace game {

bool IsPlayer(const engine::Collider& other); // one of the heroes' own

// The road turns: told by triggers across it, whenever a hero comes.
struct VcamLookatFront {};
struct VcamLookatLeft {};
struct VcamLookatRight {};

template <class Way>
class CMMixDirection : public engine::Component {
public:
    void OnEnter(engine::Collider& other) override
    {
        if (IsPlayer(other)) Fire(Way());
    }
};
class CMMixDirectionF : public CMMixDirection<VcamLookatFront> {};
class CMMixDirectionL : public CMMixDirection<VcamLookatLeft> {};
class CMMixDirectionR : public CMMixDirection<VcamLookatRight> {};

// On a mixing camera whose children film from the front, the left and the right: it glides to where the road leads.
class CMMixingSwitch : public engine::Component {
public:
    void LookatFront() { TweenChangeWeight(1, 0, 0); }
    void LookatLeft() { TweenChangeWeight(0, 1, 0); }
    void LookatRight() { TweenChangeWeight(0, 0, 1); }
    void TweenChangeWeight(float front, float left, float right);

    void Fields(Archive& a) override { a("tweenDuration", m_TweenDuration); }
    void OnEnable() override;

private:
    float m_TweenDuration = 1; // seconds
    Scope m_Blend{m_Scope};
};

// Beside an impulse source: shakes the camera when it appears, and when a hero comes.
class CameraShakeTrigger : public engine::Component {
public:
    void OnEnable() override { Shake(); }
    void OnEnter(engine::Collider& other) override
    {
        if (IsPlayer(other)) Shake();
    }

private:
    void Shake() { Object().Need<engine::ImpulseSource>().Fire(); }
};

// A camera without a rig: behind somebody, or in an arc up to a boss's face.
class FollowCamera : public engine::Component {
public:
    void SetTarget(engine::SceneObject* target);
    engine::SceneObject* GetTarget() const { return m_Target.Get(); }
    void SetBoss(engine::SceneObject* boss, std::function<void()> there);
    void ShakeCamera();

    void Fields(Archive& a) override { a("m_Offset", m_Offset)("m_EulerAngles", m_EulerAngles)("m_Speed", m_Speed); }
    void OnLate(float elapsed) override;

private:
    Ref<engine::SceneObject> m_Target;
    Vec3 m_Offset{0, 20, -20}, m_EulerAngles{45, 0, 0};
    float m_Speed = 0.8f; // of the way to the boss, a second
    bool m_IsBoss = false;
    Vec3 m_StartPosition, m_TargetPosition; // of that way
    float m_FollowPro = 0;
    std::function<void()> m_Callback;
    float m_ShakeLeft = 0; // seconds
    Vec3 m_ShakeFrom;
};

class LookCamera : public engine::Component { // what always looks where the main camera does
public:
    void OnPhysics(float elapsed) override;
};

// Hangs itself into the object tagged "VcamPoint", whichever that is.
class FollowCameraPoint : public engine::Component {
public:
    void OnFrame(float elapsed) override;
};

// A point that is where one of several others are.
class LookatPointAnim : public engine::Component {
public:
    int index = 0;
    void Fields(Archive& a) override { a("followTargets", m_FollowTargets)("index", index); }
    void OnFrame(float elapsed) override;

private:
    std::vector<engine::Tied<engine::SceneObject>> m_FollowTargets;
};

// On a camera: colours part at the edges of its picture, as much as the value says.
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
