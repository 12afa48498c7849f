#pragma once
#include "engine/world/template.h"
#include "game/core/engine_names.h"

namespace game {

// Passes up to 10 lamps of the scene to the shaders.
class MultiLitsSet : public engine::Component {
public:
    void SetShaderLit();

    void Fields(Archive& a) override;
    void OnPhysics(float elapsed) override;
    void OnDisable() override; // removes the lamps from the shaders; the next scene has its own lamps

private:
    std::vector<engine::PathRef<engine::SceneObject>> m_PointLits;
};

// The lamps of a battle scene. They are on at night and in dark styles.
class MultiLitsContainer : public MultiLitsSet {
public:
    void OnEnable() override;
    void OnPhysics(float elapsed) override;

private:
    bool m_IsNight = false;
};

class MultiLitsTag : public engine::Component { // component of a lamp; sets how much the lamp flickers
public:
    float shakeStrength = 0.5f;
    void Fields(Archive& a) override { a("shakeStrength", shakeStrength); }
};

}
