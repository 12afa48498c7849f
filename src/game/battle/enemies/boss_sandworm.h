#pragma once
#include "game/battle/enemies/boss_enemy.h"

namespace game {

// It does not walk: it dives, and comes up beside somebody else.
class Boss_Sandworm : public BossEnemy {
protected:
    void OnShow(engine::EntityData& data) override;
};

}
