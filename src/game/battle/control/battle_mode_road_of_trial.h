#pragma once
#include "game/battle/control/battle_mode_daily.h"

namespace game {

struct DRBattleBaseRoadOfTrial;
struct VOTrialLandMonsterSelectInfo;

// A run up the tower: layer after layer in one battle. Before each the player takes talents along and chooses who
// waits there. Won on the top, lost when no hero stands; what was gathered is paid in any case, and a run that broke
// off goes on where it was.
class BattleModeRoadOfTrial : public BattleModeDaily {
public:
    BattleModeRoadOfTrial();

    void InitLogic() override;
    void LoadScenes(LoadGate& gate); // the configurations of all layers, before anything else
    void Preload(LoadGate& gate) override;
    void Loaded() override;
    std::type_index PhaseAfter(std::type_index phase) const override;

    // Between two layers, in this order. What the player chose stands until the next one.
    bool IsCleared() const { return m_IsCleared; }
    void OpenLayer();
    bool HasTalents() const;
    void ChooseGroup(const VOTrialLandMonsterSelectInfo& group);
    void EnterLayer(LoadGate& gate); // nobody sees it
    void LayerLoaded();

    void StartFight() override;
    void OnTimerIntervalUpdate() override;
    void EndFight() override;
    bool IsFightOver() const override { return m_IsCleared || IsBattleFinish(); }
    FinishCamera LastCameraMove() const override;
    UIFormId PauseFormId() const override;

private:
    void AllFell() override;
    void Decided() override;
    SaveBaseConfigInfo LayerScene() const;

    const DRBattleBaseRoadOfTrial* m_Row = nullptr; // of the layer
    bool m_IsSpecialBattleArea = false, m_IsCleared = false;
    int m_EnemyLibId = 0;
    int m_CurLayerRewardNum = 0; // gold
};

}
