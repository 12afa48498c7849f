#pragma once
#include "game/battle/population/battle_enemy_manager.h"

namespace game {

// Before a rampart: they come from ahead, some from the left and the right. The scene configuration names the three
// groups in this order.
class BattleEnemyManagerMiniGun : public BattleEnemyManagerBase {
public:
    using BattleEnemyManagerBase::BattleEnemyManagerBase;

private:
    Vec3 GetAutoCreatePoint(const EnemyData& enemyData) override;
};

}
