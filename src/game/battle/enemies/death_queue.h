#pragma once
#include "engine/base/living.h"
#include "engine/world/object.h"

#include <functional>
#include <vector>

namespace game {

class Enemy;

// For developers: what deaths look like is put off to the battle's next update (TestComponent::IsOptimizesDead).
struct EnemyDeathData {
    engine::Ref<Enemy> enemy;
    std::function<void()> rest; // of its death
};

class BoomDeathEffectManager {
public:
    void Init() { m_EnemyDataList.clear(); }
    void AddDeadEffet(EnemyDeathData death) { m_EnemyDataList.push_back(std::move(death)); }
    void Update(); // of the battle

private:
    std::vector<EnemyDeathData> m_EnemyDataList;
};

// A corpse in the scene that draws the first few zombies who come near.
class Corpse : public engine::Component {
public:
    static constexpr float Meal = 10; // seconds that whoever it drew stays
    int CharmRadius = 10;
    float charm_cd = 1, charm_max_cd = 1; // seconds until the next pull, and between pulls
    int charm_max_number = 4;             // it may still draw

    void Fields(engine::Archive& a) override;
    void OnStep(float elapsed) override;

private:
    std::vector<engine::Ref<Enemy>> m_Drawn; // each enemy once
};

}
