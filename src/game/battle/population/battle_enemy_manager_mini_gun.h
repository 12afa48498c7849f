#pragma once
#include "game/battle/population/battle_enemy_manager.h"

namespace game {

// The enemies in front of the barricade. Most come from ahead, some from the left and the right. `bornInfoList` of
// the scene configuration names the three groups in this order.
class BattleEnemyManagerMiniGun : public BattleEnemyManagerBase {
public:
    using BattleEnemyManagerBase::BattleEnemyManagerBase;

private:
    Vec3 GetAutoCreatePoint(const EnemyData& enemyData) override;
};

}
