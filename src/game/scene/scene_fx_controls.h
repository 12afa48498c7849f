#pragma once
#include "engine/draw/context.h"
#include "engine/motion/particles.h"
#include "engine/world/physics.h"
#include "game/core/engine_names.h"
#include "game/core/enums/battles.h"

#include <optional>

namespace game {

// Base of components that start and stop a particle system with the time of day or weather.
class SceneFXControl : public engine::Component {
public:
    void OnCreate() override { m_Particles = &Object().Need<engine::ParticleSystem>(); }

protected:
    engine::ParticleSystem* m_Particles = nullptr;
};

// Leaves and dust that only move in dry weather. With furacanUse, they start in the first storm and never stop.
class ScenesFXControl : public SceneFXControl {
public:
    void Fields(Archive& a) override { a("furacanUse", m_FuracanUse)("ringbuffMode", m_RingbuffMode); }
    void OnEnable() override;
    void OnStep(float elapsed) override;

private:
    bool m_FuracanUse = false, m_RingbuffMode = false, m_FuracanStart = false;
};

// Particles around lamps. They play while the lamps are on.
class SceneFXLitControl : public SceneFXControl {
public:
    void OnEnable() override;
};

// Shows its object at one time of day only, for example fireflies at night or the lights of a patrol car at dusk.
class FireflyControl : public engine::Component {
public:
    void Fields(Archive& a) override { a("style", m_Style); }
    void OnCreate() override;

private:
    SceneStyle m_Style = SceneStyle::Night;
    Scope m_PermanentEvents; // handlers that stay active while the object is hidden
};

// Moves particles in the directions of a picture of the ground. Its red value is the speed to the east, green the
// speed to the north; half of the maximum means no movement.
class ParticleFlowMap : public SceneFXControl {
public:
    struct Flow : engine::Picture {
        static std::shared_ptr<Flow> Read(const std::string& name, std::string_view bytes);
    };
    void Fields(Archive& a) override;
    void OnCreate() override;
    void OnLateStep(float elapsed) override;

private:
    std::optional<Vec3> FlowAt(Vec3 position) const; // returns the flow at `position`; no value: outside the flow map

    std::string m_FlowMapName; // asset name of the flow map, a picture whose colours are directions
    engine::Asset<Flow> m_FlowMap;
    Vec3 m_Size{10, 10, 10}; // metres; the flow map covers this area around the object
    float m_Strength = 5;    // metres per second along the flow map; below 0: the particles ignore the flow map
    bool m_Boundary = false; // true: particles outside the flow map are removed
    bool m_Reverse = false;
};

}
