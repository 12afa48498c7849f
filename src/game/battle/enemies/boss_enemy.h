#pragma once
#include "game/battle/enemies/skill_enemy.h"

namespace game {

// A boss. A battle has at most one. The battle form shows his HP.
class BossEnemy : public SkillEnemy {
public:
    void ShowRenderer(bool isActive) override;
    void OnHit(const Hit& hit) override;

protected:
    void OnShow(engine::EntityData& data) override;
    void OnDead() override;
    void Say(const std::string& key) const; // shows a text in a speech bubble above the boss
    // Shows or hides the HP bar above a boss without entrance cutscene. The battle form shows the HP of other bosses.
    void ShowHeadBar(bool isShown);

private:
    void ShowHp() const;
    void DeadRebirth() const;
};

}
