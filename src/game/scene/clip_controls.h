#pragma once
#include "engine/motion/particles.h"
#include "engine/world/template.h"
#include "game/core/engine_names.h"

// What scenes hang on their films and on what takes part in them.
namespace game {

// A film that begins the first time a hero comes.
class CGControl : public engine::Component {
public:
    bool open = true;
    void Fields(Archive& a) override { a("open", open); }
    void OnEnter(engine::Collider& other) override;
};

class ClipCollision : public engine::Component { // a thing that goes to pieces when it is touched
public:
    void Fields(Archive& a) override { a("ps", m_Pieces); }
    void OnStart() override; // its pieces look as it does
    void OnEnter(engine::Collider& other) override;

private:
    engine::Tied<engine::ParticleSystem> m_Pieces;
};

}
