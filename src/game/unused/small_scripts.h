#pragma once
#include "engine/draw/renderer.h"
#include "engine/motion/particles.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// Small things that scenes hang on their props.
namespace game {

// A line behind something that flies: it bows to the side of a turn and becomes straight again.
class CustomLineInfo : public engine::Component {
public:
    bool enable = true;
    float leftBlend = 0, rightBlend = 0; // 0…100
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    engine::Line* m_Line = nullptr;
    std::vector<Vec3> m_Straight;
};

class CustomLineControl : public engine::Component { // on what flies, beside its particles
public:
    void Fields(Archive& a) override { a("info", m_Info)("_ps", m_Particles); }
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    engine::Tied<CustomLineInfo> m_Info;
    engine::Tied<engine::ParticleSystem> m_Particles;
    float m_CurrAngle = 0; // degrees about the vertical
};

class SwitchToggleImage : public engine::Component { // a picture that is there while a switch is off
public:
    void Toggle(bool isOn);
    void Fields(Archive& a) override { a("bgImage", m_BgImage); }

private:
    engine::Tied<engine::Renderer> m_BgImage;
};

class HitFly : public engine::Component { // it is thrown as soon as it is there
public:
    void Fields(Archive& a) override { a("velocity", m_Velocity); }
    void OnStart() override;

private:
    Vec3 m_Velocity{0, 0, -1}; // metres a second
};

class RenderVis : public engine::Component {
public:
    bool IsVisible() const { return Object().Need<engine::Renderer>().Seen(); } // by any camera
};

class RandomInstanceAnim : public engine::Component { // tells the shader of all below it where each stands
public:
    void OnStart() override;
};

class AutoSize : public engine::Component { // does nothing: text fits itself
public:
    Vec2 orgSize;
    void Fields(Archive& a) override { a("orgSize", orgSize); }
};

class PrefabCombineMesh : public engine::Component {}; // does nothing: the packer has joined the meshes

// A label in the world that counts up in tenths.
class NumberJump : public engine::Component {
public:
    void Fields(Archive& a) override { a("maxNum", m_MaxNum)("speed", m_Speed); }
    void OnEnable() override;

private:
    void Step();
    int m_MaxNum = 0, m_CurrNum = 0;
    float m_Speed = 0.05f; // seconds from step to step
};

}
