#pragma once
#include "engine/draw/rig.h"
#include "game/scene/scene_triggers.h"

// A road with bends: who goes round one is filmed from behind again.
namespace game {

// A hero has come to where the camera looks this way.
struct VcamLookatFront {};
struct VcamLookatLeft {};
struct VcamLookatRight {};

// Lies over a part of the road.
template <class Lookat>
class CMMixDirection : public engine::Component {
public:
    void OnEnter(engine::Collider& other) override
    {
        if (IsHero(other)) Fire(Lookat{});
    }
};
using CMMixDirectionF = CMMixDirection<VcamLookatFront>;
using CMMixDirectionL = CMMixDirection<VcamLookatLeft>;
using CMMixDirectionR = CMMixDirection<VcamLookatRight>;

// Beside a mixing camera: goes over to its child that looks ahead, to the left or to the right.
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
};

}
