#pragma once
#include "engine/draw/context.h"
#include "engine/motion/particles.h"
#include "engine/world/physics.h"
#include "game/core/engine_names.h"
#include "game/core/enums/battles.h"

#include <optional>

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

// Particles drift as a picture of the ground says: red to the east, green to the north, half of each stands still.
class ParticleFlowMap : public SceneFXControl {
public:
    struct Flow : engine::Picture {
        static std::shared_ptr<Flow> Read(const std::string& name, std::string_view bytes);
    };
    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnLate(float elapsed) override;

private:
    std::optional<Vec3> FlowAt(Vec3 place) const; // none: beyond the picture

    std::string m_FlowMapName; // an asset
    engine::Asset<Flow> m_FlowMap;
    Vec3 m_Size{10, 10, 10}; // metres, around its object
    float m_Strength = 5;    // metres a second; below 0: they go their own way
    bool m_Boundary = false; // who leaves the picture vanishes
    bool m_Reverse = false;
};

}
