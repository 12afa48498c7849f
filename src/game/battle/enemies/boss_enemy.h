#pragma once
#include "game/battle/enemies/skill_enemy.h"

namespace game {

// One in a battle. The HUD shows how much is left of him, and his fall is the end of it.
class BossEnemy : public SkillEnemy {
public:
    void ShowRenderer(bool isActive) override;
    void OnHit(const Hit& hit) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnDead() override;
    void Say(const std::string& key) const; // in a bubble above him
    void ShowHeadBar(bool isShown);         // of those who enter without a film; the others have the battle form's

private:
    void ShowHp() const;
    void DeadRebirth() const;
};

}
