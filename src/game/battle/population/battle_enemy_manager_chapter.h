#pragma once
#include "game/battle/population/battle_enemy_manager.h"

namespace game {

// A chapter stage may have a boss, who comes when all others have fallen.
class BattleEnemyManagerChapter : public BattleEnemyManagerBase {
public:
    using BattleEnemyManagerBase::BattleEnemyManagerBase;

    void CreateBossEnemy();
    Enemy* GetBossEnemy() const { return Boss.Get(); }

private:
    void OnMissing(const EnemyData& enemyData, const std::string& why) override;
    void OnTakenIn(Enemy& enemy) override;
    void OnEnemyDead(const BattleEnemyDeadResponseEventArgs& dead) override;

    Ref<Enemy> Boss;
    int m_BossEntityId = 0;
};

}
