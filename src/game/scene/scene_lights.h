#pragma once
#include "engine/draw/renderer.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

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
