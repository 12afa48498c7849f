/*
 * Fills the view of a card pool from its table row, with the cost fixed at one piece of the row's
 * item.
 */
#include "game/save/views/recruit_view.h"

#include "game/data/rows/goods.h"
#include "game/data/tables.h"

namespace game {

VORecruitCardInfo::VORecruitCardInfo(int cardId) : Id(cardId)
{
    const DRRecruitCard& row = GetDRRecruitCard(cardId);
    RecruitGroup = row.RecruitGroup;
    RecruitLevel = row.RecruitLevel;
    RecruitCostItem = VOItemInfo(row.RecruitCost, 1);
    RecruitStart = row.RecruitStart;
    RecruitEnd = row.RecruitEnd;
}

}
