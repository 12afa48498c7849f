#pragma once
#include "engine/motion/particles.h"
#include "engine/motion/tween.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace engine {
template <class Base>
class Registry;
}

// Small components that adjust effects and scenery.
namespace game {

class BulletNormalData;

// Base class of components that control the particle system on their object. m_Particles null: no particle system.
class EffectControl : public engine::Component {
public:
    void OnCreate() override { m_Particles = Object().Get<engine::ParticleSystem>(); }

protected:
    engine::ParticleSystem* m_Particles = nullptr;
};

// Plays all particle systems on and below its object for Duration seconds, then lets existing particles finish.
class EffectDurationControl : public engine::Component {
public:
    float Duration = 0;
    void PlayEffect();
    void Fields(Archive& a) override { a("Duration", Duration); }
    void OnLateStep(float elapsed) override;
    void OnReset() override { m_Remaining = 0; }

private:
    std::vector<engine::ParticleSystem*> m_Systems;
    float m_Remaining = 0;
};

// Shakes the camera while its particle system is active.
class EffectImpulseControl : public EffectControl {
public:
    void OnLateStep(float elapsed) override;
};

// The light of a shot. The scene has only one such light, shared by all objects with this component.
class EffectLight : public EffectControl {
public:
    void Fields(Archive& a) override { a("shotCol", m_ShotCol)("litRange", m_LitRange); }
    void OnPhysics(float elapsed) override;
    void OnDisable() override;

private:
    engine::Color m_ShotCol;
    float m_LitRange = 5;
    bool m_IsLit = false;
};

// Changes how far particles fly: multiplies their speed and gravity by multipleNum.
class EffectRangeControl : public EffectControl {
public:
    float multipleNum = 1;
    void PlayEffect();
    void Fields(Archive& a) override { a("multipleNum", multipleNum)("particles", m_Scaled); }
    void OnLateStep(float elapsed) override;

private:
    std::vector<engine::PathRef<engine::ParticleSystem>> m_Scaled;
};

// Changes the speed of a jet when enabled, and moves the splash (its child "shuihua") to the new end of the jet.
class EffectSpeedControl : public EffectControl {
public:
    void Fields(Archive& a) override
    {
        a("speedModulus", m_SpeedModulus)("particleList", m_Scaled)("m_ShuiHuaDis", m_ShuiHuaDis);
    }
    void OnEnable() override;

private:
    float m_SpeedModulus = 1;
    float m_ShuiHuaDis = 0; // distance of the splash in metres at speed 1; 0: its position in the scene
    std::vector<engine::PathRef<engine::ParticleSystem>> m_Scaled;
};

// A trail of fire whose particles stay until PsStop is called.
class EffectFireRoad : public engine::Component {
public:
    void PsStop();
    void Fields(Archive& a) override { a("ringBuffPs", m_RingBuffPs); }
    void OnReset() override;

private:
    std::vector<engine::PathRef<engine::ParticleSystem>> m_RingBuffPs;
};

// Makes the edge of its particles brighter during the last second of the effect.
class EffectFresnelTextureAnimationControl : public EffectControl {
public:
    void Fields(Archive& a) override { a("_initAlpha", m_InitAlpha); }
    void OnEnable() override;
    void OnLateStep(float elapsed) override;

private:
    void Show();
    float m_InitAlpha = 0.55f, m_Alpha = 0;
    float m_PlayedSeconds = 0;
};

// Adjusts a spray of particles to the distance of the attack: wide for short distances, narrow for long ones.
class SkillRangeControl : public EffectControl {
public:
    int atkDistance = 10; // distance of the attack in metres
    void Fields(Archive& a) override
    {
        a("atkDistance", atkDistance)("particles", m_Scaled)("minDisDistance", m_MinDistance);
        a("maxDisDistance", m_MaxDistance)("gravity", m_Gravity)("maxRange", m_MaxRange);
    }
    void OnLateStep(float elapsed) override;

private:
    std::vector<engine::PathRef<engine::ParticleSystem>> m_Scaled;
    // Lowest and highest speed of the particles in m/s, and factor of their gravity, for an attack over 10 metres
    int m_MinDistance = 0, m_MaxDistance = 0, m_Gravity = 0;
    float m_MaxRange = 0; // angle of the spray in degrees at 3 metres; 1 degree less for each further metre
};

class EffectRotateTransform : public engine::Component {
public:
    void Fields(Archive& a) override { a("m_RotateAxis", m_RotateAxis)("m_RotateSpeed", m_RotateSpeed); }
    void OnStep(float) override { Object().Turn(m_RotateSpeed, m_RotateAxis); }

private:
    Vec3 m_RotateAxis = engine::Up;
    float m_RotateSpeed = 1; // rotation in degrees per step
};

class BulletTestRotate : public engine::Component { // spins its object
public:
    float speed = 0; // rotation in degrees per step
    void Fields(Archive& a) override { a("speed", speed); }
    void OnStep(float) override { Object().Turn(speed); }
};

// Turns the effect of a speed buff so that it trails behind the movement, also when the hero runs backwards while he
// shoots.
class Buff_AccelerateControl : public engine::Component {
public:
    void OnStep(float elapsed) override;
};

// Moves its object back and forth in a loop. The movement starts at the position where the object is shown.
class EffectPositionPingPong : public engine::Component {
public:
    void Fields(Archive& a) override
    {
        a("m_Speed", m_Speed)("m_MoveDir", m_MoveDir)("m_MaxDistance", m_MaxDistance)("m_EaseCurve", m_EaseCurve);
    }
    void OnEnable() override;
    void OnDisable() override;

private:
    float m_Speed = 1, m_MaxDistance = 1;
    Vec3 m_MoveDir = engine::Up;
    engine::Ease m_EaseCurve = engine::Ease::Linear;
    engine::Tween m_Motion;
    Vec3 m_StartPosition;
};

// Keeps the data of Daisy's ice rocket, for other components of the rocket's effect.
class EffectRocket1004Control : public engine::Component {
public:
    const BulletNormalData* data = nullptr; // null while the rocket is hidden
    void Init(const BulletNormalData& rocket) { data = &rocket; }
    void OnReset() override { data = nullptr; }
};

// Rotates the sky by m_Speed degrees per step.
class EffectRotateSkyBox : public engine::Component {
public:
    void Fields(Archive& a) override { a("m_Speed", m_Speed); }
    void OnLateStep(float elapsed) override;
    void OnDestroy() override;

private:
    float m_Speed = 0.05f;                           // degrees per step
    float m_InitRotation = 0, m_DynamicRotation = 0; // rotation after OnDestroy; current rotation
};

// Scrolls the texture of its renderer.
class EffectUVAnimation : public engine::Component {
public:
    void Fields(Archive& a) override { a("m_ScrollSpeedX", m_ScrollSpeedX)("m_ScrollSpeedY", m_ScrollSpeedY); }
    void OnLateStep(float elapsed) override;

private:
    float m_ScrollSpeedX = 0.5f, m_ScrollSpeedY = 0.5f, m_PlayedSeconds = 0;
};

void RegisterEffectControls(engine::Registry<engine::Component>& components);

}
