#pragma once
#include "engine/base/assets.h"
#include "engine/draw/renderer.h"
#include "engine/world/template.h"
#include "game/scene/scene_presets.h"

namespace game {

enum class SceneStyle;

// One step from a colour towards another; close by, it is there.
class ColorSetManager {
public:
    Color SetColor(const Color& current, const Color& target, float speed, float elapsed) const;
    bool ColorContrast(const Color& a, const Color& b, float contrast) const; // r, g and b alike within it
};

// The colours of the chapter map in one difficulty.
struct IMainUIAmbient : ScenePreset<IMainUIAmbient> {
    Color lightCol, addLightCol, baseCol, maskCol, fogCol, backgroundCol, backgroundColB, textCol, ambientColor,
        pathCol;
    float switchSpeed = 2; // part of the way in a second

    void Fields(Archive& a);
    void SetAmbient(float elapsed) const; // one step of light, haze and map towards them
};

// Blends the chapter map towards a preset: another one starts a new fade from the colours of now.
class NavSceneSetting : public engine::Component {
public:
    void SetAmbient(const std::string& preset);

    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnEnable() override; // scenery has the map's colours as long as it is there
    void OnDisable() override;
    void OnFrame(float elapsed) override;

private:
    std::string m_AmbientName;
    engine::Asset<IMainUIAmbient> m_Ambient;
    engine::Tied<engine::Sprite> m_BgSpriteA, m_BgSprite_Bg, m_BgSprite_Font;
    engine::Tied<engine::Text3D> m_ChapterText;
};

struct MainUISceneStyleChangeEvent {
    SceneStyle Style;
};

// The lobby's time of day; a battle in between does not change it.
class MainUISceneSetting : public engine::Component {
public:
    void SetSceneStyle(SceneStyle style);
    static SceneStyle Now(); // also while no lobby is there
    const IStyleScene* CurrStyle() const { return m_CurrStyle.Get(); }

    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnStart() override;

private:
    std::vector<std::string> m_StyleNames; // three, in the order of SceneStyle
    engine::Asset<IStyleScene> m_CurrStyle;
};

}
