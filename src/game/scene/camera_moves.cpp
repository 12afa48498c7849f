/*
 * Recognises team heroes by their tag, and answers the three look events by blending a mixing
 * camera from its current weights to those of one child.
 */
#include "game/scene/camera_moves.h"

#include "engine/draw/camera.h"
#include "engine/motion/tween.h"

namespace game {

using namespace engine;

bool IsTeamHero(const Collider& other)
{
    static const Name player = "Player";
    return other.Object().Tag() == player;
}

void CMMixingSwitch::OnEnable()
{
    m_Scope.On<VcamLookatFront>([this] { LookatFront(); });
    m_Scope.On<VcamLookatLeft>([this] { LookatLeft(); });
    m_Scope.On<VcamLookatRight>([this] { LookatRight(); });
}

void CMMixingSwitch::TweenChangeWeight(float front, float left, float right)
{
    auto& camera = Object().Need<MixingCamera>();
    m_Blend.Begin(); // ends a running blend; the new one starts from the current weights
    for (int child = 0; const float weight : {front, left, right}) {
        // Both functions are called after the loop has ended, so child is copied; camera refers to
        // the component itself, not to a local object.
        TweenTo(
            m_Blend, [&camera, child] { return camera.Weight(child); },
            [&camera, child](float now) { camera.SetWeight(child, now); }, weight, m_TweenDuration);
        ++child;
    }
}

}
