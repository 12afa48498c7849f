#pragma once
#include "game/scene/scene_fx_controls.h"

// More components for the particles of a scene.
namespace game {

// In the lobby: seen at one time of its day.
class SceneStyleFXTag : public SceneFXControl {
public:
    void Fields(Archive& a) override { a("_sceneStyle", m_SceneStyle); }
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    SceneStyle m_SceneStyle = SceneStyle::Daytime;
    engine::MeshRenderer* m_Renderer = nullptr; // below it; may be none
};

// What others made stay until newer ones come goes by itself again once it has stopped.
class RingBuffParticle : public SceneFXControl {
public:
    bool IsPlaing = false;
    void OnCreate() override;
    void OnFrame(float elapsed) override;

private:
    bool m_IsRingBuffer = false;
};

class ParticleRotateDamp : public SceneFXControl { // notes what its particles touched
public:
    void RotateDamp() { m_Particles->Settings().Spin = 0; }
    void OnParticle(engine::Collider& other) override { collisionEvents.emplace_back(&other); }
    std::vector<Ref<engine::Collider>> collisionEvents;
};

// No snow lies here until it begins to fall.
class MaterialTopInitial : public engine::Component {
public:
    void OnStart() override;
};

}
