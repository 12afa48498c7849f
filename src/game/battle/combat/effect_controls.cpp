/*
 * Adjusts particle systems, lights, textures and positions while an effect is running. The
 * components get their settings through Fields and are then driven by the engine's calls; those
 * that scale particles write the settings again in each step or whenever they are enabled.
 * EffectLight and EffectRotateSkyBox change values that the whole scene shares, so they also write
 * a final value when they end. RegisterEffectControls makes the component types known to the
 * registry, including some declared elsewhere.
 */
#include "game/battle/combat/effect_controls.h"

#include "engine/base/registry.h"
#include "engine/draw/camera_rig.h"
#include "engine/draw/drawing.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/bombs.h"
#include "game/battle/combat/damage_control.h"
#include "game/battle/combat/fade_outs.h"
#include "game/battle/combat/shot_trace.h"

namespace game {

using engine::ParticleSystem;

void EffectDurationControl::PlayEffect()
{
    m_Remaining = Duration;
    if (m_Systems.empty()) m_Systems = Object().FindAllInChildren<ParticleSystem>(engine::Inactive::Include);
    // The first system decides for all: if it plays on awake, no duration is changed.
    const bool isPlaying = !m_Systems.empty() && m_Systems.front()->Settings().PlaysOnAwake;
    for (ParticleSystem* system : m_Systems) {
        engine::ParticleSettings& settings = system->Settings();
        // Only systems that play once get the new duration. Looping ones keep theirs and are ended
        // by OnLateStep.
        if (!isPlaying && !settings.Loop && !settings.PlaysOnAwake) settings.Duration = Duration;
        system->Play();
    }
}

void EffectDurationControl::OnLateStep(float elapsed)
{
    // Makes the stop below happen once, in the step in which the time runs out, until PlayEffect
    // sets it again.
    if (m_Remaining <= 0) return;
    m_Remaining -= elapsed;
    if (m_Remaining > 0) return;
    for (ParticleSystem* system : m_Systems) system->Stop();
}

void EffectImpulseControl::OnLateStep(float)
{
    if (!m_Particles) return;
    const bool isRing = m_Particles->Settings().IsRingBuffer;
    // Particles in a ring buffer stay alive after emission has ended, so for them emission decides
    // and not the number of live particles. The impulse fires in every step in which the effect
    // counts as active.
    if (isRing ? !m_Particles->IsEmitting() : m_Particles->Live().empty()) return;
    if (auto* source = Object().Get<engine::ImpulseSource>()) source->Fire();
}

void EffectLight::OnPhysics(float)
{
    static const Name lightPosition{"_ShotLitPos"}, color{"_LitCol"};
    const bool isLit = m_Particles && m_Particles->IsPlaying();
    if (!isLit && !m_IsLit) return; // do not switch off the light of another shot
    m_IsLit = isLit;
    const Vec3 position = Object().Position();
    // The shader gets one vector: X and Z of the shot, a fixed height of 1, and the range as its
    // fourth value.
    if (isLit) The<engine::Shaders>().Set(lightPosition, engine::Vec4{position.X, 1, position.Z, m_LitRange});
    The<engine::Shaders>().Set(color, isLit ? m_ShotCol : engine::Color{0, 0, 0, 1});
}

// OnPhysics cannot switch the light off once the object is disabled, so it happens here, but only
// if this object had lit it.
void EffectLight::OnDisable()
{
    static const Name color{"_LitCol"};
    if (m_IsLit) The<engine::Shaders>().Set(color, engine::Color{0, 0, 0, 1});
    m_IsLit = false;
}

void EffectRangeControl::PlayEffect()
{
    if (m_Particles) m_Particles->Play();
}

void EffectRangeControl::OnLateStep(float)
{
    if (!m_Particles || !m_Particles->IsPlaying()) return;
    for (const auto& system : m_Scaled) {
        // Systems whose speed is not constant are left as they are, gravity included.
        if (!system || !system->Settings().Speed.IsConstant()) continue;
        system->Settings().Speed.Factor = system->Settings().Gravity.Factor = multipleNum;
    }
}

void EffectSpeedControl::OnEnable() // showing the object resets the speed, so set it each time
{
    for (const auto& system : m_Scaled) {
        if (!system) continue;
        engine::SceneObject& object = system->Object();
        if (object.Name() != "shuihua") {
            system->Settings().Speed.Factor = m_SpeedModulus;
            continue;
        }
        Vec3 position = object.LocalPosition();
        // Remembers the distance once, before the splash is first moved. With 4 m and a modulus of
        // 1.5 it goes to 6 m, and enabling it again gives 6 m and not 9.
        if (std::abs(m_ShuiHuaDis) < 0.0001f) m_ShuiHuaDis = position.Z;
        position.Z = m_ShuiHuaDis * m_SpeedModulus;
        object.SetLocalPosition(position);
    }
}

void EffectFireRoad::PsStop()
{
    for (const auto& system : m_RingBuffPs) {
        if (!system) continue;
        // Leaving ring buffer mode lets the particles that are already there age and vanish.
        // OnReset turns it on again for the next use.
        system->Settings().IsRingBuffer = false;
        system->Stop();
    }
}

void EffectFireRoad::OnReset()
{
    for (const auto& system : m_RingBuffPs) {
        if (system) system->Settings().IsRingBuffer = true;
    }
}

void EffectFresnelTextureAnimationControl::OnEnable()
{
    m_PlayedSeconds = 0;
    m_Alpha = m_InitAlpha;
    Show();
}

void EffectFresnelTextureAnimationControl::OnLateStep(float elapsed)
{
    if (!m_Particles || !m_Particles->IsPlaying()) return;
    m_PlayedSeconds += elapsed;
    // Nothing changes until the last second. Then each step adds 0.05, so a start at 0.55 reaches
    // full strength after 9 steps; Show limits what goes beyond 1.
    if (m_PlayedSeconds <= m_Particles->Settings().Duration - 1) return;
    m_Alpha += 0.05f;
    Show();
}

void EffectFresnelTextureAnimationControl::Show()
{
    if (m_Particles) m_Particles->Override("_RimAlpha", engine::Clamp01(m_Alpha));
}

void SkillRangeControl::OnLateStep(float)
{
    if (!m_Particles || !m_Particles->IsPlaying()) return;
    // All values are given for 10 m and scale in proportion: for 5 m, speeds of 8 and 12 become 4
    // and 6. A system with constant speed gets the middle, 5.
    const float share = float(atkDistance) / 10;
    const float min = float(m_MinDistance) * share, max = float(m_MaxDistance) * share;
    for (const auto& system : m_Scaled) {
        if (!system) continue;
        engine::ParticleSettings& settings = system->Settings();
        if (settings.Speed.IsConstant()) {
            settings.Speed = (min + max) / 2;
        } else {
            settings.Speed = {min, max};
            // An angle of 40 at 3 m becomes 33 at 10 m.
            settings.Angle = m_MaxRange - float(atkDistance) + 3;
        }
        settings.Gravity.Factor = share * float(m_Gravity);
    }
}

void Buff_AccelerateControl::OnStep(float)
{
    if (auto* role = Object().FindInParents<RoleBase>())
        Object().SetLocalRotation(engine::Euler(0, role->AnimController().GetSpeedY() < 0 ? -180 : 0, 0));
}

void EffectPositionPingPong::OnEnable()
{
    m_Scope.After(0, [this] { // the caller may set the position after it has enabled the object
        m_StartPosition = Object().LocalPosition();
        const Vec3 end = m_StartPosition + m_MoveDir * m_MaxDistance;
        // The time for one way is distance by speed, so 3 m at speed 2 takes 1.5 s. This holds for
        // a direction of length 1; a longer one covers more ground in the same time.
        m_Motion = engine::LocalMoveTo(m_Scope, Object(), end, m_MaxDistance / m_Speed);
        m_Motion.Ease(m_EaseCurve).Loop(engine::Yoyo);
    });
}

void EffectPositionPingPong::OnDisable()
{
    // Without a running motion the start position may not have been recorded yet. Otherwise the
    // object goes back to it, so that the next OnEnable does not start from the middle of a swing.
    if (!m_Motion.IsPlaying()) return;
    m_Motion.Kill();
    Object().SetLocalPosition(m_StartPosition);
}

void EffectRotateSkyBox::OnLateStep(float)
{
    const engine::MaterialRef& sky = The<engine::Drawing>().GetEnvironment().Sky;
    if (!sky) return;
    m_DynamicRotation += m_Speed;
    sky->Set("_Rotation", m_DynamicRotation);
}

// The sky material belongs to the environment and not to this component, so it would keep the last
// angle.
void EffectRotateSkyBox::OnDestroy()
{
    if (const engine::MaterialRef& sky = The<engine::Drawing>().GetEnvironment().Sky)
        sky->Set("_Rotation", m_InitRotation);
}

void EffectUVAnimation::OnLateStep(float elapsed)
{
    // The offset follows from the total time, not from the previous offset: speed 0.5 gives 1.5
    // after 3 s.
    m_PlayedSeconds += elapsed;
    if (auto* renderer = Object().Get<engine::MeshRenderer>())
        renderer->Override("_MainTexOffset", engine::Vec2{m_ScrollSpeedX, m_ScrollSpeedY} * m_PlayedSeconds);
}

void RegisterEffectControls(engine::Registry<engine::Component>& components)
{
    components.Add<EffectFadeOutEntity1, EffectFadeOutEntity2, EffectParticleFadeOut, EffectMotionGhost,
                   EffectCollisionPlay, EffectCollisionPlayTest>();
    components.Add<BallMark>("Ball");
    components.Add<Buff_AccelerateControl, BulletTestRotate, CakeBombControl, DamageControl, EffectDurationControl,
                   EffectFireRoad, EffectFresnelTextureAnimationControl, EffectImpulseControl, EffectLight,
                   EffectPositionPingPong, EffectRangeControl, EffectRocket1004Control, EffectRotateSkyBox,
                   EffectRotateTransform, EffectSpeedControl, EffectUVAnimation, ShotTrace, SkillRangeControl>();
}

}
