#pragma once
#include "engine/world/object.h"

namespace game {

// For testing weapons in a scene: "SpawnEnemy" creates four large zombies in a row.
class DamageTest : public engine::Component {
public:
    void SpawnEnemy();
    bool OnCall(engine::Name operation, const engine::CallValues&) override;
};

}
