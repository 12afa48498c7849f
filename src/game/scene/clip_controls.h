#pragma once
#include "engine/motion/particles.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// Components for cutscenes in battle scenes, and for objects that appear in them.
namespace game {

// Plays the cutscene on its object when a hero first enters the trigger.
class CGControl : public engine::Component {
public:
    bool open = true;
    void Fields(Archive& a) override { a("open", open); }
    void OnEnter(engine::Collider& other) override;
};

class ClipCollision : public engine::Component { // an object that breaks into pieces when a hero walks into it
public:
    void Fields(Archive& a) override { a("ps", m_Pieces); }
    void OnStart() override; // gives the particles of m_Pieces the same mesh as the object
    void OnEnter(engine::Collider& other) override;

private:
    engine::PathRef<engine::ParticleSystem> m_Pieces;
};

}
