#pragma once
#include "game/data/tables.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/records/activity_records.h"
#include "game/save/saved_feature.h"
#include "game/save/views/recruit_view.h"

#include <string>
#include <vector>

namespace game {

// Draws heroes and items from recruiting pools. A draw costs a ticket, or diamonds for missing tickets; one draw a
// day is free. After a fixed number of draws without a hero of the highest tier, the next draw grants one.
class RecruitManager : public SavedFeature<RecruitSave> {
public:
    static constexpr int PermanentGroup = 1; // card group of the permanent pool, which has no featured heroes
    RecruitManager();

    std::vector<VORecruitCardInfo> GetRecruitCardList() const; // one entry for each open pool
    std::vector<int> GetAllRecruitCardGroup() const;
    const DRRecruitCard& GetDRRecruitCard(int group) const; // the group's row for the player's recruiting level
    bool IsRecruitCardOpen(int group) const;
    DateTime RefreshFreeTime() const { return m_Saved.RefreshFreeTime; } // time of the next free draw
    bool IsFreeDue() const;

    bool IsRecruitTicketEnough(int group, int times) const { return GetNeedAdditionRecruitTicket(group, times) == 0; }
    int GetNeedAdditionRecruitTicket(int group, int times) const;  // number of missing tickets
    int GetRecruitNeedAdditionDiamond(int group, int times) const; // price of the missing tickets in diamonds
    enum { PoolClosed = 1, TicketsMissing, DiamondsMissing, CanRecruit = 10 };
    // Returns CanRecruit, or what prevents the draw (PoolClosed, …). `message` is a text for the player.
    int CheckRecruitCondition(int group, int times, bool isUseDiamond, std::string& message) const;
    void Recruit(int group, int times, bool isUseDiamond); // fires DBRecruitEvent
    void RecruitFree(int group);                           // call after the advert was watched; fires DBRecruitEvent

    // Guarantees and probabilities of a recruiting pool
    int GetSmallGuarantRestTimes(int group) const; // number of draws until a hero of the highest tier is guaranteed
    int GetBigGuarantRestTimes(int group) const;   // draws until a featured hero is guaranteed
    std::vector<VONewRoleInfo> GetProbabilityUpRoleInfoList(int group) const;
    // Probability in percent that a draw gives a featured hero with this many stars.
    float GetProbabilityUpPercent(int group, int star) const;
    // Returns the pool's probabilities, one entry for each of five tiers.
    std::vector<VORecruitRuleRoleInfo> GetRecruitRuleRoleInfoList(int group) const;
    std::vector<VORecruitRuleItemInfo> GetRecruitRuleItemInfoList(int group) const;

private:
    void CreateData() override;
    void OnLoaded() override;
    void Subscribe() override;
    const DRRecruitLib& LibOf(int group) const;
    DBRecruitProgress GetProgress(int group) const;
    CommonGetRewardFormData ReceiveReward(int group, int times);
};

// Draws `times` entries and applies the guarantees. The caller grants the drawn rewards and deducts the price.
std::vector<RewardUtility::DrawnEntry> DrawGuaranteed(const DRRecruitLib& library, int group, int times, float factor,
                                                      DBRecruitProgress& progress);

}
