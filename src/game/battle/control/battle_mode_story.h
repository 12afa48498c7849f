#pragma once
#include "game/battle/actors/role_data.h"
#include "game/battle/control/battle_mode_daily.h"
#include "game/battle/control/story_collection.h"

namespace game {

class BattleEnemyManagerStory;
class BattleStoryForm;
struct DRBattleBaseStory;

// Two teams take turns in two scenes. In each round, the first team guards a car until all waves are killed; then the
// second team searches for the car's missing gears until the time is over. Won with the last gear. Lost when the car
// is destroyed, when a team is dead, or when the last round is over. The next round continues with the same gears and
// with the same health of car and heroes.
class BattleModeStory : public BattleModeDaily {
public:
    enum { GuardPart = 1, SearchPart = 2 }; // values of StoryMode, and the numbers of the teams

    BattleModeStory();

    void InitLogic() override;
    std::type_index PhaseAfter(std::type_index phase) const override;
    void Preload(LoadGate& gate) override;
    Plot PrePlot() const override;
    void OnCountdownOver() override;
    void StartFight() override;
    void OnTimerIntervalUpdate() override;
    bool IsFightOver() const override;
    void EndFight() override;
    Plot NextPlot() const override;
    std::string PrepareNextPart() override;
    std::string WhyLost() const override;
    std::string HowClose() const override;
    void OnWaveSpawned(float seconds) override;

    int StoryMode() const { return m_StoryMode; }
    bool IsLastRound() const;
    const SaveGuardModeBaseInfo& GuardScene() const { return m_GuardScene; }
    const SaveSearchModeSceneConfigInfo& SearchScene() const;
    const DRBattleBaseStory& GetCurrentBattleConfig() const;
    int CurrentCarHp() const { return m_CurrentCarHp; }
    int GotCollectionNum() const { return m_GotCollectionNum; }
    int TargetCollectionNum() const;
    const GuidePoints& MissingGears() const { return m_Collection; } // the gear to find; empty in the guard part

private:
    void PreloadGuard(LoadGate& gate);
    void PreloadSearch();
    void PlaceHeroes(LoadGate& gate);
    void ShowCar(LoadGate& gate);
    void CreateCollectionEntity();
    void PointToGear(); // shows an arrow to the gear, and for the first gear also a text
    void OnCollectionGot(const BattleStorySearchCollectionGotRequestEventArgs& event);
    void Search(float elapsed);
    void ShowGuidePoints();
    void OnAllEnemiesDead() override;
    std::vector<int> GetPlotRoleIdList() const;
    void ShowForm(const std::function<void(BattleStoryForm&)>& show) const; // calls `show` if the form is open

    const SaveGuardModeBaseInfo& m_GuardScene; // valid while the game runs
    std::vector<const DRBattleBaseStory*> m_Rounds;
    BattleEnemyManagerStory* m_StoryEnemies = nullptr; // the same object as m_BattleEnemyManager

    // m_RoundIndex: current round, from 1. m_PhaseIndex: number of finished parts in all rounds.
    int m_StoryMode = GuardPart, m_RoundIndex = 0, m_PhaseIndex = 0;
    int m_CurrentCarHp = 0, m_GotCollectionNum = 0;
    std::vector<BattleRoleMemento> m_Survivors[2]; // for each team: survivors of its latest part of the battle

    CollectionPoints m_CollectionPoints;
    int m_CurRoundCollectionCreateNum = 0;
    GuidePoints m_Collection;
    GuidePoints m_Car; // position of the guarded car

    bool m_IsPartOver = false, m_IsEnding = false;
    double m_PreviousUpdate = 0; // game time of the previous step, in seconds
    float m_PassedTime = 0, m_CreateEnemyGroupTime = 0;
};

}
