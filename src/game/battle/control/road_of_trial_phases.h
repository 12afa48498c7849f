#pragma once
#include "game/battle/control/battle_phases.h"

// Phases that only battles in the tower have.
namespace game {

class BattleModeRoadOfTrial;

class BattlePhaseRoadOfTrialBase : public BattlePhaseBase {
protected:
    BattleModeRoadOfTrial& Mode() const;
};

// Loads the scene configurations of all layers.
class BattlePhaseRoadOfTrialDataPreload : public BattlePhaseRoadOfTrialBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    std::optional<LoadGate> m_Gate;
};

// After a short rest, the player chooses a talent and the enemies of the next layer.
class BattlePhaseRoadOfTrialBattleChance : public BattlePhaseRoadOfTrialBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    void SelectTalent();
    void SelectMonster();

    float m_PauseSeconds = 0; // seconds until the player can choose a talent
    bool m_IsOpen = false, m_MonsterSelectComplete = false;
};

// Loads the next layer while clouds cover the screen.
class BattlePhaseRoadOfTrialReady : public BattlePhaseRoadOfTrialBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;
    void OnLeave(bool isShutdown) override;

private:
    std::optional<LoadGate> m_Gate; // empty: the clouds do not cover the screen yet
    bool m_IsLoadEnemyComplete = false;
    float m_WaitTime = 0; // real seconds until the next phase
};

}
