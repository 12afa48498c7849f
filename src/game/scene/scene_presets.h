#pragma once
#include "engine/base/assets.h"
#include "engine/base/fields.h"
#include "game/core/engine_names.h"

#include <functional>
#include <memory>
#include <string>

namespace game {

std::string StyleAssetName(const std::string& preset);        // returns the asset name of a preset such as "Night"
void SetPicture(const char* global, const std::string& name); // sets a picture for all shaders; empty name: no change

// Base of presets, which are read from files in Scenes/Styles.
template <class T>
struct ScenePreset {
    static engine::Asset<T> Load(const std::string& name) // loads a preset; empty name: returns an empty asset
    {
        return name.empty() ? engine::Asset<T>() : The<engine::Assets>().LoadNow<T>(StyleAssetName(name));
    }
    static std::shared_ptr<T> Read(const std::string&, std::string_view bytes)
    {
        auto preset = std::make_shared<T>();
        engine::ReadJson(bytes, *preset, engine::FieldCheck::Known);
        return preset;
    }
};

// Haze near the ground, defined by a time of day or a weather.
struct SceneFog {
    bool isFog = false;
    float fogRange = 0, heightFogLum = 1;
    std::string fogGradientMap, heightFogTexture; // asset names of the pictures that shape the haze
    Vec4 heightFogTile{1, 1, 0, 0};
    Color heightFogColor;

    void Fields(Archive& a);
    void Apply() const; // sends all values except isFog to the shaders
};

// The look of the scene at a time of day. SetSceneStyle writes it to the global values of all shaders at once.
struct IStyleScene : SceneFog, ScenePreset<IStyleScene> {
    std::string windNoise; // asset name of the picture with the pattern of the wind
    Vec3 windDir{1, 0, 0};
    float windPow = 0;
    std::string sceneParticle; // effect in front of the camera; empty: no effect
    bool isActiveSFX = true;   // false: stops small effects of the scene
    Color lightColor, ambientColor;
    float lightIntensity = 1;
    Vec3 lightDir; // direction of the light: rotation in degrees
    bool isNeon = false;
    bool lightSwitch = false; // true: lamps and windows are lit
    Color cameraCol, hazeColor;
    float hazeDepth = 32; // metres over which the haze becomes dense
    float gray = 0, monsterBrightness = 1, effectBrightness = 1;
    bool onHotDistrot = false; // true: shows heat haze

    void Fields(Archive& a);
    void SetSceneStyle() const;
};

// A weather, such as rain, snow or dust. It replaces the current time of day's values for wind, fog and light.
struct IWeather : SceneFog, ScenePreset<IWeather> {
    bool heightFogRange = false; // true: a storm, in which fog also covers distant objects
    Vec3 windDir{1, 0, 0};
    float windPow = 0;
    std::string weatherParticle;
    bool isSnow = false;
    Color snowColor;
    float snowIntensity = 0;
    std::string snowNoise; // asset name of the picture with the pattern of the snow
    bool isRain = false;
    bool isFlowMap = false; // true: the ground is wet when it rains
    bool isFlash = false;
    Vec2 timeRange{5, 12}; // shortest and longest time between two flashes, in seconds
    float monsterBrightness = 1;

    void Fields(Archive& a);
    static void InitializeWeather(); // removes wet ground, snow and flashes
    void StartWeather(const IStyleScene* style) const;
    void EndWeather(const IStyleScene* style) const;
};

// Lightning in the sky. A flash lasts half a second; the weather defines the pause after it.
class LightningFlashes {
public:
    void StartAddWeather(const IWeather& weather, float elapsed, const std::function<void()>& playSound);
    void EndAddWeather();

private:
    float m_CurrTime = 0;     // state of the current flash, from 1 down to 0
    float m_IntervalTime = 0; // seconds until the next flash of lightning
};

}
