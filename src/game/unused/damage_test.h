#pragma once
#include "engine/world/object.h"

namespace game {

// On an object of a scene that somebody tries weapons in: "SpawnEnemy" makes four large zombies, one behind another.
class DamageTest : public engine::Component {
public:
    void SpawnEnemy();
    bool OnCall(engine::Name operation, const engine::CallValues&) override;
};

}
