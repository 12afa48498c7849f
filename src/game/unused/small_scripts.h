#pragma once
#include "engine/draw/renderer.h"
#include "engine/motion/particles.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// Small components for objects of a scene.
namespace game {

// A line behind a flying object: it bends during turns and becomes straight again.
class CustomLineInfo : public engine::Component {
public:
    bool enable = true;
    float leftBlend = 0, rightBlend = 0; // bend of the line behind a flying object: left, right; 0–100
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    engine::Line* m_Line = nullptr;
    std::vector<Vec3> m_Straight;
};

class CustomLineControl : public engine::Component { // bends the line behind a flying object that has particles
public:
    void Fields(Archive& a) override { a("info", m_Info)("_ps", m_Particles); }
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    engine::PathRef<CustomLineInfo> m_Info;
    engine::PathRef<engine::ParticleSystem> m_Particles;
    float m_CurrAngle = 0; // the object's direction in the previous frame, in degrees around the vertical axis
};

class SwitchToggleImage : public engine::Component { // a picture that is only visible while a switch is off
public:
    void Toggle(bool isOn);
    void Fields(Archive& a) override { a("bgImage", m_BgImage); }

private:
    engine::PathRef<engine::Renderer> m_BgImage;
};

class HitFly : public engine::Component { // sets its object in motion as soon as the object appears
public:
    void Fields(Archive& a) override { a("velocity", m_Velocity); }
    void OnStart() override;

private:
    Vec3 m_Velocity{0, 0, -1}; // metres per second
};

class RenderVis : public engine::Component {
public:
    bool IsVisible() const { return Object().Need<engine::Renderer>().WasVisible(); } // true: visible to any camera
};

class RandomInstanceAnim : public engine::Component { // passes the position of each child object to its shader
public:
    void OnStart() override;
};

class AutoSize : public engine::Component { // does nothing: the engine fits texts automatically
public:
    Vec2 orgSize;
    void Fields(Archive& a) override { a("orgSize", orgSize); }
};

class PrefabCombineMesh : public engine::Component {}; // does nothing: the packer joins meshes

// A label in the scene that counts up to its value in ten steps.
class NumberJump : public engine::Component {
public:
    void Fields(Archive& a) override { a("maxNum", m_MaxNum)("speed", m_Speed); }
    void OnEnable() override;

private:
    void Step();
    int m_MaxNum = 0, m_CurrNum = 0;
    float m_Speed = 0.05f; // seconds until the label shows its next number: a lower value counts faster
};

}
