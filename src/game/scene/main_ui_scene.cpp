/*
 * Fades the chapter map towards a colour preset and keeps the time of day of the lobby.
 * NavSceneSetting holds the preset and blends sprites and text each frame; the preset itself
 * blends the light, environment and shader colours, and both take their steps from
 * ColorSetManager. MainUISceneSetting stores the style outside the component, announces it and
 * applies the matching preset.
 */
#include "game/scene/main_ui_scene.h"

#include "engine/draw/drawing.h"
#include "game/core/enums/battles.h"

#include <cmath>

namespace game {

using namespace engine;

namespace {
struct LobbyStyle { // time of day in the lobby, kept until the game exits
    SceneStyle Style = SceneStyle::Daytime;
};
}

bool ColorSetManager::ColorContrast(const Color& a, const Color& b, float contrast) const
{
    return std::abs(a.R - b.R) <= contrast && std::abs(a.G - b.G) <= contrast && std::abs(a.B - b.B) <= contrast;
}

Color ColorSetManager::SetColor(const Color& current, const Color& target, float speed, float elapsed) const
{
    // The step is a share of the remaining difference: with speed 2 and elapsed 0.05 it is a
    // tenth, so the steps shrink near the target.
    const Color next = Lerp(current, target, elapsed * speed);
    // Shrinking steps alone would only approach the target, so a colour within 0.01 in r, g and b
    // jumps to it.
    return ColorContrast(next, target, 0.01f) ? target : next;
}

void IMainUIAmbient::Fields(Archive& a)
{
    a("lightCol", lightCol)("addLightCol", addLightCol)("baseCol", baseCol)("maskCol", maskCol)("fogCol", fogCol);
    a("backgroundCol", backgroundCol)("backgroundColB", backgroundColB)("textCol", textCol);
    a("ambientColor", ambientColor)("pathCol", pathCol)("switchSpeed", switchSpeed);
}

void IMainUIAmbient::SetAmbient(float elapsed) const
{
    const auto blend = [&](const Color& now, const Color& target) {
        return The<ColorSetManager>().SetColor(now, target, switchSpeed, elapsed);
    };
    Light* light = The<Drawing>().MainLight();
    if (light && light->Kind() == LightKind::Directional) light->SetColor(blend(light->GetColor(), lightCol));
    auto& environment = The<Drawing>().GetEnvironment();
    environment.Ambient = blend(environment.Ambient, ambientColor);
    environment.Fog = blend(environment.Fog, fogCol);
    environment.FogFrom = 28; // the map is farther from the camera than a battle scene
    environment.FogDepth = 34;
    auto& shaders = The<Shaders>();
    const std::pair<const char*, const Color&> globals[] = {{"_SimpleModelBaseCol", baseCol},
                                                            {"_SimpleModeAddCol", addLightCol},
                                                            {"_SimpleModeMaskCol", maskCol},
                                                            {"_SimpleMainCol", pathCol}};
    // The shaders' current value is the start of each step, so no colour is stored here and a new
    // preset continues from what is shown.
    for (const auto& [name, target] : globals) shaders.Set(name, blend(shaders.Get(name).Color(), target));
}

void NavSceneSetting::Fields(Archive& a)
{
    a("ambient", m_AmbientName)("bgSpriteA", m_BgSpriteA)("bgSprite_Bg", m_BgSprite_Bg);
    a("bgSprite_Font", m_BgSprite_Font)("chapterText", m_ChapterText);
}

// Passes a copy, because SetAmbient assigns to m_AmbientName and its parameter would otherwise
// refer to that same string.
void NavSceneSetting::OnCreate() { SetAmbient(std::string(m_AmbientName)); }

void NavSceneSetting::OnEnable() { The<Shaders>().Switch("SIMPLEMODE_ON", true); }

void NavSceneSetting::OnDisable()
{
    if (Has<Shaders>()) The<Shaders>().Switch("SIMPLEMODE_ON", false);
}

void NavSceneSetting::SetAmbient(const std::string& preset)
{
    m_AmbientName = preset;
    m_Ambient = IMainUIAmbient::Load(preset);
}

void NavSceneSetting::OnFrame(float elapsed)
{
    if (!m_Ambient) return;
    m_Ambient->SetAmbient(elapsed);
    // Generic in `shown`, because sprites and the 3D text are different types; a missing one is
    // skipped.
    const auto blend = [&](auto& shown, const Color& target) {
        if (shown)
            shown->SetColor(
                The<ColorSetManager>().SetColor(shown->GetColor(), target, m_Ambient->switchSpeed, elapsed));
    };
    blend(m_BgSpriteA, m_Ambient->backgroundCol);
    blend(m_BgSprite_Bg, m_Ambient->backgroundColB);
    blend(m_BgSprite_Font, m_Ambient->backgroundColB);
    blend(m_ChapterText, m_Ambient->textCol);
}

void MainUISceneSetting::Fields(Archive& a) { a("styleScenes", m_StyleNames); }

void MainUISceneSetting::OnCreate()
{
    The<Shaders>().Set("_Playerpos", Vec4());
    if (!m_StyleNames.empty()) m_CurrStyle = IStyleScene::Load(m_StyleNames[0]);
}

void MainUISceneSetting::OnStart() { SetSceneStyle(CurrentSceneStyle()); }
SceneStyle MainUISceneSetting::CurrentSceneStyle() { return The<LobbyStyle>().Style; }

void MainUISceneSetting::SetSceneStyle(SceneStyle style)
{
    The<LobbyStyle>().Style = style;
    Fire(MainUISceneStyleChangeEvent{style});
    // The style is stored and announced even without exactly three presets; only the choice of a
    // preset needs them.
    if (m_StyleNames.size() != 3) return;
    // A style outside the three keeps the current preset, which is then applied again.
    if (size_t(style) < 3) m_CurrStyle = IStyleScene::Load(m_StyleNames[size_t(style)]);
    if (m_CurrStyle) m_CurrStyle->SetSceneStyle();
}

}
