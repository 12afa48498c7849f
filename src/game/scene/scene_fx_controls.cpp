/*
 * Starts and stops particle effects with the scene style and the storm event, and steers particles
 * along a flow picture. Effects that depend on a style preset read it from StyleScenesSetting at
 * each style event and stop if there is none; fireflies compare the style in the event instead.
 */
#include "game/scene/scene_fx_controls.h"

#include "engine/world/world.h"
#include "game/scene/style_scenes_setting.h"

namespace game {

void ScenesFXControl::OnEnable()
{
    m_Scope.On<FuracanEvent>([this] { m_FuracanStart = true; });
    m_Scope.On<SceneStyleChangeEvent>([this] {
        const auto* setting = The<engine::World>().First<StyleScenesSetting>();
        const IStyleScene* style = setting ? setting->CurrStyle() : nullptr;
        // Effects for the storm (m_FuracanUse) are excluded here, as OnStep starts them.
        const bool isCalm = style && style->isActiveSFX && !setting->GetWeatherStart() && !m_FuracanUse;
        m_Particles->Settings().IsRingBuffer = isCalm && m_RingbuffMode;
        if (isCalm)
            m_Particles->Play();
        else
            m_Particles->Stop();
    });
}

void ScenesFXControl::OnStep(float)
{
    if (m_FuracanUse && m_FuracanStart && !m_Particles->IsPlaying()) m_Particles->Play();
}

void SceneFXLitControl::OnEnable()
{
    m_Scope.On<SceneStyleChangeEvent>([this] {
        const auto* setting = The<engine::World>().First<StyleScenesSetting>();
        if (setting && setting->CurrStyle() && setting->CurrStyle()->lightSwitch)
            m_Particles->Play();
        else
            m_Particles->Stop();
    });
}

void FireflyControl::OnCreate()
{
    // Registered outside m_Scope, because this handler switches its own object off and must still
    // run to switch it on again.
    m_PermanentEvents.On<SceneStyleChangeEvent>(
        [this](const SceneStyleChangeEvent& event) { Object().SetActive(event.Style == m_Style); });
}

std::shared_ptr<ParticleFlowMap::Flow> ParticleFlowMap::Flow::Read(const std::string&, std::string_view bytes)
{
    return std::make_shared<Flow>(Flow{engine::Picture::Read(bytes)});
}

void ParticleFlowMap::Fields(Archive& a)
{
    a("flowMap", m_FlowMapName)("Size", m_Size)("Strength", m_Strength)("Boundary", m_Boundary)("Reverse", m_Reverse);
}

void ParticleFlowMap::OnCreate()
{
    SceneFXControl::OnCreate();
    m_FlowMap = The<engine::Assets>().LoadNow<Flow>(m_FlowMapName);
}

std::optional<Vec3> ParticleFlowMap::FlowAt(Vec3 position) const
{
    // Measured from the low corner of an area centred on the object: with size 20 and a particle 5
    // beyond the centre in X, from.X is 15 and u is 0.75.
    const Vec3 from = position + m_Size * 0.5f - Object().Position();
    const float u = from.X / m_Size.X, v = from.Z / m_Size.Z;
    if (u < 0 || u > 1 || v < 0 || v > 1) return {};
    // A share of exactly 1 would give `count`, one past the end, hence the limit.
    const auto cell = [](float share, int count) { return std::min(int(share * float(count)), count - 1); };
    // v grows to the north, but row 0 of the picture is its northern edge.
    const int x = cell(u, m_FlowMap->Width), y = m_FlowMap->Height - 1 - cell(v, m_FlowMap->Height);
    const uint8_t* pixel = &m_FlowMap->Pixels.at(size_t(y * m_FlowMap->Width + x) * 4);
    // Bytes 0 to 255 map to -1 to 1; the second byte is the Z direction.
    const Vec3 direction{float(pixel[0]) / 127.5f - 1, 0, float(pixel[1]) / 127.5f - 1};
    return m_Reverse ? direction * -1 : direction;
}

void ParticleFlowMap::OnLateStep(float)
{
    if (m_Strength < 0 || !m_FlowMap) return;
    for (engine::Particle& particle : m_Particles->Live()) {
        // The flow replaces the velocity. Outside the area the particle ends if m_Boundary is set;
        // otherwise its velocity is left alone.
        if (const auto direction = FlowAt(particle.Position))
            particle.Velocity = *direction * m_Strength;
        else if (m_Boundary)
            particle.Remaining = 0;
    }
}

}
