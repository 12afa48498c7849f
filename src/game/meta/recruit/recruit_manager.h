#pragma once
#include "game/data/tables.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/records/activity_records.h"
#include "game/save/saved_feature.h"
#include "game/save/views/recruit_view.h"

#include <string>
#include <vector>

namespace game {

// New heroes, and what else answers a notice. Draws cost tickets, or diamonds for those that are missing; once a day
// one is free. Who draws often enough without luck gets a hero of the best.
class RecruitManager : public SavedFeature<RecruitSave> {
public:
    static constexpr int PermanentGroup = 1; // of cards; it features no heroes
    RecruitManager();

    std::vector<VORecruitCardInfo> GetRecruitCardList() const; // of the open pools
    std::vector<int> GetAllRecruitCardGroup() const;
    const DRRecruitCard& GetDRRecruitCard(int group) const; // at the player's recruiting level
    bool IsRecruitCardOpen(int group) const;
    DateTime RefreshFreeTime() const { return m_Saved.RefreshFreeTime; } // of the next free draw
    bool IsFreeDue() const;

    bool IsRecruitTicketEnough(int group, int times) const { return GetNeedAdditionRecruitTicket(group, times) == 0; }
    int GetNeedAdditionRecruitTicket(int group, int times) const;  // how many are missing
    int GetRecruitNeedAdditionDiamond(int group, int times) const; // their price
    enum { PoolClosed = 1, TicketsMissing, DiamondsMissing, CanRecruit = 10 };
    // Returns one of these; `message` is the text for the player.
    int CheckRecruitCondition(int group, int times, bool isUseDiamond, std::string& message) const;
    void Recruit(int group, int times, bool isUseDiamond); // answers by DBRecruitEvent, as the next
    void RecruitFree(int group);                           // once its advert was seen

    // Odds
    int GetSmallGuarantRestTimes(int group) const; // draws until a hero of the best tier is certain
    int GetBigGuarantRestTimes(int group) const;   // until one of the featured is
    std::vector<VONewRoleInfo> GetProbabilityUpRoleInfoList(int group) const;
    float GetProbabilityUpPercent(int group, int star) const; // that a draw brings one of them, of so many stars
    std::vector<VORecruitRuleRoleInfo> GetRecruitRuleRoleInfoList(int group) const; // of five tiers
    std::vector<VORecruitRuleItemInfo> GetRecruitRuleItemInfoList(int group) const;

private:
    void Create() override;
    void Complete() override;
    void Listen() override;
    const DRRecruitLib& LibOf(int group) const;
    DBRecruitProgress GetProgress(int group) const;
    CommonGetRewardFormData ReceiveReward(int group, int times);
};

// The draws of one call, with the guarantees that it reaches. Who calls it grants and pays.
std::vector<RewardUtility::Picked> DrawGuaranteed(const DRRecruitLib& library, int group, int times, float factor,
                                                  DBRecruitProgress& progress);

}
