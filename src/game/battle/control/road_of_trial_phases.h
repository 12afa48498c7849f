#pragma once
#include "game/battle/control/battle_phases.h"

// What a run up the tower has beside the common phases.
namespace game {

class BattleModeRoadOfTrial;

class BattlePhaseRoadOfTrialBase : public BattlePhaseBase {
protected:
    BattleModeRoadOfTrial& Mode() const;
};

// Each layer may have a scene configuration of its own.
class BattlePhaseRoadOfTrialDataPreload : public BattlePhaseRoadOfTrialBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    std::optional<LoadGate> m_Gate;
};

// Time to breathe, a talent, and who waits on the next layer.
class BattlePhaseRoadOfTrialBattleChance : public BattlePhaseRoadOfTrialBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void SelectTalent();
    void SelectMonster();

    float m_Rest = 0; // seconds
    bool m_IsOpen = false, m_MonsterSelectComplete = false;
};

// Clouds cover the stairs.
class BattlePhaseRoadOfTrialReady : public BattlePhaseRoadOfTrialBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnLeave(bool isShutdown) override;

private:
    std::optional<LoadGate> m_Gate; // none: they are closing
    bool m_IsLoadEnemyComplete = false;
    float m_WaitTime = 0; // seconds, real
};

}
