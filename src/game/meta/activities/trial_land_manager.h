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
// gold to its purse. It ends with the team, with the player's patience or at the top, and it can be taken up again
// after the program has ended in the middle. The battle tells what happens; the pages ask and pay.
class TrialLandManager : public SavedFeature<TrialLandSave> {
public:
    TrialLandManager();
    void Tick() override; // a new day, but not in the middle of a run

    int GetCurrentLayer() const { return Land().CurrentLayer; }
    int GetCurrentPassLayer() const { return Land().CurrentPassLayer; } // today
    int GetCurrentLayerId() const;                              // its row; 0: none
    const DRBattleBaseRoadOfTrial* GetCurrentTrialInfo() const; // the row itself
    bool IsTopLayer() const;                                    // of its difficulty
    bool HasChalleng() const { return GetSweepChalleng() > 0; } // another run today
    int GetSweepChalleng() const;                               // how many

    // A run, in the order in which its battle says it
    void ReSetLayer(bool isSave);              // to the first layer, unless a run is taken up again
    void UpdateTalentAndRoleInfo(bool isSave); // before each layer: what it would be taken up with
    std::optional<VOTalentSelectInfo> ExtractTalentInfo(int number, int rareNumber); // none: no talents here
    std::vector<VOTrialLandMonsterSelectInfo> GetVOTrialLandMonsterSelelctInfo() const;
    void UpdateDbData(int layers, int gold, bool isSave); // cleared, and on
    void SetPass();                                       // the top layer is cleared
    void UpdateChalleng(bool isSave);                     // the run counts
    void UpdateCheckReConnect(bool isCanReconnect, bool isSave);

    bool IsReConnectBattle() const { return Land().IsCanReconnect; }
    const std::vector<DBTalentInfo>& GetTalentInfos() const { return Land().TalentInfoList; }
    const std::vector<DBBattleRoleInfo>& GeBattleRoleInfos() const { return Land().RoleInfoList; }

    // A run that is not taken up again: it counts, and its purse is paid. An empty one is shown, too.
    CommonGetRewardFormData RefuseReConnect();

    // The purse. Whoever has paid it out empties it.
    std::optional<VOUIItemInfo> GetRewardInfo() const; // none when it is empty
    VOUIItemInfo GetRewardInfoNotNull() const;
    void FinishReward();

    VOTrialLandInfo GetVOTrialLandInfo() const;
    VOTrialLandDailyRewardInfo GetTrialLandDailyRewardInfo() const;
    void ReceiveDailyReward(); // all that can be taken, in one popup
    bool DailyRewardRedTag() const;
    VOTrialLandHelpRewardInfo GetTrialLandHelpRewardInfo() const { return VOTrialLandHelpRewardInfo(Land()); }
    bool BuyHelpReward(int id); // false: not for sale, or too dear, and he is led to diamonds
    bool HelpRewardRedTag() const;

private:
    void Complete() override;
    void Listen() override;
    DBTrialLandInfo& Land() { return m_Saved.TrialLandInfo; }
    const DBTrialLandInfo& Land() const { return m_Saved.TrialLandInfo; }
    bool BeginDay();
    bool OpenNextDifficulty(); // once the stage that it waits for is won
};

}
