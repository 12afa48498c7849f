#pragma once
#include "game/battle/enemies/boss_enemy.h"

namespace game {

// A boss that never walks. It dives into the sand and comes up beside a random hero.
class Boss_Sandworm : public BossEnemy {
protected:
    void OnShow(engine::EntityData& data) override;
};

}
