#pragma once
#include "game/battle/control/battle_mode_base.h"

namespace game {

class BattleEnemyManagerChapter;
class SkillEnemy;
struct BattleBossShowRequestEventArgs;
struct DRBattleBase;

// A chapter stage: so many enemies to kill, then perhaps a boss. Lost when no hero stands.
class BattleModeChapter : public BattleModeBase {
public:
    BattleModeChapter();

    const DRBattleBase& BattleConfig() const { return *m_BattleConfig; }

    void Init() override;
    void InitLogic() override;
    void Preload(LoadGate& gate) override;
    void Loaded() override;
    void StartFight() override;
    void OnTimerIntervalUpdate() override;
    void RecordResult() override;

    // What became of the enemies, as their manager tells.
    void CountKill() { Follow(m_Verdict.Killed()); }
    void CountMore(int enemies) { Follow(m_Verdict.More(enemies)); }
    void CountMissing(const std::string& why);
    void BossFell() { m_Verdict.BossFell(); }

private:
    void CheckScene() const; // an error names everything that is missing
    std::vector<std::shared_ptr<VONewRoleInfo>> StartingTeam() const;
    std::set<int> Monsters() const; // who can come in this stage
    void Follow(Verdict::Next next);
    void CallBoss();
    void OnFinish() override;

    void OnBossShow(const BattleBossShowRequestEventArgs& request);
    void BossEnter();
    void BossEnter_NoTimeLine(SkillEnemy& boss);
    void OnBossChangeState();

    const DRBattleBase* m_BattleConfig;
    BattleEnemyManagerChapter* m_Enemies; // the base's, by its own class
};

}
