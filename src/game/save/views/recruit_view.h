#pragma once
#include "engine/base/date.h"
#include "game/core/enums/items.h"
#include "game/save/views/item_view.h"
#include "game/save/views/role_view.h"

#include <vector>

// The pools of recruiting and their odds.
namespace game {

struct VORecruitCardInfo {
    int Id = 0, RecruitGroup = 0, RecruitLevel = 0;
    int RecruitFactor = 0, RecruitUnlock = 0; // never filled
    VOItemInfo RecruitCostItem;               // one ticket
    engine::DateTime RecruitStart, RecruitEnd;

    VORecruitCardInfo() = default;
    explicit VORecruitCardInfo(int cardId);
};

struct VORecruitRuleItemInfo {
    ItemTypeEnum ItemType = {};
    float Percent = 0;
};

struct VORecruitRuleRoleInfo {
    int Star = 0; // the tier
    float Percent = 0;
    std::vector<VONewRoleInfo> RoleInfoList;
};

}
