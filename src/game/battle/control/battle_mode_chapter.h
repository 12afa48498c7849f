#pragma once
#include "game/battle/control/battle_mode_base.h"

namespace game {

class ArtsTimelineBossSkinController;
class BattleEnemyManagerChapter;
class TimeLineClipPlay;

// A chapter stage: the player kills a given number of enemies and then the boss, if the stage has one. Lost when all
// heroes are dead.
class BattleModeChapter : public BattleModeBase {
public:
    BattleModeChapter();

    void InitLogic() override;
    void Preload(LoadGate& gate) override;
    void OnLoaded() override;
    EntranceCutscene Entrance() const override;
    Teaching GetTeaching() const override;
    void OnTimerIntervalUpdate() override;
    FinishCamera GetFinishCamera() const override;
    void RecordResult() override;
    std::string HowClose() const override;

private:
    void CheckScene() const; // throws an error that names everything that the scene lacks
    std::vector<std::shared_ptr<VONewRoleInfo>> StartingTeam() const;
    void CallBoss() override;
    void OnDecided() override;

    void OnBossShow(const BattleBossShowRequestEventArgs& request) override;
    void BossEnter();
    void OnBossChangeState(const BattleBossShowRequestEventArgs& request);
    template <class Clip>
    Clip* StartCutscene(void (ArtsTimelineBossSkinController::*setBoss)(int), std::function<void()> onEnd);

    EnemyPlan m_Plan;
    Ref<TimeLineClipPlay> m_Cutscene;     // the cutscene that is playing
    BattleEnemyManagerChapter* m_Enemies; // the same object as m_BattleEnemyManager
};

}
