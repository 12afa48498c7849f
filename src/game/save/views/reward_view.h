#pragma once
#include "game/save/views/item_view.h"

#include <memory>

namespace game {

struct DBRewardInfo;
struct VONewRoleInfo;

// A reward: an item or a hero.
struct VORewardInfo {
    int RewardType = 0; // values: see RewardKind
    bool IsDouble = false;
    VOItemInfo ItemInfo; // Id 0: no item
    std::shared_ptr<VONewRoleInfo> RoleInfo;

    VORewardInfo() = default;
    explicit VORewardInfo(const DBRewardInfo& saved);
    explicit VORewardInfo(VOItemInfo item);
    explicit VORewardInfo(VONewRoleInfo role);
    VORewardInfo CopySelf() const; // copies the item but not the hero
};

}
