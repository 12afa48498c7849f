#pragma once
#include "engine/world/template.h"
#include "game/battle/enemies/enemy_events.h"

namespace game {

// A group of enemies that a trigger of the scene spawns, as set in the scene.
struct MonsterBornInfo {
    engine::PathRef<engine::SceneObject> bornGroupObj;
    EnemyBronType bornType = EnemyBronType::STANDOUT;
    engine::PathRef<engine::SceneObject> rallyPointObject; // where the enemies walk to; can be null
    EnemyRallyType rallyType = EnemyRallyType::WALK;
    // Behaviour of a group that stands and waits; not used by groups that attack.
    game::ClusterType clusterType = game::ClusterType::NONE;
    float SeekDistance = 0;
    engine::PathRef<engine::SceneObject> GnawCorpsePoint; // corpse that the enemies eat; can be null

    void Fields(engine::Archive& a);
    MonsterBornRelatedInfo ToRelatedInfo(bool isStacked) const; // this group, with names and positions of its objects
};

}
