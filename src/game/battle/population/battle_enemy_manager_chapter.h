#pragma once
#include "game/battle/population/battle_enemy_manager.h"
#include "game/battle/population/wave_runner.h"

#include <optional>

namespace game {

class BattleModeChapter;
struct BattleEnemyTriggerCreateRequestEventArgs;

// A chapter stage: a known number of enemies in waves and from triggers, then perhaps a boss.
class BattleEnemyManagerChapter : public BattleEnemyManagerBase {
public:
    explicit BattleEnemyManagerChapter(BattleModeChapter& battle) : m_BattleModeChapter(battle) {}
    void Init();

    int TargetEnemyNumber() const override;
    bool RemoveEnemy(int entityId) override;

    void CreateFirstGroup(); // the first wave, spread over the born groups
    void StartCreateEnemyByFightTime() { m_Waves->StartCreateEnemyByFightTime(); }
    void StopCreateEnemy(); // neither waves nor triggers
    void CreateBossEnemy();
    Enemy* GetBossEnemy() const { return Boss.Get(); }

private:
    void OnMissing(const EnemyData& enemyData, const std::string& why) override;
    void OnTakenIn(Enemy& enemy) override;
    void OnEnemyDead(const BattleEnemyDeadResponseEventArgs& dead) override;
    void OnFieldEmpties() override { m_Waves->Refill(); }
    bool IsEnemyNumMax() const override;
    void CreateByIdAndPoints(int monsterId, const std::vector<Vec3>& points);
    void CreateFirstGroup(int number, const std::vector<IntLists>& libraries);
    void CreateTriggerEnemy(const BattleEnemyTriggerCreateRequestEventArgs& trigger);

    BattleModeChapter& m_BattleModeChapter;
    std::optional<WaveRunner> m_Waves;
    Scope m_Triggers{m_Scope};
    int m_TriggerTime = 0; // how many triggers have asked
    Ref<Enemy> Boss;
    int m_BossEntityId = 0;
};

}
