/*
 * Animates the lamps and the heat haze of a scene in the physics step. The neon sign and the
 * patrol car derive their flicker from game time, so neither keeps a phase of its own. The haze
 * instead compares the current style with the state it used last and acts only when that changes.
 */
#include "game/scene/scene_lights.h"

#include "engine/base/clock.h"
#include "engine/draw/camera.h"
#include "engine/draw/material.h"
#include "engine/world/world.h"
#include "game/scene/style_scenes_setting.h"

#include <cmath>

namespace game {

using namespace engine;

namespace {
float SceneTime() { return float(The<Clock>().GameTime()); }
}

void NeonLightColControl::OnCreate()
{
    m_Light = &Object().Need<Light>();
    // Each step scales this stored colour; scaling the light's own colour again and again would
    // let the changes add up.
    m_InitialCol = m_Light->GetColor();
}

void NeonLightColControl::OnEnable()
{
    m_Scope.On<SceneStyleChangeEvent>(
        [this](const SceneStyleChangeEvent& event) { m_IsNight = event.Style == SceneStyle::Night; });
}

void NeonLightColControl::OnPhysics(float)
{
    if (!m_IsNight) return; // by day the sign keeps its last colour
    const float t = SceneTime();
    // The sign is dark for the first 0.2 s of every 3 s, and b flickers in the first 0.3 s of
    // every 5 s. At t = 3.1 both are 0; at t = 5.1 a is 1, and the sum is limited to 1.25.
    const float a = std::fmod(t, 3.f) > 0.2f ? 1.f : 0.f;
    const float b = std::fmod(t, 5.f) <= 0.3f ? 0.5f + 0.5f * std::sin(90 * t) : 0;
    The<Shaders>().Set("_neonTimeA", a);
    The<Shaders>().Set("_neonTimeB", b);
    m_Light->SetColor(m_InitialCol * std::clamp(a + b, 0.f, 1.25f));
}

void FlashLampColControl::OnPhysics(float)
{
    const float t = SceneTime() * m_Speed, a = 0.5f + 0.5f * std::sin(t), b = 0.5f + 0.5f * std::cos(t);
    if (Renderer* own = Object().Get<Renderer>()) {
        own->OwnMaterial().Set("_AlarmTimeA", a);
        own->OwnMaterial().Set("_AlarmTimeB", b);
    }
    if (m_R1) m_R1->OwnMaterial().Set("_Color", Color{1, 0, 0, 1} * (0.6f * a));
    if (m_R2) m_R2->OwnMaterial().Set("_Color", Color{0, 0, 1, 1} * (0.6f * a));
}

void HotDisturbanceEffect::OnPhysics(float)
{
    const auto* setting = The<World>().First<StyleScenesSetting>();
    const IStyleScene* style = setting ? setting->CurrStyle() : nullptr;
    const bool isHot = style && style->onHotDistrot;
    // std::exchange stores the new state and returns the old one, so the material is built once
    // per change and not in each step.
    if (isHot == std::exchange(m_OnDistrot, isHot)) return;
    m_Haze.End();
    if (!isHot) return;
    m_Haze.Begin();
    const MaterialRef haze = Material::Make("Haze");
    haze->Set("_DistrotStrength", m_HotStrength);
    haze->Set("_DistrotSpeed", m_HotSpeed);
    Object().Need<Camera>().AddEffect(m_Haze, haze);
}

}
