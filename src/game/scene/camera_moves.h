#pragma once
#include "engine/draw/camera_rig.h"
#include "engine/draw/material.h"
#include "game/core/engine_names.h"

// Components for additional cameras in battle scenes.
namespace game {

bool IsTeamHero(const engine::Collider& other); // true for heroes of the player's team

// Events that report the direction of the road: straight ahead, left or right. Fired when a hero enters a trigger.
struct VcamLookatFront {};
struct VcamLookatLeft {};
struct VcamLookatRight {};

template <class RoadEvent>
class CMMixDirection : public engine::Component {
public:
    void OnEnter(engine::Collider& other) override
    {
        if (IsTeamHero(other)) Fire(RoadEvent());
    }
};
class CMMixDirectionF : public CMMixDirection<VcamLookatFront> {};
class CMMixDirectionL : public CMMixDirection<VcamLookatLeft> {};
class CMMixDirectionR : public CMMixDirection<VcamLookatRight> {};

// Component of a mixing camera whose children look to the front, left and right. Blends to the child that looks along
// the road.
class CMMixingSwitch : public engine::Component {
public:
    void LookatFront() { TweenChangeWeight(1, 0, 0); }
    void LookatLeft() { TweenChangeWeight(0, 1, 0); }
    void LookatRight() { TweenChangeWeight(0, 0, 1); }
    void TweenChangeWeight(float front, float left, float right);

    void Fields(Archive& a) override { a("tweenDuration", m_TweenDuration); }
    void OnEnable() override;

private:
    float m_TweenDuration = 1; // seconds that blending to another camera takes
    Scope m_Blend{m_Scope};
};

// On an object with an impulse source: shakes the camera when the object appears and when a hero enters its trigger.
class CameraShakeTrigger : public engine::Component {
public:
    void OnEnable() override { Shake(); }
    void OnEnter(engine::Collider& other) override
    {
        if (IsTeamHero(other)) Shake();
    }

private:
    void Shake() { Object().Need<engine::ImpulseSource>().Fire(); }
};

}
