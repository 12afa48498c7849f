#pragma once
#include "engine/motion/animator.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// Components for developers who want to view a scene without a battle.
namespace game {

// A figure controlled with the pointer. Disables itself when a battle begins.
class PlayerControlTest : public engine::Component {
public:
    void Fields(Archive& a) override { a("fogPoint", m_FogPoint); }
    void OnEnable() override;
    void OnPhysics(float elapsed) override;
    void OnLateStep(float elapsed) override;

private:
    engine::PathRef<engine::SceneObject> m_FogPoint; // moves with the controlled figure; the camera can look at it
    Vec2 m_From;                                     // position in pixels where the drag began
    bool m_IsHeld = false, m_IsLeaning = false;      // m_IsLeaning: the figure runs and aims (right mouse button)
};

class UnitManager : public engine::Component { // creates 200 figures of two types on an area of 100 × 100 metres
public:
    std::vector<engine::SceneObject*> UnitList; // the figures: child objects, destroyed together with this object
    void Fields(Archive& a) override { a("male", m_Kinds[0])("female", m_Kinds[1]); }
    void OnStart() override;

private:
    std::string m_Kinds[2]{"Role/Role1001", "Role/Role1007"}; // names of the two types of figures
};

class EnemyTest : public engine::Component { // a standing enemy
public:
    void OnStart() override;
};

}
