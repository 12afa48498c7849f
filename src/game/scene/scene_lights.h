#pragma once
#include "engine/draw/renderer.h"
#include "engine/world/template.h"
#include "game/core/names.h"

namespace game {

// A sign that flickers by night.
class NeonLightColControl : public engine::Component {
public:
    void OnCreate() override;
    void OnEnable() override;
    void OnPhysics(float elapsed) override;

private:
    engine::Light* m_Light = nullptr;
    Color m_InitialCol;
    bool m_IsNight = false;
};

// The red and the blue lamp of a patrol car. On what carries both.
class FlashLampColControl : public engine::Component {
public:
    void Fields(Archive& a) override { a("speed", m_Speed)("r1", m_R1)("r2", m_R2); }
    void OnPhysics(float elapsed) override;

private:
    float m_Speed = 8;
    engine::Tied<engine::Renderer> m_R1, m_R2;
};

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

// On the main camera: the air trembles while the time of day asks for it.
class HotDisturbanceEffect : public engine::Component {
public:
    void Fields(Archive& a) override { a("hotStrength", m_HotStrength)("hotSpeed", m_HotSpeed); }
    void OnPhysics(float elapsed) override;

private:
    float m_HotStrength = 1, m_HotSpeed = 1;
    bool m_OnDistrot = false;
    Scope m_Haze{m_Scope};
};

}
