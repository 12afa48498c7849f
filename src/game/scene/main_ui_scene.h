#pragma once
#include "engine/base/assets.h"
#include "engine/draw/renderer.h"
#include "engine/world/template.h"
#include "game/scene/scene_presets.h"

namespace game {

enum class SceneStyle;

// Changes a colour step by step towards a target colour.
class ColorSetManager {
public:
    Color SetColor(const Color& current, const Color& target, float speed, float elapsed) const;
    // Returns true if r, g and b each differ by at most `contrast`.
    bool ColorContrast(const Color& a, const Color& b, float contrast) const;
};

// The colours of the chapter map at one difficulty.
struct IMainUIAmbient : ScenePreset<IMainUIAmbient> {
    Color lightCol, addLightCol, baseCol, maskCol, fogCol, backgroundCol, backgroundColB, textCol, ambientColor,
        pathCol;
    float switchSpeed = 2; // share of the remaining colour difference removed per second

    void Fields(Archive& a);
    void SetAmbient(float elapsed) const; // changes light, haze and map one step towards this preset's colours
};

// Fades the chapter map to the colours of a preset. A new preset starts from the current colours.
class NavSceneSetting : public engine::Component {
public:
    void SetAmbient(const std::string& preset);

    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnEnable() override; // the scenery uses the map's colours while this component is active
    void OnDisable() override;
    void OnFrame(float elapsed) override;

private:
    std::string m_AmbientName;
    engine::Asset<IMainUIAmbient> m_Ambient;
    engine::PathRef<engine::Sprite> m_BgSpriteA, m_BgSprite_Bg, m_BgSprite_Font;
    engine::PathRef<engine::Text3D> m_ChapterText;
};

struct MainUISceneStyleChangeEvent {
    SceneStyle Style;
};

// The time of day in the lobby. It is kept during battles.
class MainUISceneSetting : public engine::Component {
public:
    void SetSceneStyle(SceneStyle style);
    static SceneStyle CurrentSceneStyle(); // also valid while the lobby is closed
    const IStyleScene* CurrStyle() const { return m_CurrStyle.Get(); }

    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnStart() override;

private:
    std::vector<std::string> m_StyleNames; // presets for the three times of day, in the order of SceneStyle
    engine::Asset<IStyleScene> m_CurrStyle;
};

}
