#pragma once
#include "engine/base/assets.h"
#include "engine/base/fields.h"
#include "game/core/engine_names.h"

#include <functional>
#include <memory>
#include <string>

namespace game {

std::string StyleAssetName(const std::string& preset);        // "Night"
void SetPicture(const char* global, const std::string& name); // for all shaders; no name: it stays as it is

// Fields that a file of the scenes' styles holds.
template <class T>
struct ScenePreset {
    static engine::Asset<T> Load(const std::string& name) // no name: none
    {
        return name.empty() ? engine::Asset<T>() : The<engine::Assets>().LoadNow<T>(StyleAssetName(name));
    }
    static std::shared_ptr<T> Read(const std::string&, std::string_view bytes)
    {
        auto preset = std::make_shared<T>();
        engine::ReadJson(bytes, *preset, engine::Names::Known);
        return preset;
    }
};

// Haze near the ground, of a time of day or of a weather.
struct SceneFog {
    bool isFog = false;
    float fogRange = 0, heightFogLum = 1;
    std::string fogGradientMap, heightFogTexture; // pictures
    Vec4 heightFogTile{1, 1, 0, 0};
    Color heightFogColor;

    void Fields(Archive& a);
    void Apply() const; // all but the switch
};

// A time of day. Written to the global values that all shaders read; it takes effect at once.
struct IStyleScene : SceneFog, ScenePreset<IStyleScene> {
    std::string windNoise; // picture
    Vec3 windDir{1, 0, 0};
    float windPow = 0;
    std::string sceneParticle; // an effect before the camera; empty: none
    bool isActiveSFX = true;   // whether small effects of the scene may play
    Color lightColor, ambientColor;
    float lightIntensity = 1;
    Vec3 lightDir; // degrees
    bool isNeon = false;
    bool lightSwitch = false; // lamps and windows are lit
    Color cameraCol, hazeColor;
    float hazeDepth = 32; // metres until it is thick
    float gray = 0, monsterBrightness = 1, effectBrightness = 1;
    bool onHotDistrot = false; // heat haze

    void Fields(Archive& a);
    void SetSceneStyle() const;
};

// Rain, snow or dust over a time of day.
struct IWeather : SceneFog, ScenePreset<IWeather> {
    bool heightFogRange = false; // a storm
    Vec3 windDir{1, 0, 0};
    float windPow = 0;
    std::string weatherParticle;
    bool isSnow = false;
    Color snowColor;
    float snowIntensity = 0;
    std::string snowNoise; // picture
    bool isRain = false;
    bool isFlowMap = false; // with rain: wet ground
    bool isFlash = false;
    Vec2 timeRange{5, 12}; // seconds from flash to flash
    float monsterBrightness = 1;

    void Fields(Archive& a);
    static void InitializeWeather(); // dry ground, and the sky keeps still
    void StartWeather(const IStyleScene* style) const;
    void EndWeather(const IStyleScene* style) const;
};

// Lightning: one flash of half a second, then a pause of its weather's range.
class LightningFlashes {
public:
    void StartAddWeather(const IWeather& weather, float elapsed, const std::function<void()>& playSound);
    void EndAddWeather();

private:
    float m_CurrTime = 0;     // of the running flash, 1 down to 0
    float m_IntervalTime = 0; // seconds until the next
};

}
