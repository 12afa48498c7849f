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
    int BattleId = 0; // the step
    CommonGetRewardFormData Reward;
    bool Normal = false, Vip = false; // what of it was taken
};

// Four ways along the chapters. A step opens with the victory in its stage and pays everybody something, and more
// those who have paid for the way.
class BattlePassManager : public SavedFeature<BattlePassSave> {
public:
    BattlePassManager();

    std::optional<VOBattlePassInfo> GetVOBattlePassInfo(PassType type) const;
    bool HasBuy(PassType type) const;
    bool HasFreeGift(PassType type) const;
    bool HasGiftCollect(PassType type) const;
    bool IsComplete(const std::vector<PassType>& types) const; // nothing is left to take
    static int VipExpOf(PassType type);                        // comes with a purchase

    void BuyBattlePass(PassType type);
    void CollectReward(int entryId);
    void CollectFreeGift(PassType type);

private:
    using enum VOBattlePassRewardInfo::State;
    void Complete() override;
    void Listen() override;
    void Bought(PassType type);
    DBBattlePassInfo& Of(PassType type) { return m_Saved.BattlePassInfo[int(type)]; }
    const DBBattlePassInfo* Find(PassType type) const { return m_Saved.BattlePassInfo.Find(int(type)); }
};

}
