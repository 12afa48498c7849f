#pragma once
#include "engine/base/math.h"
#include "game/data/cell_readers.h"
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

// What the dead leave for the backpack. Rolled for every death; the finish form grants it.
class BattleRewardManager {
public:
    void OnBattleRewardDropRequest(int monsterId, engine::Vec3 position, int type = 0); // see DeathType
    void AddBattleRewardList(std::span<const Reward> itemInfoList);
    std::vector<VOItemInfo> GetBattleRewardList() const; // equal items together, bills by the stage's difficulty

    static engine::PooledVector<Reward> MonsterDropReward(int monsterId);
    static Reward GetItemFromDropLib(int dropLibId);

private:
    std::vector<Reward> m_BattleRewardItemList; // equal items together, in the order of their first drop
};

}
