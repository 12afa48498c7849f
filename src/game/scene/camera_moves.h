#pragma once
#include "engine/draw/material.h"
#include "engine/draw/rig.h"
#include "game/core/engine_names.h"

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

class LookCamera : public engine::Component { // what always looks where the main camera does
public:
    void OnPhysics(float elapsed) override;
};

}
