#include "game/battle/population/parachute.h"

#include "engine/motion/tween.h"
#include "game/battle/combat/fade_outs.h"
#include "game/core/asset_ids.h"
#include "game/core/sounds.h"

namespace game {

constexpr GameSoundId ParachuteSound = 12001;

using engine::Vec3;

void Parachute::Descend(Vec3 target, std::function<void()> onTouchdown, float settleSeconds,
                        std::function<void()> onLanded)
{
    engine::SceneObject& canopy = *Object().Children().front();
    canopy.SetLocalPosition({});
    canopy.SetLocalScale({1, 1, 1});
    auto& fade = canopy.GetOrAdd<EffectFadeOutEntity1>();
    fade.Reset();
    PlayGameSound(ParachuteSound, &Object());
    // The fall begins close to the camera. The object grows during the fall, so that its size on screen stays the
    // same.
    Object().SetLocalScale(Vec3{1, 1, 1} * 0.4f);
    engine::Sequence sequence(m_Scope);
    sequence.Add(MoveTo(m_Scope, Object(), target, FallTime));
    sequence.With(LocalScaleTo(m_Scope, Object(), 1, FallTime)).Call(std::move(onTouchdown));
    sequence.Wait(settleSeconds).Call(std::move(onLanded));
    // The canopy sinks to a small heap behind the landed object and fades out.
    sequence.Add(LocalScaleTo(m_Scope, canopy, Vec3{0.6f, 0.3f, 0.5f}, 0.7f).Ease(engine::Ease::InQuad));
    sequence.With(LocalMoveTo(m_Scope, canopy, {0, -0.8f, 1.1f}, 0.7f));
    sequence.Wait(1.3f).Call([&fade] { fade.FadeOut(1); }).Wait(1).Call([this] { HideSelf(); });
}

}
