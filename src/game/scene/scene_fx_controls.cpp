#include "game/scene/scene_fx_controls.h"

#include "engine/draw/material.h"
#include "engine/world/world.h"
#include "game/scene/style_scenes_setting.h"

namespace game {

void ScenesFXControl::OnEnable()
{
    m_Scope.On<FuracanEvent>([this] { m_FuracanStart = true; });
    m_Scope.On<SceneStyleChangeEvent>([this] {
        const auto* setting = The<engine::World>().First<StyleScenesSetting>();
        const IStyleScene* style = setting ? setting->CurrStyle() : nullptr;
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
    if (m_FuracanUse && m_FuracanStart && !m_Particles->Playing()) m_Particles->Play();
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
    m_Always.On<SceneStyleChangeEvent>(
        [this](const SceneStyleChangeEvent& event) { Object().SetActive(event.Style == m_Style); });
}

void MaterialTopInitial::OnStart() { The<engine::Shaders>().Switch("TOP_ON", false); }

}
