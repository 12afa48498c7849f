#include "game/scene/scene_lights.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/draw/camera.h"
#include "engine/draw/material.h"
#include "engine/draw/rig.h"
#include "engine/world/world.h"
#include "game/scene/style_scenes_setting.h"

#include <cmath>

namespace game {

using namespace engine;

namespace {
float SceneTime() { return float(The<Clock>().Game()); }
}

void NeonLightColControl::OnCreate()
{
    m_Light = &Object().Need<Light>();
    m_InitialCol = m_Light->GetColor();
}

void NeonLightColControl::OnEnable()
{
    m_Scope.On<SceneStyleChangeEvent>(
        [this](const SceneStyleChangeEvent& event) { m_IsNight = event.Style == SceneStyle::Night; });
}

void NeonLightColControl::OnPhysics(float)
{
    if (!m_IsNight) return; // it keeps its last colour
    const float t = SceneTime();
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
        own->Own().Set("_AlarmTimeA", a);
        own->Own().Set("_AlarmTimeB", b);
    }
    if (m_R1) m_R1->Own().Set("_Color", Color{1, 0, 0, 1} * (0.6f * a));
    if (m_R2) m_R2->Own().Set("_Color", Color{0, 0, 1, 1} * (0.6f * a));
}

void LightingUVControl::OnCreate()
{
    m_Line = &Object().Need<Line>();
    m_Tiling = m_Line->Own().Get("_MainTex_ST").Vector();
}

void LightingUVControl::OnFrame(float)
{
    const auto points = m_Line->Points();
    if (points.size() < 2) return;
    m_Tiling.X = Distance(points[0], points[1]);
    m_Line->Own().Set("_MainTex_ST", m_Tiling);
}

void VolumeLightDir::OnFrame(float)
{
    const Renderer* own = Object().Get<Renderer>();
    if (!m_LightObj || !own || !own->Shared()) return;
    const Vec3 place = m_LightObj->Position();
    own->Shared()->Set("_LightDir", Vec4{place.X, place.Y, place.Z, 0});
}

void ShaderBrightness::OnFrame(float) { Object().Need<Renderer>().Own().Set("_Brightness", brightness); }

void CustomLightMap::Fields(Archive& a)
{
    a("lightMapOffset", m_LightMapOffset)("lightMap", m_LightMapName)("mapSize", m_MapSize);
}

void CustomLightMap::OnStart()
{
    const auto* camera = Object().Get<VirtualCamera>();
    const Collider* volume = camera ? camera->Confiner() : nullptr;
    const std::string name = volume ? volume->Object().Name() : "";
    const int map = name.size() > 10 ? ReadNumber<int>(std::string_view(name).substr(10)).value_or(0) : 0;
    auto& shaders = The<Shaders>();
    shaders.Set("_LightMapOffset", m_LightMapOffset);
    SetPicture("_LightMap", m_LightMapName);
    shaders.Set("_LightMapSize", m_MapSize);
    constexpr Vec4 ways[] = {{0, 0, 1, 0}, {1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 0, 1}};
    if (map >= 1 && map <= 4) shaders.Set("_LightMapDirection", ways[map - 1]);
}

void HotDisturbanceEffect::OnPhysics(float)
{
    const auto* setting = The<World>().First<StyleScenesSetting>();
    const IStyleScene* style = setting ? setting->CurrStyle() : nullptr;
    const bool isHot = style && style->onHotDistrot;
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
