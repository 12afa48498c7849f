#pragma once
#include "game/save/views/item_view.h"

#include <memory>

namespace game {

struct DBRewardInfo;
struct VONewRoleInfo;

// One reward: an item or a hero.
struct VORewardInfo {
    int RewardType = 0; // a RewardKind
    bool IsDouble = false;
    VOItemInfo ItemInfo; // Id 0: none
    std::shared_ptr<VONewRoleInfo> RoleInfo;

    VORewardInfo() = default;
    explicit VORewardInfo(const DBRewardInfo& saved);
    explicit VORewardInfo(VOItemInfo item);
    explicit VORewardInfo(VONewRoleInfo role);
    VORewardInfo CopySelf() const; // without a hero
};

}
