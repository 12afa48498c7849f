#pragma once
#include "engine/base/assets.h"
#include "engine/world/template.h"
#include "game/core/enums/battles.h"
#include "game/scene/scene_presets.h"

namespace game {

struct SceneStyleChangeEvent {
    SceneStyle Style;
};
struct SnowEvent {};
struct FuracanEvent {}; // event: a storm has begun

// Time of day and weather of a battle scene. The battle sets both from the scene configuration.
class StyleScenesSetting : public engine::Component {
public:
    void SetSceneStyle(const std::string& preset); // empty name: changes nothing
    void SetSceneStyle(SceneStyle style);          // uses the scene's preset for `style`, then applies the weather
    void SetIWeather(const std::string& preset);   // empty name: uses the weather of the current weather level
    void SetWeatherStart(bool isStart) { m_WeatherStart = isStart; }
    bool GetWeatherStart() const { return m_WeatherStart; }
    void SetWeatherFlash(bool isOpen);
    void SetWeatherLevel(int level) { m_WeatherLevel = level; }
    int WeatherLevel() const { return m_WeatherLevel; }

    const IStyleScene* CurrStyle() const { return m_CurrStyle.Get(); }
    const IWeather* CurrWeather() const { return m_CurrWeather.Get(); }

    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnStep(float elapsed) override;
    void OnFrame(float elapsed) override;
    void OnDisable() override; // removes the weather, because the next scene has its own

private:
    void Apply(const engine::Asset<IStyleScene>& style);
    void SetSceneWeather(const engine::Asset<IWeather>& weather);
    void SetLevelWeather();
    void Start(const IWeather& weather, bool isNew);
    void ShowParticle(const std::string& effect); // replaces the effect in front of the camera by `effect`
    void PlayThunderSound();

    SceneStyle m_SceneStyle = SceneStyle::Daytime;
    // Names of the scene's presets. m_StyleNames: three times of day in the order of SceneStyle, or empty.
    // m_WeatherNames: one weather for each weather level.
    std::vector<std::string> m_StyleNames, m_WeatherNames;
    std::string m_CustomStyle; // preset for the time of day if m_StyleNames is empty
    std::vector<int> m_ThunderSoundsId{11020, 11021, 11022};
    engine::Asset<IStyleScene> m_CurrStyle;
    engine::Asset<IWeather> m_CurrWeather, m_CustomWeather;
    int m_WeatherLevel = 1, m_CurrentWeatherLevel = 1; // requested weather level, and level in use; 1 is the first
    bool m_WeatherStart = false, m_AddWeatherFlash = false, m_EndAddWeather = false;
    LightningFlashes m_Flashes;
    Ref<engine::SceneObject> m_DefaultFX;
    engine::PathRef<engine::SceneObject> m_PlayerPosTest; // the shaders use its position as the leader's position
};

}
