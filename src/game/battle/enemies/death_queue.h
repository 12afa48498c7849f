#pragma once
#include "engine/base/ref.h"
#include "engine/world/object.h"

#include <functional>
#include <vector>

namespace game {

class Enemy;

// A death effect that waits for the battle's next update. Only with the developer option IsOptimizesDead.
struct EnemyDeathData {
    engine::Ref<Enemy> enemy;
    std::function<void()> showDeath; // shows the enemy's death
};

class BoomDeathEffectManager {
public:
    void Init() { m_EnemyDataList.clear(); }
    void AddDeadEffet(EnemyDeathData death) { m_EnemyDataList.push_back(std::move(death)); }
    void Update(); // shows the queued deaths; called by the battle in each step

private:
    std::vector<EnemyDeathData> m_EnemyDataList;
};

// A corpse in the scene that attracts the first few zombies nearby.
class Corpse : public engine::Component {
public:
    static constexpr float AttractionSeconds = 10; // seconds that an attracted zombie stays at the corpse
    int CharmRadius = 10;
    float charm_cd = 1, charm_max_cd = 1; // seconds until the next search for zombies; seconds between searches
    int charm_max_number = 4;             // zombies that the corpse can still attract

    void Fields(engine::Archive& a) override;
    void OnStep(float elapsed) override;

private:
    std::vector<engine::Ref<Enemy>> m_Attracted; // zombies that the corpse has attracted; each is attracted only once
};

}
