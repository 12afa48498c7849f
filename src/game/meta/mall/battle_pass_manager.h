#pragma once
#include "game/meta/mall/mall_views.h"
#include "game/save/response_event.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"

#include <optional>

namespace game {

enum class PassType { Star = 1, Fund, Breakthrough, Skill };

struct DBBattlePassRefreshEvent : DBResponseEvent {};
struct DBBattlePassBuyEvent : DBResponseEvent {
    PassType Type{};
};
struct DBBattlePassCollectRewardEvent : DBResponseEvent {
    int BattleId = 0; // id of a row in DRBattlePass
    CommonGetRewardFormData Reward;
    bool Normal = false, Vip = false; // true: received the free part; received the paid part
};

// Battle passes: four series of rewards. A victory in a step's stage unlocks its rewards: one part for every player,
// another part for players who bought the pass.
class BattlePassManager : public SavedFeature<BattlePassSave> {
public:
    BattlePassManager();

    std::optional<VOBattlePassInfo> GetVOBattlePassInfo(PassType type) const;
    bool HasBuy(PassType type) const;
    bool HasFreeGift(PassType type) const;
    bool HasGiftCollect(PassType type) const;
    bool IsComplete(const std::vector<PassType>& types) const; // true if all rewards of these passes were collected
    static int VipExpOf(PassType type);                        // VIP experience included in the purchase

    void BuyBattlePass(PassType type);
    void CollectReward(int entryId);
    void CollectFreeGift(PassType type);

private:
    using enum VOBattlePassRewardInfo::State;
    void OnLoaded() override;
    void Subscribe() override;
    void OnBought(PassType type);
    DBBattlePassInfo& SavedPass(PassType type) { return m_Saved.BattlePassInfo[int(type)]; }
    const DBBattlePassInfo* FindSavedPass(PassType type) const { return m_Saved.BattlePassInfo.Find(int(type)); }
};

}
