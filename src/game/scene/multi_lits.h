#pragma once
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace game {

// Lamps that the shaders know: 10 at most, listed in the scene.
class MultiLitsSet : public engine::Component {
public:
    void SetShaderLit();

    void Fields(Archive& a) override;
    void OnPhysics(float elapsed) override;
    void OnDisable() override; // its lamps go out: the next scene has its own

private:
    std::vector<engine::Tied<engine::SceneObject>> m_PointLits;
};

// Those of a battle scene: lit when it is night.
class MultiLitsContainer : public MultiLitsSet {
public:
    void OnEnable() override;
    void OnPhysics(float elapsed) override;

private:
    bool m_IsNight = false;
};

class MultiLitsTag : public engine::Component { // on a lamp: how much it flickers
public:
    float shakeStrength = 0.5f;
    void Fields(Archive& a) override { a("shakeStrength", shakeStrength); }
};

}
