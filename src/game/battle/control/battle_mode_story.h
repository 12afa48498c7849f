#pragma once
#include "game/battle/actors/role_data.h"
#include "game/battle/control/battle_mode_daily.h"
#include "game/battle/control/story_collection.h"

namespace game {

class BattleEnemyManagerStory;
class BattleStoryForm;
struct DRBattleBaseStory;

// Two teams take turns in two places. The first guards the car until its waves are gone; the second looks for the
// gears that the car lacks, as long as the round allows. Won with the last gear; lost with the car, with a team, or
// when the last round's time is over. Car, gears and wounds go on from round to round.
class BattleModeStory : public BattleModeDaily {
public:
    enum { GuardPart = 1, SearchPart = 2 }; // of StoryMode, and the numbers of the teams

    BattleModeStory();

    void InitLogic() override;
    std::type_index PhaseAfter(std::type_index phase) const override;
    void Preload(LoadGate& gate) override;
    Plot PrePlot() const override;
    void Ready() override;
    void StartFight() override;
    void OnTimerIntervalUpdate() override;
    bool IsFightOver() const override;
    void EndFight() override;
    Plot NextPlot() const override;
    std::string NextPart() override;
    std::string WhyLost() const override;
    std::string HowClose() const override;
    void OnWaveOver(float seconds) override; // UpdateGuardNextWaveEnemyTime

    int StoryMode() const { return m_StoryMode; }
    bool IsLastRound() const;
    const SaveGuardModeBaseInfo& GuardScene() const { return m_GuardScene; }
    const SaveSearchModeSceneConfigInfo& SearchScene() const;
    const DRBattleBaseStory& GetCurrentBattleConfig() const; // the round's row
    int CurrentCarHp() const { return m_CurrentCarHp; }
    int GotCollectionNum() const { return m_GotCollectionNum; }
    int TargetCollectionNum() const;
    const GuidePoints& Collection() const { return m_Collection; } // the gear that lies there; none at the car

private:
    void PreloadGuard(LoadGate& gate);
    void PreloadSearch();
    void PlaceHeroes(LoadGate& gate);
    void ShowCar(LoadGate& gate);
    void CreateCollectionEntity();
    void PointToGear(); // by the arrow before a standing leader, and by words at the first gear
    void OnCollectionGot(const BattleStorySearchCollectionGotRequestEventArgs& event);
    void Search(float elapsed);
    void ShowGuidePoints();
    void AllFell() override;
    std::vector<int> GetPlotRoleIdList() const;
    void ShowForm(const std::function<void(BattleStoryForm&)>& show) const; // while it is open

    const SaveGuardModeBaseInfo& m_GuardScene; // of the run
    std::vector<const DRBattleBaseStory*> m_Rounds;
    BattleEnemyManagerStory* m_StoryEnemies = nullptr; // m_BattleEnemyManager

    int m_StoryMode = GuardPart, m_RoundIndex = 0,
        m_PhaseIndex = 0; // the round from 1, the part of all rounds from 0
    int m_CurrentCarHp = 0, m_GotCollectionNum = 0;
    std::vector<BattleRoleMemento> m_Survivors[2]; // of each team, when it was last on its way

    CollectionPlaces m_CollectionPlaces;
    int m_CurRoundCollectionCreateNum = 0;
    GuidePoints m_Collection;
    GuidePoints m_Car; // where the guarded car stands

    bool m_IsPartOver = false, m_IsEndSeen = false;
    double m_Then = 0; // game time
    float m_PassedTime = 0, m_CreateEnemyGroupTime = 0;
};

}
