#pragma once
#include "engine/base/math.h"
#include "game/data/cell_readers.h"
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

// Collects the items that killed enemies drop for the player's backpack. The items are chosen at random at each
// death, and granted by the finish form.
class BattleRewardManager {
public:
    void OnBattleRewardDropRequest(int monsterId, engine::Vec3 position, int type = 0); // type: see DeathType
    void AddBattleRewardList(std::span<const Reward> itemInfoList);
    std::vector<VOItemInfo> GetBattleRewardList() const; // one entry per item; money (bills) scaled by difficulty

    static engine::PooledVector<Reward> MonsterDropReward(int monsterId);
    static Reward GetItemFromDropLib(int dropLibId);

private:
    std::vector<Reward> m_BattleRewardItemList; // equal items added up, in the order of their first drop
};

}
