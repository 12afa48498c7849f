#pragma once
#include "game/meta/activities/trial_land_view.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"

#include <optional>
#include <vector>

namespace game {

struct DRBattleBaseRoadOfTrial;

struct DBTrialLandRefreshEvent {}; // a new day
struct DBTrialLandDailyRewardReceivedEvent : DBResponseEvent {
    CommonGetRewardFormData GetRewardFormData;
};
struct DBTrialLandHelpRewardReceivedEvent : DBResponseEvent {
    CommonGetRewardFormData GetRewardFormData;
};
struct TrialRoadLayerEvent { // a layer was cleared
    int CurrentLayer = 0;
};
struct TrialRoadChallengeEvent { // a run was counted
    int ChallengeNum = 0;        // today
};

// The tower. A run begins at the first layer of its difficulty and climbs within one battle; each cleared layer adds
// gold. The run ends at the top, when the team has died, when the player gives up or with the day, and then its gold
// is paid. A run that the end of the program interrupted can be resumed.
class TrialLandManager : public SavedFeature<TrialLandSave> {
public:
    TrialLandManager();
    void Tick() override; // a new day, but not in the middle of a run

    int GetCurrentLayer() const { return Land().Run.CurrentLayer; }
    int GetCurrentPassLayer() const { return Land().CurrentPassLayer; } // highest today
    int GetHighestLayer() const { return Land().HighestLayer; }         // highest ever
    int GetCurrentLayerId() const;                                      // its row; 0: none
    const DRBattleBaseRoadOfTrial* GetCurrentTrialInfo() const;         // the row itself
    bool IsTopLayer() const;                                            // of its difficulty
    bool HasChalleng() const { return GetSweepChalleng() > 0; }         // another run today
    int GetSweepChalleng() const;                                       // how many
    int GetChallengeNum() const;                                        // runs today

    // A run, in the order in which its battle reports it
    void ReSetLayer(bool isSave);              // begins at the first layer, unless a run is resumed
    void UpdateTalentAndRoleInfo(bool isSave); // before each layer: the talents and health to resume with
    std::optional<VOTalentSelectInfo> ExtractTalentInfo(int number, int rareNumber); // null: no talents here
    std::vector<VOTrialLandMonsterSelectInfo> GetVOTrialLandMonsterSelelctInfo() const;
    void UpdateDbData(int layers, int gold, bool isSave); // the current layer is cleared; climbs so many layers
    void SetPass();                                       // the top layer is cleared
    void UpdateChalleng(bool isSave);                     // the run counts
    void UpdateCheckReConnect(bool isCanReconnect, bool isSave);

    bool IsReConnectBattle() const { return Land().Run.IsCanReconnect; }
    const std::vector<DBTalentInfo>& GetTalentInfos() const { return Land().Run.TalentInfoList; }
    const std::vector<DBBattleRoleInfo>& GeBattleRoleInfos() const { return Land().Run.RoleInfoList; }

    // Ends an interrupted run: it counts, and its gold is paid, also 0.
    void RefuseReConnect();

    // The gold of the run. Call FinishReward after paying it: that ends the run.
    std::optional<VOUIItemInfo> GetRewardInfo() const; // null: 0
    VOUIItemInfo GetRewardInfoNotNull() const;
    void FinishReward();

    VOTrialLandInfo GetVOTrialLandInfo() const;
    VOTrialLandDailyRewardInfo GetTrialLandDailyRewardInfo() const;
    void ReceiveDailyReward(); // all that can be taken, in one popup
    bool DailyRewardRedTag() const;
    VOTrialLandHelpRewardInfo GetTrialLandHelpRewardInfo() const { return VOTrialLandHelpRewardInfo(Land()); }
    bool BuyHelpReward(int id);    // false: not for sale, or too dear, and he is led to diamonds
    bool HelpRewardRedTag() const; // one is for sale, and the player can pay for it

private:
    void Complete() override;
    void Listen() override;
    DBTrialLandInfo& Land() { return m_Saved.TrialLandInfo; }
    const DBTrialLandInfo& Land() const { return m_Saved.TrialLandInfo; }
    bool BeginDay();       // first pays what was earned and not taken; false: still the same day
    void EndRun(int gold); // that is still to be paid
    CommonGetRewardFormData PayRun();
    std::vector<VOUIItemInfo> TakeDailyRewards(); // the caller grants them and saves
    bool OpenNextDifficulty();                    // once the stage that it waits for is won
};

}
