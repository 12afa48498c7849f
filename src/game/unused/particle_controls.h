#pragma once
#include "game/scene/scene_fx_controls.h"

// More components for the particles of a scene.
namespace game {

// Plays its particles only at one time of day.
class SceneStyleFXTag : public SceneFXControl {
public:
    void Fields(Archive& a) override { a("_sceneStyle", m_SceneStyle); }
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    SceneStyle m_SceneStyle = SceneStyle::Daytime;
    engine::MeshRenderer* m_Renderer = nullptr; // renderer of a child object; can be null
};

// When the particle system stops emitting, restores its setting IsRingBuffer. Other components change this setting to
// keep particles alive.
class RingBuffParticle : public SceneFXControl {
public:
    bool IsPlaing = false;
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    bool m_IsRingBuffer = false;
};

class ParticleRotateDamp : public SceneFXControl { // stops the spin of its particles; records what they touch
public:
    void RotateDamp() { m_Particles->Settings().Spin = 0; }
    void OnParticle(engine::Collider& other) override { collisionEvents.emplace_back(&other); }
    std::vector<Ref<engine::Collider>> collisionEvents;
};

// Keeps the ground free of snow until snow begins to fall.
class MaterialTopInitial : public engine::Component {
public:
    void OnStart() override;
};

}
