/*
 * Combines a time of day with a weather and keeps both in step. SetSceneStyle with a SceneStyle
 * writes the style first and then starts the weather, which overwrites parts of it; the overload
 * with a preset name leaves the weather alone. A custom weather takes priority over the one of the
 * weather level. The setters for level and weather start only store values, which are used when
 * the weather is next chosen. OnStep drives the lightning.
 */
#include "game/scene/style_scenes_setting.h"

#include "engine/base/assets.h"
#include "engine/base/random.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"
#include "engine/world/world.h"
#include "game/core/asset_names.h"
#include "game/core/sounds.h"
#include "game/core/test_component.h"
#include "game/scene/lightning.h"

namespace game {

using namespace engine;

void StyleScenesSetting::Fields(Archive& a)
{
    a("sceneStyle", m_SceneStyle)("styleScenes", m_StyleNames)("weathers", m_WeatherNames);
    a("customStyle", m_CustomStyle)("ThunderSoundsId", m_ThunderSoundsId)("playerPosTest", m_PlayerPosTest);
}

void StyleScenesSetting::OnCreate()
{
    // A style that was already set is kept. The weather is started here without events or
    // particles.
    if (!m_StyleNames.empty() && !m_CurrStyle) m_CurrStyle = IStyleScene::Load(m_StyleNames[0]);
    if (!m_WeatherNames.empty()) m_CurrWeather = IWeather::Load(m_WeatherNames[0]);
    if (m_CurrWeather) m_CurrWeather->StartWeather(CurrStyle());
}

void StyleScenesSetting::Apply(const Asset<IStyleScene>& style)
{
    if (!style) return;
    m_CurrStyle = style;
    style->SetSceneStyle();
}

void StyleScenesSetting::SetSceneStyle(const std::string& preset)
{
    const auto style = IStyleScene::Load(preset);
    if (!style) return;
    Apply(style);
    // Only a preset with lit lamps is reported, as Night; for others no event is sent and
    // listeners keep their state.
    if (style->lightSwitch) Fire(SceneStyleChangeEvent{SceneStyle::Night});
    ShowParticle(style->sceneParticle);
}

void StyleScenesSetting::SetSceneStyle(SceneStyle style)
{
    m_SceneStyle = style;
    // With three names the value of the style is the index. A later value applies the current
    // preset again, and with one or two names the current preset stays without being applied.
    if (m_StyleNames.size() == 3 && size_t(style) < 3)
        Apply(IStyleScene::Load(m_StyleNames[size_t(style)]));
    else if (m_StyleNames.size() == 3)
        Apply(m_CurrStyle);
    else if (m_StyleNames.empty())
        Apply(IStyleScene::Load(m_CustomStyle));
    if (m_CurrStyle) ShowParticle(m_CurrStyle->sceneParticle);
    Fire(SceneStyleChangeEvent{style});
    if (m_CustomWeather)
        SetSceneWeather(m_CustomWeather);
    else
        SetLevelWeather();
}

void StyleScenesSetting::SetWeatherFlash(bool isOpen)
{
    m_AddWeatherFlash = isOpen;
    // This reaches only the Lightning objects that exist now; the stored flag controls the flashes
    // in OnStep.
    for (Lightning* light : The<World>().All<Lightning>()) light->SetIsOpenThunder(isOpen);
}

void StyleScenesSetting::SetIWeather(const std::string& preset)
{
    m_CustomWeather = IWeather::Load(preset);
    if (m_CustomWeather)
        SetSceneWeather(m_CustomWeather);
    else
        SetLevelWeather();
}

void StyleScenesSetting::Start(const IWeather& weather, bool isNew)
{
    weather.StartWeather(CurrStyle());
    // Events mark the beginning of a weather. When the same level is started again after a change
    // of style, its values are sent but the events are not.
    if (isNew && weather.isSnow) Fire(SnowEvent{});
    if (isNew && weather.heightFogRange) Fire(FuracanEvent{});
    ShowParticle(weather.weatherParticle);
}

void StyleScenesSetting::SetSceneWeather(const Asset<IWeather>& weather)
{
    m_CurrWeather = weather;
    // A custom weather counts as new each time, so its events are sent again after every change of
    // the time of day.
    Start(*weather.Get(), true);
    // If the weather has no particles, only its haze and its events are used, not its light and wind.
    if (weather->weatherParticle.empty()) weather->EndWeather(CurrStyle());
}

void StyleScenesSetting::SetLevelWeather()
{
    if (!m_WeatherStart) {
        // This gives light and wind back to the style when the weather is off.
        if (m_CurrWeather) m_CurrWeather->EndWeather(CurrStyle());
        return;
    }
    // The level counts from 1 and is limited to the number of names: level 5 with three weathers
    // becomes 3 and uses index 2. Without names it becomes 0 and the method returns.
    m_WeatherLevel = std::min(m_WeatherLevel, int(m_WeatherNames.size()));
    if (m_WeatherLevel < 1) return; // the scene has no weather
    const bool isNew = m_WeatherLevel != m_CurrentWeatherLevel;
    if (isNew || !m_CurrWeather) m_CurrWeather = IWeather::Load(m_WeatherNames[size_t(m_WeatherLevel - 1)]);
    m_CurrentWeatherLevel = m_WeatherLevel;
    if (m_CurrWeather) Start(*m_CurrWeather.Get(), isNew);
}

void StyleScenesSetting::ShowParticle(const std::string& effect)
{
    Camera* camera = Camera::Main();
    // An empty name keeps the effect that is shown, so a weather without particles leaves the
    // effect of the style in place.
    if (effect.empty() || !camera) return;
    // The old effect goes before the new one is loaded, so a failed load leaves no effect.
    if (m_DefaultFX) m_DefaultFX->Destroy();
    const auto asset = The<Assets>().LoadNow<Template>(AssetUtility::GetEffectAsset(effect));
    if (!asset) return;
    SceneObject& shown = The<World>().Make(*asset.Get(), &camera->Object());
    shown.SetPosition(camera->Object().Position() + camera->Object().Forward() * 10);
    // The effect is a child of the camera, so its world rotation is reset to keep it from taking
    // over the tilt of the camera.
    shown.SetRotation({});
    m_DefaultFX = &shown;
}

void StyleScenesSetting::PlayThunderSound()
{
    if (m_ThunderSoundsId.empty()) return;
    PlaySoloEnvSound(The<VisualRandom>().OneOf(m_ThunderSoundsId), 150, SoloMode::HALF);
}

void StyleScenesSetting::OnStep(float elapsed)
{
    if (!m_WeatherStart) return;
    if (m_AddWeatherFlash && m_CurrWeather) {
        m_Flashes.StartAddWeather(*m_CurrWeather.Get(), elapsed, [this] { PlayThunderSound(); });
        // Remembers that flashes were active, so that they are switched off once and not in every
        // step.
        m_EndAddWeather = true;
    } else if (m_EndAddWeather) {
        m_Flashes.EndAddWeather();
        m_EndAddWeather = false;
    }
}

void StyleScenesSetting::OnFrame(float)
{
    if (m_PlayerPosTest) {
        const Vec3 position = m_PlayerPosTest->Position();
        The<Shaders>().Set("_Playerpos", Vec4{position.X, position.Y, position.Z, 0});
    }
    if (!The<Test::TestComponent>().IsTestData) return;
    const auto& input = The<Input>(); // for developers: F5 applies the style again, F switches the haze
    if (input.WasKeyPressed(KeyCode::F5)) SetSceneStyle(m_SceneStyle);
    if (!input.WasKeyPressed(KeyCode::F)) return;
    const bool isFog = !The<Shaders>().IsOn("STYLEFOG_ON");
    The<Shaders>().Switch("STYLEFOG_ON", isFog);
    Log(Level::Info, "haze: {0}", isFog);
}

void StyleScenesSetting::OnDisable()
{
    // The weather switches are global and would outlast this component. The check covers a
    // shutdown in which Shaders is already gone.
    if (Has<Shaders>()) IWeather::InitializeWeather();
}

}
