#pragma once
#include "engine/motion/particles.h"
#include "game/core/enums/battles.h"
#include "game/core/names.h"

namespace game {

// On a particle system of a scene that goes with its time of day or weather.
class SceneFXControl : public engine::Component {
public:
    void OnCreate() override { m_Particles = &Object().Need<engine::ParticleSystem>(); }

protected:
    engine::ParticleSystem* m_Particles = nullptr;
};

// Leaves and dust: only in dry weather; with furacanUse only from the first storm on.
class ScenesFXControl : public SceneFXControl {
public:
    void Fields(Archive& a) override { a("furacanUse", m_FuracanUse)("ringbuffMode", m_RingbuffMode); }
    void OnEnable() override;
    void OnStep(float elapsed) override;

private:
    bool m_FuracanUse = false, m_RingbuffMode = false, m_FuracanStart = false;
};

// What the lamps draw: plays while they are lit.
class SceneFXLitControl : public SceneFXControl {
public:
    void OnEnable() override;
};

// There at one time of day only: fireflies by night, the lights of a patrol car at dusk.
class FireflyControl : public engine::Component {
public:
    void Fields(Archive& a) override { a("style", m_Style); }
    void OnCreate() override;

private:
    SceneStyle m_Style = SceneStyle::Night;
    Scope m_Always; // also while it is away
};

// No snow lies here until it begins to fall.
class MaterialTopInitial : public engine::Component {
public:
    void OnStart() override;
};

}
