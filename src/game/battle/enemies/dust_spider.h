#pragma once
#include "game/battle/enemies/skill_enemy.h"
#include "game/battle/enemies/special_enemy.h"

// Spiders of three sizes. Whoever kills one of the larger makes two of the next size, half as strong; all leave
// venom.
namespace game {

class Elite_DustSpider : public EliteEnemy {
public:
    void OnHit(const Hit& hit) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnDead() override;
    void AfterDead(const Hit& hit) override;
};

class Special_DustSpider : public SpecialEnemy {
public:
    void OnHit(const Hit& hit) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnDead() override;
    void AfterDead(const Hit& hit) override;
};

}
