#pragma once
#include "game/battle/control/battle_mode_daily.h"

namespace game {

struct DRBattleBaseRoadOfTrial;
struct VOTrialLandMonsterSelectInfo;

// A run up the tower: several layers in one battle. Before each layer the player chooses a talent and a group of
// enemies. Won on the top layer, lost when all heroes are dead. The collected gold is paid in any case. An
// interrupted run can be continued.
class BattleModeRoadOfTrial : public BattleModeDaily {
public:
    BattleModeRoadOfTrial();

    void InitLogic() override;
    void LoadScenes(LoadGate& gate); // loads the scene configurations of all layers; called first
    void Preload(LoadGate& gate) override;
    void OnLoaded() override;
    std::type_index PhaseAfter(std::type_index phase) const override;

    // The functions from IsCleared to LayerLoaded are called between two layers, in this order. The group of enemies
    // that the player chooses applies to one layer.
    bool IsCleared() const { return m_IsCleared; }
    void OpenLayer();
    bool HasTalents() const;
    void ChooseGroup(const VOTrialLandMonsterSelectInfo& group);
    void EnterLayer(LoadGate& gate); // called while clouds cover the screen
    void LayerLoaded();

    void StartFight() override;
    void OnTimerIntervalUpdate() override;
    void EndFight() override;
    bool IsFightOver() const override { return m_IsCleared || IsBattleFinish(); }
    FinishCamera GetFinishCamera() const override;
    UIFormId PauseFormId() const override;

private:
    void OnAllEnemiesDead() override;
    void OnDecided() override;
    SaveBaseConfigInfo LayerScene() const;

    const DRBattleBaseRoadOfTrial* m_Row = nullptr; // row of the current layer
    bool m_IsSpecialBattleArea = false, m_IsCleared = false;
    int m_EnemyLibId = 0;
    int m_CurLayerRewardNum = 0; // gold for the current layer
};

}
