#pragma once
#include "engine/base/pool.h"
#include "game/core/engine_names.h"

#include <span>

namespace engine {
class SceneObject;
}

namespace game {

class Enemy;

// Makes enemies attack only one target. The taunt ends when this object is destroyed.
class Taunt {
public:
    Taunt(engine::SceneObject& target, std::span<const int> buffs);
    Taunt(const Taunt&) = delete;
    ~Taunt();
    void Add(Enemy& enemy); // does nothing if the enemy was added before or the battle is decided

private:
    Ref<engine::SceneObject> m_Target;
    engine::PooledVector<int> m_Buffs; // ids of the buffs that the enemies have during the taunt
    engine::PooledVector<Ref<Enemy>> m_Enemies;
    Scope m_Scope;
};

}
