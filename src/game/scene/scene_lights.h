#pragma once
#include "engine/draw/renderer.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace game {

// A neon sign that flickers at night.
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

// Lets the red and the blue lamp of a patrol car flash. This component belongs on the parent of both lamps.
class FlashLampColControl : public engine::Component {
public:
    void Fields(Archive& a) override { a("speed", m_Speed)("r1", m_R1)("r2", m_R2); }
    void OnPhysics(float elapsed) override;

private:
    float m_Speed = 8;
    engine::PathRef<engine::Renderer> m_R1, m_R2;
};

// Component of the main camera. Shows heat haze while the time of day requires it.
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
