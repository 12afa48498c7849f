#pragma once
#include "engine/base/pool.h"
#include "game/core/engine_names.h"

#include <span>

namespace engine {
class SceneObject;
}

namespace game {

class Enemy;

// Enemies that want nobody but one. When this ends, however it ends, they are free again.
class Taunt {
public:
    Taunt(engine::SceneObject& whom, std::span<const int> buffs) : m_Whom(&whom), m_Buffs(buffs.begin(), buffs.end())
    {}
    Taunt(const Taunt&) = delete;
    ~Taunt();
    void Add(Enemy& enemy); // who wants him already does not hear it twice

private:
    Ref<engine::SceneObject> m_Whom;
    engine::PooledVector<int> m_Buffs; // as long as they want him
    engine::PooledVector<Ref<Enemy>> m_Enemies;
};

}
