#pragma once
#include "engine/base/assets.h"
#include "game/core/engine_names.h"
#include "game/data/cell_types.h"

#include <map>

namespace engine {
class SceneObject;
struct Template;
}

namespace game {

// What helps at once and lies on the street: left by the dead, or put there. A mode that has such things begins this
// with its row; without one nothing drops.
class BattleBattleItemManager {
public:
    // [item, most that the dead may leave]; percent of the dead who leave something. Again: all counts begin anew.
    void Init(const IntLists& dropBattleItemLib, int dropBattleItemRate);
    void Preload(LoadGate& gate); // their looks
    void Clear() { *this = {}; }

    void OnDropBattleItemRequest(int monsterId, Vec3 position);
    void CreateFixedPointDrop(const engine::SceneObject& node); // one of each below its children, beside the counts
    void OnBattleItemValidRequest(int battleItemId) const;      // a hero has it

private:
    struct BattleItemInfo {
        int BattleItemId, DropWeight, MaxNum;
    };
    void UpdateInfoDict(int monsterId, const BattleItemInfo& info);

    IntLists m_DropBattleItemLib;
    int m_DropBattleItemRate = 0;
    std::map<int, std::vector<BattleItemInfo>> m_EnemyIdToDropBattleItemInfoDict;
    std::map<int, int> m_BattleItemIdToNumDict;           // left by the dead so far
    std::vector<engine::Asset<engine::Template>> m_Looks; // kept in memory
};

}
