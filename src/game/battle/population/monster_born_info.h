#pragma once
#include "engine/world/template.h"
#include "game/battle/enemies/enemy_events.h"

namespace game {

// A group that a trigger of the scene lets in, as its designer set it.
struct MonsterBornInfo {
    engine::Tied<engine::SceneObject> bornGroupObj;
    EnemyBronType bornType = EnemyBronType::STANDOUT;
    engine::Tied<engine::SceneObject> rallyPointObject; // where they head; may be none
    EnemyRallyType rallyType = EnemyRallyType::WALK;
    // Stacked groups only
    game::ClusterType clusterType = game::ClusterType::NONE;
    float SeekDistance = 0;
    engine::Tied<engine::SceneObject> GnawCorpsePoint; // may be none

    void Fields(engine::Archive& a);
    MonsterBornRelatedInfo Related(bool isStacked) const; // for the request: names and places
};

}
