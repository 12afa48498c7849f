#pragma once
#include "engine/draw/renderer.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// What scenes can tell the shaders of lights and pictures.
namespace game {

// On a bolt between two points: its picture repeats once a metre.
class LightingUVControl : public engine::Component {
public:
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    engine::Line* m_Line = nullptr;
    engine::Vec4 m_Tiling;
};

// All who share this one's material know where the light stands.
class VolumeLightDir : public engine::Component {
public:
    void Fields(Archive& a) override { a("lightObj", m_LightObj); }
    void OnFrame(float elapsed) override;

private:
    engine::Tied<engine::SceneObject> m_LightObj;
};

class ShaderBrightness : public engine::Component { // of the picture on its object
public:
    float brightness = 1;
    void Fields(Archive& a) override { a("brightness", brightness); }
    void OnFrame(float elapsed) override;
};

// Light that was painted once, for a scene whose camera may look four ways: its volume's name ends in 1 to 4.
class CustomLightMap : public engine::Component {
public:
    void Fields(Archive& a) override;
    void OnStart() override;

private:
    engine::Vec4 m_LightMapOffset;
    std::string m_LightMapName; // a picture
    float m_MapSize = 150;      // metres
};

}
