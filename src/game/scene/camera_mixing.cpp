/*
 * Turns the three look events into target weights for a mixing camera and moves its children's
 * weights there over m_TweenDuration.
 */
#include "game/scene/camera_mixing.h"

#include "engine/motion/tween.h"

namespace game {

void CMMixingSwitch::OnEnable()
{
    m_Scope.On<VcamLookatFront>([this] { LookatFront(); });
    m_Scope.On<VcamLookatLeft>([this] { LookatLeft(); });
    m_Scope.On<VcamLookatRight>([this] { LookatRight(); });
}

void CMMixingSwitch::TweenChangeWeight(float front, float left, float right)
{
    auto& camera = Object().Need<engine::MixingCamera>();
    const float weights[]{front, left, right};
    for (int child = 0; child < 3; ++child) {
        // The index is captured by value, because the tween calls these functions after the loop
        // has ended.
        engine::To(
            m_Scope, [&camera, child] { return camera.Weight(child); },
            [&camera, child](float weight) { camera.SetWeight(child, weight); }, weights[child], m_TweenDuration);
    }
}

}
