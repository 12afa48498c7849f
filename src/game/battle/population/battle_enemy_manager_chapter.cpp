/*
 * Spawns the boss of a stage and recognizes it again when it dies. CreateBossEnemy asks the base
 * class for one enemy at the first boss point; OnEnemyAdded stores the boss and its entity id, and
 * OnEnemyDead compares that id with the one in the death event. The id must therefore be stored
 * before the boss can die.
 */
#include "game/battle/population/battle_enemy_manager_chapter.h"

#include "game/battle/control/battle_mode_base.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/enemies/enemy_events.h"

namespace game {

constexpr int LargeBoss = 4010; // monster id of a boss that is shown at double size; today no monster has it

void BattleEnemyManagerChapter::CreateBossEnemy()
{
    const int id = Plan().Boss;
    CreateEnemyByGroup(m_Battle.CommonInfo().bossWarInfo.bossBornPosNameList.at(0), 1, [id] {
        auto data = engine::MakePooled<EnemyData>(id);
        data->Name = "Boss";
        data->EnemyType = EnemyType::BOSS;
        data->Height = 2;
        if (id == LargeBoss) data->Scale = {2, 2, 2};
        return data;
    });
}

void BattleEnemyManagerChapter::OnEnemyAdded(Enemy& enemy)
{
    if (enemy.GetEnemyData().EnemyType != EnemyType::BOSS) return;
    Boss = &enemy;
    m_BossEntityId = enemy.Id();
}

void BattleEnemyManagerChapter::OnEnemyDead(const BattleEnemyDeadResponseEventArgs& dead)
{
    if (dead.EntityId == m_BossEntityId) m_Battle.OnBossDied();
    BattleEnemyManagerBase::OnEnemyDead(dead);
}

void BattleEnemyManagerChapter::OnMissing(const EnemyData& enemyData, const std::string& reason)
{
    // Without its boss the stage is given up, whereas other missing enemies go through the base
    // class's handling.
    if (enemyData.EnemyType == EnemyType::BOSS)
        m_Battle.AbortToLobby(reason);
    else
        BattleEnemyManagerBase::OnMissing(enemyData, reason);
}

}
