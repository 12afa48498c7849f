#pragma once
#include "engine/base/math.h"
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

// What the dead leave for the backpack. Rolled for every death; the finish form grants it.
class BattleRewardManager {
public:
    void OnBattleRewardDropRequest(int monsterId, engine::Vec3 position, int type = 0); // type 0: it is seen
    void AddBattleRewardList(const std::vector<VOItemInfo>& itemInfoList);
    std::vector<VOItemInfo> GetBattleRewardList() const; // equal items together, bills by the stage's difficulty

    static std::vector<VOItemInfo> MonsterDropReward(int monsterId);
    static VOItemInfo GetItemFromDropLib(int dropLibId);

private:
    std::vector<VOItemInfo> m_BattleRewardItemList; // in the order of dropping
};

}
