/*
 * Decides which item a killed enemy leaves behind, places fixed items in the scene and applies an
 * item when a hero picks it up. Init turns the item library into a table from monster id to
 * possible items, which OnDropBattleItemRequest then rolls on. Preload and CreateFixedPointDrop
 * read the library that Init stored, so Init has to run before them.
 */
#include "game/battle/population/battle_battle_item_manager.h"

#include "engine/app/entity.h"
#include "engine/world/template.h"
#include "game/battle/population/battle_item.h"
#include "game/battle/population/item_effects.h"
#include "game/core/asset_names.h"
#include "game/core/common_utility.h"
#include "game/data/rows/drops.h"
#include "game/data/tables.h"

#include <algorithm>

namespace game {

void BattleBattleItemManager::Init(const IntLists& dropBattleItemLib, int dropBattleItemRate)
{
    Clear();
    m_DropBattleItemLib = dropBattleItemLib;
    m_DropBattleItemRate = dropBattleItemRate;
    for (const Ints& entry : dropBattleItemLib) {
        // Turns the table round, from item to monsters into monster to items. Entry [7, 3] with
        // DropMonster [[101, 20]] gives monster 101 the item 7 with weight 20 and a maximum of 3.
        for (const Ints& monster : GetDRBattleItem(entry.at(0)).DropMonster)
            UpdateInfoDict(monster.at(0), {entry[0], monster.at(1), entry.at(1)});
    }
}

void BattleBattleItemManager::UpdateInfoDict(int monsterId, const BattleItemInfo& info)
{
    auto& infos = m_EnemyIdToDropBattleItemInfoDict[monsterId];
    const auto same = std::find_if(infos.begin(), infos.end(), [&](const BattleItemInfo& other) {
        return other.BattleItemId == info.BattleItemId;
    });
    if (same == infos.end())
        infos.push_back(info);
    else
        same->DropWeight += info.DropWeight;
}

void BattleBattleItemManager::Preload(LoadGate& gate)
{
    for (const Ints& entry : m_DropBattleItemLib) {
        const std::string& object = GetDRBattleItem(entry.at(0)).AssetName;
        m_Models.push_back(The<engine::Assets>().Load<engine::Template>(AssetUtility::GetEntityAsset(object)));
        gate.Await(object, m_Models.back());
    }
}

// Rolls twice: first whether anything drops, then which item. Monsters without an entry are left
// out before the first roll.
void BattleBattleItemManager::OnDropBattleItemRequest(int monsterId, Vec3 position)
{
    const auto found = m_EnemyIdToDropBattleItemInfoDict.find(monsterId);
    if (found == m_EnemyIdToDropBattleItemInfoDict.end()) return;
    if (!CommonUtility::IsPercentTrigger(float(m_DropBattleItemRate))) return;
    IntLists weights;
    for (const BattleItemInfo& info : found->second) weights.push_back({info.BattleItemId, info.DropWeight});
    const int id = CommonUtility::GetWeightID(weights);
    for (const BattleItemInfo& info : found->second) {
        if (info.BattleItemId != id) continue;
        int& count = m_BattleItemIdToNumDict[id];
        // The maximum applies to the item across all monsters. Once it is reached, the roll yields
        // nothing; no other item is chosen instead.
        if (count >= info.MaxNum) return Log(engine::Level::Info, "道具={0}数量达到上限！", id);
        ++count;
        return BattleItemBase::Show(id, position);
    }
}

void BattleBattleItemManager::CreateFixedPointDrop(const engine::SceneObject& node)
{
    // Five children and three items give three drops. They do not add to the counts that limit
    // drops from enemies.
    const auto& points = node.Children();
    for (size_t i = 0; i < std::min(points.size(), m_DropBattleItemLib.size()); ++i)
        BattleItemBase::Show(m_DropBattleItemLib[i].at(0), points[i]->Position());
}

void BattleBattleItemManager::OnBattleItemValidRequest(int battleItemId) const
{
    const DRBattleItem& row = GetDRBattleItem(battleItemId);
    // The table row names the effect and supplies its strength; an item without a matching effect
    // does nothing.
    if (const ItemEffect* effect = ItemEffect::Find(row.EntityLogic)) effect->Use(row.ValidValue);
}

}
