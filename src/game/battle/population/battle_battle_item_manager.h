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

// Items on the ground that help the heroes at once: left by killed enemies or placed in the scene. A mode with such
// items calls Init with the values of its row; without that call nothing drops.
class BattleBattleItemManager {
public:
    // Sets the items that killed enemies can drop, as [item, maximum number], and the percentage of enemies that drop
    // one. Resets all counts.
    void Init(const IntLists& dropBattleItemLib, int dropBattleItemRate);
    void Preload(LoadGate& gate); // loads the items' models
    void Clear() { *this = {}; }

    void OnDropBattleItemRequest(int monsterId, Vec3 position);
    void CreateFixedPointDrop(const engine::SceneObject& node); // creates each item once, item i at child i of `node`
    void OnBattleItemValidRequest(int battleItemId) const;      // called when a hero picks up an item

private:
    struct BattleItemInfo {
        int BattleItemId, DropWeight, MaxNum;
    };
    void UpdateInfoDict(int monsterId, const BattleItemInfo& info);

    IntLists m_DropBattleItemLib;
    int m_DropBattleItemRate = 0;
    std::map<int, std::vector<BattleItemInfo>> m_EnemyIdToDropBattleItemInfoDict;
    std::map<int, int> m_BattleItemIdToNumDict;            // number of each item that killed enemies have dropped
    std::vector<engine::Asset<engine::Template>> m_Models; // keeps the models loaded
};

}
