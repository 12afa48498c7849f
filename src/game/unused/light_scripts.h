#pragma once
#include "engine/draw/renderer.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// Components that pass values of lights and pictures to shaders.
namespace game {

// For a flash of lightning between two points: repeats its picture every metre.
class LightingUVControl : public engine::Component {
public:
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    engine::Line* m_Line = nullptr;
    engine::Vec4 m_Tiling;
};

// Passes the position of this light to all objects that use its material.
class VolumeLightDir : public engine::Component {
public:
    void Fields(Archive& a) override { a("lightObj", m_LightObj); }
    void OnFrame(float elapsed) override;

private:
    engine::PathRef<engine::SceneObject> m_LightObj;
};

class ShaderBrightness : public engine::Component { // sets the brightness of the picture on its object
public:
    float brightness = 1;
    void Fields(Archive& a) override { a("brightness", brightness); }
    void OnFrame(float elapsed) override;
};

// Uses a pre-computed picture of light for a scene whose camera can face four directions. The number at the end of
// the name of the camera's confiner, 1 to 4, selects the direction.
class CustomLightMap : public engine::Component {
public:
    void Fields(Archive& a) override;
    void OnStart() override;

private:
    engine::Vec4 m_LightMapOffset;
    std::string m_LightMapName; // name of the picture that is used as light map
    float m_MapSize = 150;      // width of the lit area in metres
};

}
