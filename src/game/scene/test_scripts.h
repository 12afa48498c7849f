#pragma once
#include "engine/motion/animator.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// What developers stand into a scene to look at it without a battle.
namespace game {

// A figure that the pointer steers. A battle switches it off.
class PlayerControlTest : public engine::Component {
public:
    void Fields(Archive& a) override { a("fogPoint", m_FogPoint); }
    void OnPhysics(float elapsed) override;
    void OnLate(float elapsed) override;

private:
    engine::Tied<engine::SceneObject> m_FogPoint; // goes along: the camera may look at it
    Vec2 m_From;                                  // pixels, where the pointer came down
    bool m_IsHeld = false, m_IsLeaning = false;   // the right button: he aims, and leans forward while he runs
};

class UnitManager : public engine::Component { // a crowd of two kinds, on 100 × 100 m
public:
    std::vector<engine::SceneObject*> UnitList; // below it, so they live as long
    void Fields(Archive& a) override { a("male", m_Kinds[0])("female", m_Kinds[1]); }
    void OnStart() override;

private:
    std::string m_Kinds[2]{"Role/Role1001", "Role/Role1007"}; // objects
};

class EnemyTest : public engine::Component { // one of the crowd that stands there
public:
    void OnStart() override;
};

}
