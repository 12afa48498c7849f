/*
 * Turns style and weather presets into global shader values, light settings and environment
 * colours. These targets are shared: a style writes its full look first, and a weather then
 * overwrites parts of it. EndWeather needs the style again to put those parts back. Lightning is
 * separate and keeps its own timers, which advance only when StartAddWeather is called.
 */
#include "game/scene/scene_presets.h"

#include "engine/base/assets.h"
#include "engine/base/random.h"
#include "engine/draw/drawing.h"
#include "engine/draw/renderer.h"
#include "game/battle/queries.h"

#include <algorithm>
#include <cmath>

namespace game {

using namespace engine;

// If the name is empty or the load fails, the shaders keep the picture they had. The reference
// carries the asset handle along with the picture, so the handle is not lost when this function
// returns.
void SetPicture(const char* global, const std::string& name)
{
    if (name.empty()) return;
    const auto asset = std::make_shared<Asset<Texture>>(The<Assets>().LoadNow<Texture>("Assets/GameMain/" + name));
    if (*asset) The<Shaders>().Set(global, TextureRef(asset, const_cast<Texture*>(asset->Get())));
}

namespace {

// Returns null unless the main light is directional, so callers leave other kinds of light
// unchanged.
Light* MainLight()
{
    Light* light = The<Drawing>().MainLight();
    return light && light->Kind() == LightKind::Directional ? light : nullptr;
}

float Wind(float power) { return IsTimeStopActive() ? 0 : power; } // no wind while a skill stops the time

}

std::string StyleAssetName(const std::string& preset) { return "Assets/GameMain/Scenes/Styles/" + preset + ".style"; }

void SceneFog::Fields(Archive& a)
{
    a("isFog", isFog)("fogRange", fogRange)("fogGradientMap", fogGradientMap);
    a("heightFogTexture", heightFogTexture)("heightFogTile", heightFogTile);
    a("heightFogLum", heightFogLum)("heightFogColor", heightFogColor);
}

void SceneFog::Apply() const
{
    auto& shaders = The<Shaders>();
    shaders.Set("_HeightFogColor", heightFogColor);
    shaders.Set("_HeightFogLum", heightFogLum);
    SetPicture("_HeightFogTexture", heightFogTexture);
    shaders.Set("_HeightFogTextureTrans", heightFogTile);
    shaders.Set("_FogRange", fogRange);
    SetPicture("_StyleFogTex", fogGradientMap);
}

void IStyleScene::Fields(Archive& a)
{
    SceneFog::Fields(a);
    a("windNoise", windNoise)("windDir", windDir)("windPow", windPow);
    a("sceneParticle", sceneParticle)("isActiveSFX", isActiveSFX);
    a("lightColor", lightColor)("ambientColor", ambientColor)("lightIntensity", lightIntensity)("lightDir", lightDir);
    a("isNeon", isNeon)("lightSwitch", lightSwitch)("cameraCol", cameraCol)("hazeColor", hazeColor);
    a("hazeDepth", hazeDepth);
    a("gray", gray)("monsterBrightness", monsterBrightness)("effectBrightness", effectBrightness);
    a("onHotDistrot", onHotDistrot);
}

// Must run before StartWeather, because both write wind, ambient light and monster brightness, and
// the last writer wins.
void IStyleScene::SetSceneStyle() const
{
    auto& shaders = The<Shaders>();
    shaders.Switch("STYLEFOG_ON", isFog);
    // Without fog the old fog values stay in the shaders, but the switch above turns their use
    // off.
    if (isFog) Apply();
    SetPicture("_NoisTex", windNoise);
    shaders.Set("_WindPow", windPow);
    shaders.Set("_windDir", windDir);
    shaders.Set("_Gray", gray);
    // The rotation goes to a main light of any kind; colour, intensity and shadow below go only to
    // a directional one.
    if (Light* light = The<Drawing>().MainLight()) light->Object().SetLocalRotation(Euler(lightDir));
    if (Light* light = MainLight()) {
        light->SetColor(lightColor);
        light->SetIntensity(lightIntensity);
        // The alpha of the light colour serves as the shadow setting.
        light->SetShadow(lightColor.A);
    }
    The<Drawing>().GetEnvironment().Ambient = ambientColor;
    engine::Environment& environment = The<Drawing>().GetEnvironment();
    environment.Fog = hazeColor;
    environment.Overhead = cameraCol;
    // The haze begins behind the heroes and hides the far end of the street.
    environment.FogFrom = 26;
    environment.FogDepth = hazeDepth;
    shaders.Switch("NEON_ON", isNeon);
    shaders.Switch("NightON", lightSwitch);
    if (Camera* camera = Camera::Main()) camera->SetBackground(cameraCol);
    shaders.Set("_Monsterbrightness", monsterBrightness);
    shaders.Set("_EffectBrightness", effectBrightness);
}

void IWeather::Fields(Archive& a)
{
    SceneFog::Fields(a);
    a("heightFogRange", heightFogRange)("windDir", windDir)("windPow", windPow)("weatherParticle", weatherParticle);
    a("isSnow", isSnow)("snowColor", snowColor)("snowIntensity", snowIntensity)("snowNoise", snowNoise);
    a("isRain", isRain)("isFlowMap", isFlowMap)("monsterBrightness", monsterBrightness);
    a("isFlash", isFlash)("timeRange", timeRange);
}

void IWeather::InitializeWeather()
{
    for (const char* keyword : {"SURFACENORMAL_ON", "TOP_ON", "FLASHON"}) The<Shaders>().Switch(keyword, false);
}

void IWeather::StartWeather(const IStyleScene* style) const
{
    // Switches are global and outlast the weather that set them, so those of the previous weather
    // are cleared first.
    InitializeWeather();
    auto& shaders = The<Shaders>();
    if (isRain) {
        // Rain dims the colour of the style, not the current colour of the light. A channel of 0.8
        // becomes 0.72 however often the weather is started.
        if (Light* light = MainLight(); light && style) light->SetColor(style->lightColor * 0.9f);
        if (style) The<Drawing>().GetEnvironment().Ambient = style->ambientColor * 0.9f;
        shaders.Set("_Monsterbrightness", monsterBrightness);
        if (isFlowMap) shaders.Switch("SURFACENORMAL_ON", true);
    }
    shaders.Set("_windDir", windDir);
    shaders.Set("_WindPow", Wind(windPow));
    // A weather without fog leaves the fog of the style as it is.
    if (isFog) {
        shaders.Switch("STYLEFOG_ON", true);
        Apply();
        shaders.Set("_HFogRange", heightFogRange);
    }
    if (isSnow) {
        shaders.Switch("TOP_ON", true);
        shaders.Set("_TColor", snowColor);
        SetPicture("_TopNoise", snowNoise);
        shaders.Set("_TopRange", snowIntensity);
    }
}

void IWeather::EndWeather(const IStyleScene* style) const
{
    auto& shaders = The<Shaders>();
    // Without a style there is nothing to restore, so light, wind and fog picture keep the values
    // of the weather.
    if (style) {
        if (Light* light = MainLight()) light->SetColor(style->lightColor);
        The<Drawing>().GetEnvironment().Ambient = style->ambientColor;
        shaders.Set("_windDir", style->windDir);
        shaders.Set("_WindPow", Wind(style->windPow));
        // SetPicture ignores an empty name, so the picture is cleared first; otherwise a style
        // without one would keep the picture of the weather.
        shaders.Set("_StyleFogTex", TextureRef());
        SetPicture("_StyleFogTex", style->fogGradientMap);
    }
    // The fog switch stays on if the weather or the style has fog. SetSceneWeather relies on this
    // when it ends a weather but keeps its haze.
    if (!isFog && !(style && style->isFog)) shaders.Switch("STYLEFOG_ON", false);
    shaders.Set("_TopRange", 3);
    shaders.Switch("TOP_ON", false);
    shaders.Switch("SURFACENORMAL_ON", false);
}

void LightningFlashes::StartAddWeather(const IWeather& weather, float elapsed, const std::function<void()>& playSound)
{
    static const Name isOn{"FLASHON"}, brightness{"_FlashTime"};
    if (!weather.isFlash) return;
    auto& shaders = The<Shaders>();
    shaders.Switch(isOn, true);
    // The interval starts at 0, so the first call starts a flash at once. The interval is counted
    // from the start of a flash: with 5 s, the half second of light is part of the 5.
    if (m_IntervalTime <= 0) {
        m_IntervalTime = The<VisualRandom>().Float(weather.timeRange.X, weather.timeRange.Y);
        m_CurrTime = 1;
        playSound();
        return;
    }
    m_IntervalTime -= elapsed;
    if (m_CurrTime <= 0) return;
    m_CurrTime -= 2 * elapsed;
    // During a flash the light rises twice, and it is dark again before the flash ends.
    const float u = (m_CurrTime - 0.33f) / 0.33f, saw = -u - 0.5f - std::floor(-u - 0.5f);
    // At m_CurrTime 0.66, u is 1 and saw is 0.5, which gives full brightness. At 0.49, saw has
    // just wrapped to about 0.015, which gives 0.03. From 0.33 down, u is not above 0 and the
    // result is 0.
    shaders.Set(brightness, Clamp01(2 * std::min(saw, u)));
}

// Both timers keep their values, so a later StartAddWeather continues the old interval.
void LightningFlashes::EndAddWeather() { The<Shaders>().Switch("FLASHON", false); }

}
