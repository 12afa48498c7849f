/*
 * Answers queries on the tables for enemies, battles of each mode, drops, hero composition and the
 * trial tower. Most functions fetch one row by its id and throw if it is missing. The others
 * select by column or scan the table, and they differ in how they treat an empty result: some
 * throw, others return null or an empty list that the caller must handle.
 */
#include "engine/base/lists.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/drops.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/trial.h"
#include "game/data/tables.h"
#include "game/data/tables/require_rows.h"

namespace game {

const DRMonsterBase& GetDRMonsterBase(int id) { return Rows<DRMonsterBase>().Get(id); }
const DRMonsterSkill& GetDRMonsterSkill(int id) { return Rows<DRMonsterSkill>().Get(id); }
const DRMiniGun& GetDRMiniGun(int id) { return Rows<DRMiniGun>().Get(id); }
const DRBuff& GetDRBuff(int id) { return Rows<DRBuff>().Get(id); }
const DRResidue& GetDRResidue(int id) { return Rows<DRResidue>().Get(id); }
const DRStageDifficulty& GetDRStageDifficulty(int id) { return Rows<DRStageDifficulty>().Get(id); }

const DRBattleBase& GetDRBattleBase(int id) { return Rows<DRBattleBase>().Get(id); }
const DRBattleBaseSpider& GetDRBattleBaseSpider(int id) { return Rows<DRBattleBaseSpider>().Get(id); }
const DRBattleBaseMiniGun& GetDRBattleBaseMiniGun(int id) { return Rows<DRBattleBaseMiniGun>().Get(id); }
const DRBattleBaseRunaway& GetDRBattleBaseRunaway(int id) { return Rows<DRBattleBaseRunaway>().Get(id); }
const DRBattleBaseStory& GetDRBattleBaseStory(int id) { return Rows<DRBattleBaseStory>().Get(id); }

RowVector<DRBattleBaseStory> GetDRBattleBaseStoryList(const std::vector<int>& idList)
{
    RowVector<DRBattleBaseStory> rows;
    // Walks the table rather than idList, which gives table order and returns a row once even if
    // its id is repeated. With rows 3 and 7 in that order, the list {7, 3, 7} gives 3, 7. Ids
    // without a row are skipped silently as long as another one matches.
    for (const auto* row : Rows<DRBattleBaseStory>().All()) {
        if (engine::Contains(idList, row->Id)) rows.push_back(row);
    }
    // An empty idList matches nothing and so throws too. The message shows all requested ids,
    // joined by commas.
    return RequireRows(std::move(rows), "战斗配置表-剧情副本.xlsx 中没找到idList={0}的数据！请检查！",
                       engine::Join(idList, ","));
}

const DRPlot& GetDRPlot(int id) { return Rows<DRPlot>().Get(id); }
// An unknown group gives an empty list, not an error.
RowList<DRPlot> GetDRPlotByGroup(int groupId) { return Rows<DRPlot>().Where<&DRPlot::PlotGroup>(groupId); }

const DRDropLib& GetDRDropLib(int id) { return Rows<DRDropLib>().Get(id); }
const DRBattleItem& GetDRBattleItem(int id) { return Rows<DRBattleItem>().Get(id); }
const DRAirDropBase& GetDRAirDropBase(int id) { return Rows<DRAirDropBase>().Get(id); }
const DRAirDropStrategy& GetDRAirDropStrategy(int id) { return Rows<DRAirDropStrategy>().Get(id); }
const DRBattleRoleComposeStrategy& GetDRBattleRoleComposeStrategy(int id)
{
    return Rows<DRBattleRoleComposeStrategy>().Get(id);
}
const DRRoleComposeLevel& GetDRRoleComposeLevel(int roleId, int level)
{
    // Both columns must match: roleId is compared with RoleId and level with RankId, in the order
    // of the template arguments. The message uses the same order for {0} and {1}.
    return Rows<DRRoleComposeLevel>().Need<&DRRoleComposeLevel::RoleId, &DRRoleComposeLevel::RankId>(
        "角色合成升级表.xlsx中找不到roleId={0},rankId={1}的数据！", roleId, level);
}
const DRRunawayPickItem& GetDRRunawayPickItem(int id) { return Rows<DRRunawayPickItem>().Get(id); }

const DRBattleBaseRoadOfTrial& GetTrialLandLibById(int id) { return Rows<DRBattleBaseRoadOfTrial>().Get(id); }
const DRBattleBaseRoadOfTrial& GetRoadOfTrialLib(int id)
{
    // Searches Id like any other column, because Need accepts the message to throw and the plain
    // Get(id) does not take one.
    return Rows<DRBattleBaseRoadOfTrial>().Need<&DRBattleBaseRoadOfTrial::Id>(
        "战斗配置表-试炼之路.xlsx 中没找到id={0}的数据！请检查！", id);
}
const DRBattleBaseRoadOfTrial* GetTrialLandLibByLayer(int layer)
{
    // Compares only the layer, not the difficulty. The result is null for a layer that has no row,
    // so check it before use.
    return Rows<DRBattleBaseRoadOfTrial>().Find<&DRBattleBaseRoadOfTrial::PushTowerlayers>(layer);
}
RowList<DRBattleBaseRoadOfTrial> GetTrialLandLibByDiff(int diff)
{
    return Rows<DRBattleBaseRoadOfTrial>().Where<&DRBattleBaseRoadOfTrial::PushTowerdifficulty>(diff);
}
RowList<DRBattleBaseRoadOfTrial> GetAllTrialLandLib() { return Rows<DRBattleBaseRoadOfTrial>().All(); }
std::vector<int> GetRoadOfTrialStageConfigIds(int difficulty)
{
    std::vector<int> ids;
    // Collects the SceneConfigId of each layer, not the row's own id. The ids have the same order
    // as the rows of GetTrialLandLibByDiff, and layers that share a scene repeat its id. A
    // difficulty without rows gives an empty vector.
    for (const auto* layer : GetTrialLandLibByDiff(difficulty)) ids.push_back(layer->SceneConfigId);
    return ids;
}
const DRRoadOfTrialStrategy& GetRoadOfTrialStrategy(int id) { return Rows<DRRoadOfTrialStrategy>().Get(id); }
const DRRoadOfTrialEnemyLib& GetRoadOfTrialEnemyLib(int id) { return Rows<DRRoadOfTrialEnemyLib>().Get(id); }
const DRRoadOfTrialTalentStrategy& GetRoadOfTrialTalentGroupLib(int id)
{
    // The id belongs to a row of DRRoadOfTrialTalentStrategy; single talents are read with
    // GetRoadOfTrialTalentLib from a different table.
    return Rows<DRRoadOfTrialTalentStrategy>().Get(id);
}
const DRRoadOfTrialTalentLib& GetRoadOfTrialTalentLib(int id) { return Rows<DRRoadOfTrialTalentLib>().Get(id); }

}
