#pragma once
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/enemies/special_enemy.h"

namespace game {

// Spiders of three sizes. Whoever kills one of the larger makes two of the next size, half as strong; all leave
// venom. The large one is an elite, those that come out of it are a crowd.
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
    int Stage() const { return this->GetEnemyData().SplitCount; } // how often it may still split
    float BurstScale() const;
};
class Elite_DustSpider : public DustSpider<EliteEnemy> {};
class Special_DustSpider : public DustSpider<SpecialEnemy> {};
}
