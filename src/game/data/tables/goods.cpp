/*
 * Looks up table rows for goods, gifts, recruits and relics, and adds the selections that a plain
 * key search cannot make. Searches that call Need, or pass their list through RequireRows, raise
 * an error naming the keys if nothing matches; the other lists may come back empty. The card pool
 * and the highest relic talent are both the last suitable row, so these two depend on the order of
 * rows in their tables. Nothing here changes a row or keeps state between calls.
 */
#include "game/data/rows/goods.h"
#include "game/core/exact_share.h"
#include "game/data/rows/relics.h"
#include "game/data/tables.h"
#include "game/data/tables/require_rows.h"

namespace game {

const DRItem& GetDRItem(int id) { return Rows<DRItem>().Get(id); }
int GetItemTransformDiamond(int id, int num) { return ShareOf(GetDRItem(id).TransformDiamond, num); }
// Multiplies as float and then cuts off the fraction, so large products lose exactness: a float
// holds whole numbers exactly only up to 16,777,216.
int GetItemTransformStarDust(int id, int num) { return int(float(GetDRItem(id).TransformStarDust) * float(num)); }

const DRRechargeLib& GetDRRechargeLib(int id) { return Rows<DRRechargeLib>().Get(id); }
RowList<DRRechargeLib> GetDRRechargeLibByType(GoodsKind kind)
{
    return Rows<DRRechargeLib>().Where<&DRRechargeLib::RechargeType>(kind);
}
RowList<DRRechargeLib> GetAllDRRechargeLib() { return Rows<DRRechargeLib>().All(); }
const DRGiftReward& GetDRGiftReward(int id) { return Rows<DRGiftReward>().Get(id); }
RowList<DRGiftReward> GetAllDRGiftReward() { return Rows<DRGiftReward>().All(); }

// Finds gifts with at least one condition that starts with the given numbers. For {3, 10}, the
// conditions {3, 10} and {3, 10, 5} fit, but {3} and {10, 3} do not. A gift is added once even if
// several of its conditions fit, and the result may be empty.
static RowVector<DRGiftReward> GiftsFor(const Ints& beginning)
{
    const auto fits = [&](const Ints& condition) {
        // The size check must come first, because std::equal reads as many numbers from the
        // condition as `beginning` has.
        return condition.size() >= beginning.size() &&
               std::equal(beginning.begin(), beginning.end(), condition.begin());
    };
    RowVector<DRGiftReward> rows;
    for (const auto* row : GetAllDRGiftReward()) {
        if (std::any_of(row->Condition.begin(), row->Condition.end(), fits)) rows.push_back(row);
    }
    return rows;
}
RowVector<DRGiftReward> GetDRGiftRewardForCondition(int roleId, int level) { return GiftsFor({roleId, level}); }
RowVector<DRGiftReward> GetDRGiftRewardForCondition(int battleId, int result, int times)
{
    return GiftsFor({battleId, result, times});
}
const DRAdsReward& GetDRAdsReward(int boxId) { return Rows<DRAdsReward>().Get(boxId); }

const DRRecruitCard& GetDRRecruitCard(int id) { return Rows<DRRecruitCard>().Get(id); }
const DRRecruitCard& GetDRRecruitCard(int recruitGroup, int recruitLevel)
{
    return Rows<DRRecruitCard>().Need<&DRRecruitCard::RecruitGroup, &DRRecruitCard::RecruitLevel>(
        "招募卡池表.xlsx中找不到recruitGroup={0},recruitLevel={1}的数据！", recruitGroup, recruitLevel);
}
RowList<DRRecruitCard> GetDRRecruitCardByGroup(int cardGroup)
{
    return RequireRows(Rows<DRRecruitCard>().Where<&DRRecruitCard::RecruitGroup>(cardGroup),
                       "招募卡池表.xlsx中找不到RecruitGroup={0}的数据！", cardGroup);
}
RowList<DRRecruitCard> GetAllDRRecruitCard() { return Rows<DRRecruitCard>().All(); }
const DRRecruitLib& GetDRRecruitLib(int id) { return Rows<DRRecruitLib>().Get(id); }
const DRCardPool& GetDrCardPool(int group, int playerLevel)
{
    // Each suitable row replaces the one before it. With unlock levels 1, 10 and 20 in this order,
    // player level 15 ends at the row for 10. The rows of a group must therefore be in ascending
    // order of CardRewardUnlock for the highest reached pool to win.
    const DRCardPool* reached = nullptr;
    for (const auto* row : Rows<DRCardPool>().Where<&DRCardPool::CardRewardGroup>(group)) {
        if (row->CardRewardUnlock <= playerLevel) reached = row;
    }
    // Reached if the group has no rows, and also if the player's level is below every unlock level
    // in it.
    if (!reached) engine::Fail("卡池表.xlsx中{0}组卡池找不到玩家等级为{1}级的数据！", group, playerLevel);
    return *reached;
}

const DRRelicStarLevelLib& GetDRRelicStarLevelLibById(int id) { return Rows<DRRelicStarLevelLib>().Get(id); }
RowList<DRRelicStarLevelLib> GetAllDRRelicStarLevelLib() { return Rows<DRRelicStarLevelLib>().All(); }
const DRRelicGridLib& GetRelicGridLibById(int id) { return Rows<DRRelicGridLib>().Get(id); }
RowList<DRRelicGridLib> GetAllRelicGridLib() { return Rows<DRRelicGridLib>().All(); }
const DRRelicBoxLevelLib& GetRelicBoxLevelLibById(int id) { return Rows<DRRelicBoxLevelLib>().Get(id); }
const DRRelicBoxLevelLib* GetRelicBoxLevelLibByLevel(int level)
{
    // The result is a pointer, so callers must handle a level without a row.
    return Rows<DRRelicBoxLevelLib>().Find<&DRRelicBoxLevelLib::RelicChestlevel>(level);
}
RowList<DRRelicBoxLevelLib> GetAllRelicBoxLevelLib() { return Rows<DRRelicBoxLevelLib>().All(); }
const DRRelicTalentLib& GetRelicTalentLibById(int id) { return Rows<DRRelicTalentLib>().Get(id); }
RowList<DRRelicTalentLib> GetRelicTalentLibByType(RelicTalentTypeEnum type)
{
    return RequireRows(Rows<DRRelicTalentLib>().Where<&DRRelicTalentLib::Talenttype>(type),
                       "遗物天赋库表.xlsx 中没有找到 type= {0}的数据! 请检查", type);
}
const DRRelicTalentLib& GetHighestRelicTalentLibByType(RelicTalentTypeEnum type)
{
    // Takes the last row of this type, which is the highest only while the table lists the talents
    // in ascending order. The called function rejects an empty list, so back() has a row to
    // return.
    return *GetRelicTalentLibByType(type).back();
}

}
