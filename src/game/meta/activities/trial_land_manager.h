#pragma once
#include "game/meta/activities/trial_land_view.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"

#include <optional>
#include <vector>

namespace game {

struct DRBattleBaseRoadOfTrial;

// Fired on a new day.
struct DBTrialLandRefreshEvent {};
struct DBTrialLandDailyRewardReceivedEvent : DBResponseEvent {
    CommonGetRewardFormData GetRewardFormData;
};
struct DBTrialLandHelpRewardReceivedEvent : DBResponseEvent {
    CommonGetRewardFormData GetRewardFormData;
};
// Fired when a layer of the trial tower is cleared.
struct TrialRoadLayerEvent {
    int CurrentLayer = 0;
};
// Fired when a run is counted as one of today's runs.
struct TrialRoadChallengeEvent {
    int ChallengeNum = 0; // runs started today
};

// The trial tower. A run starts at the first layer of its difficulty and climbs layer by layer within one battle;
// each cleared layer adds gold. The run ends at the top, when the team has died, when the player gives up, or when a
// new day begins; then its gold is paid. An interrupted run can be resumed after a restart of the game.
class TrialLandManager : public SavedFeature<TrialLandSave> {
public:
    TrialLandManager();
    void Tick() override; // starts the tower's next day when it is due, but not during a battle in the tower

    int GetCurrentLayer() const { return SavedTower().Run.CurrentLayer; }
    int GetCurrentPassLayer() const { return SavedTower().CurrentPassLayer; } // highest cleared layer today
    int GetHighestLayer() const { return SavedTower().HighestLayer; }         // highest cleared layer ever
    int GetCurrentLayerId() const;                              // id of the current layer's table row; 0: no row
    const DRBattleBaseRoadOfTrial* GetCurrentTrialInfo() const; // row of the tower's current layer; null: no row
    bool IsTopLayer() const;                                    // true on the highest layer of the current difficulty
    bool HasChalleng() const { return GetSweepChalleng() > 0; } // true if a run is left today
    int GetSweepChalleng() const;                               // tower runs that can still be started today
    int GetChallengeNum() const;                                // tower runs started today

    // The battle calls the functions from ReSetLayer to UpdateCheckReConnect in the course of a run. They do not
    // save: call Save after the last change.
    void ReSetLayer();              // starts at the first layer, unless an interrupted run is resumed
    void UpdateTalentAndRoleInfo(); // records talents and HP before each layer, to resume the run later
    std::optional<VOTalentSelectInfo> ExtractTalentInfo(int number, int rareNumber); // null: no talents on this layer
    std::vector<VOTrialLandMonsterSelectInfo> GetVOTrialLandMonsterSelelctInfo() const;
    // Call when the current layer is cleared. The run continues `layers` layers higher.
    void UpdateDbData(int layers, int gold);
    void SetPass();        // call when the top layer is cleared; also saves
    void UpdateChalleng(); // counts the run as one of today's runs
    void UpdateCheckReConnect(bool isCanReconnect);

    bool IsReConnectBattle() const { return SavedTower().Run.IsCanReconnect; }
    const std::vector<DBTalentInfo>& GetTalentInfos() const { return SavedTower().Run.TalentInfoList; }
    const std::vector<DBBattleRoleInfo>& GeBattleRoleInfos() const { return SavedTower().Run.RoleInfoList; }

    // Ends an interrupted run without resuming it: counts it as a run of today and pays its gold, even if that is 0.
    void RefuseReConnect();

    // Returns the gold of the run. After paying it to the player, call FinishReward to end the run.
    std::optional<VOUIItemInfo> GetRewardInfo() const; // null: the run has earned no gold
    VOUIItemInfo GetRewardInfoNotNull() const;
    void FinishReward();

    VOTrialLandInfo GetVOTrialLandInfo() const;
    VOTrialLandDailyRewardInfo GetTrialLandDailyRewardInfo() const;
    void ReceiveDailyReward(); // grants all daily rewards that are ready, in one popup
    bool DailyRewardRedTag() const;
    VOTrialLandHelpRewardInfo GetTrialLandHelpRewardInfo() const { return VOTrialLandHelpRewardInfo(SavedTower()); }
    bool BuyHelpReward(int id);    // false: not for sale, or too few diamonds (then offers to buy some)
    bool HelpRewardRedTag() const; // true if the player can afford a pack that is for sale

private:
    void OnLoaded() override;
    void AddUnknown(TrialLandSave& saved) const override;
    void Subscribe() override;
    DBTrialLandInfo& SavedTower() { return m_Saved.TrialLandInfo; }
    const DBTrialLandInfo& SavedTower() const { return m_Saved.TrialLandInfo; }
    bool BeginDay();       // on a new day, grants uncollected rewards and allows new runs; false: still the same day
    void EndRun(int gold); // gold: amount that the player receives at the end
    CommonGetRewardFormData PayRun();
    std::vector<VOUIItemInfo> TakeDailyRewards(); // marks the rewards as collected; the caller grants them and saves
    bool OpenNextDifficulty();                    // false: top layer not cleared, or next difficulty locked

    int m_NewerDifficulty = 0; // saved difficulty that only a newer release has; 0: the saved one is known
};

}
