#pragma once
#include "engine/base/date.h"
#include "game/core/enums/items.h"
#include "game/save/views/item_view.h"
#include "game/save/views/role_view.h"

#include <vector>

// Card pools of the recruiting page, and their odds.
namespace game {

struct VORecruitCardInfo {
    int Id = 0, RecruitGroup = 0, RecruitLevel = 0;
    int RecruitFactor = 0, RecruitUnlock = 0; // not used, always 0
    VOItemInfo RecruitCostItem;               // the ticket that pays for one card
    engine::DateTime RecruitStart, RecruitEnd;

    VORecruitCardInfo() = default;
    explicit VORecruitCardInfo(int cardId);
};

struct VORecruitRuleItemInfo {
    ItemTypeEnum ItemType = {};
    float Percent = 0;
};

struct VORecruitRuleRoleInfo {
    int Star = 0; // number of stars of the heroes in RoleInfoList
    float Percent = 0;
    std::vector<VONewRoleInfo> RoleInfoList;
};

}
