/*
 * Moves one shader value of a camera effect from open to closed and back, with a callback at each
 * turn.
 */
#include "game/unused/camera_fades.h"

#include "engine/draw/camera.h"
#include "engine/motion/tween.h"

namespace game {

using namespace engine;

void CameraFade::StartFadeScene(std::function<void()> shrink, std::function<void()> magnify)
{
    constexpr float Seconds = 0.5f;
    m_Fade.Begin();
    const MaterialRef picture = Material::Make(m_Effect.Shader);
    picture->Set(m_Effect.Value, m_Effect.Open);
    Object().Need<Camera>().AddEffect(m_Fade, picture);
    const auto to = [&](float value) {
        // The start is read from the material, so the second tween continues from Closed. With a
        // wait of 0.5, the whole fade takes 1.5 seconds.
        return TweenTo(
            m_Fade, [picture, name = m_Effect.Value] { return picture->Get(name).Float(); },
            [picture, name = m_Effect.Value](float now) { picture->Set(name, now); }, value, Seconds);
    };
    Sequence(m_Fade)
        .Add(to(m_Effect.Closed))
        .Call([shrink = std::move(shrink)] {
            if (shrink) shrink();
        })
        .Wait(m_WaitTime)
        .Add(to(m_Effect.OpenAgain))
        .Then([this, magnify = std::move(magnify)] {
            const auto call = magnify; // copied: End destroys this lambda and its `magnify`
            // Ended before the call, so that a new fade started by `magnify` is not ended with
            // this one.
            m_Fade.End();
            if (call) call();
        });
}

}
