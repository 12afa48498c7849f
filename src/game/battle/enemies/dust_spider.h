#pragma once
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/enemies/special_enemy.h"

namespace game {

// A spider in three sizes. When a large or middle one dies, two of the next smaller size replace it, each with half
// the HP. All leave venom. Large spiders are elites, the others are special enemies.
template <class Base>
class DustSpider : public Base {
public:
    void OnHit(const Hit& hit) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void ProDead(const Hit& hit) override;
    void OnDead() override;
    void AfterDead(const Hit& hit) override;

private:
    static constexpr bool IsLarge = std::is_same_v<Base, EliteEnemy>;
    // number of times that the spider can still split
    int RemainingSplits() const { return this->GetEnemyData().SplitCount; }
    float BurstScale() const;
};
class Elite_DustSpider : public DustSpider<EliteEnemy> {
public:
    bool OnCall(engine::Name operation, const engine::CallValues& values) override;
};
class Special_DustSpider : public DustSpider<SpecialEnemy> {};
}
