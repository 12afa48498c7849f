#pragma once
#include "game/battle/population/battle_enemy_manager.h"

namespace game {

// The enemies of a chapter stage. If it has a boss, the boss spawns when all other enemies are dead.
class BattleEnemyManagerChapter : public BattleEnemyManagerBase {
public:
    using BattleEnemyManagerBase::BattleEnemyManagerBase;

    void CreateBossEnemy();
    Enemy* GetBossEnemy() const { return Boss.Get(); }

private:
    void OnMissing(const EnemyData& enemyData, const std::string& reason) override;
    void OnEnemyAdded(Enemy& enemy) override;
    void OnEnemyDead(const BattleEnemyDeadResponseEventArgs& dead) override;

    Ref<Enemy> Boss;
    int m_BossEntityId = 0;
};

}
