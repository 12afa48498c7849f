#include "game/core/first_run.h"

#include "engine/app/settings.h"
#include "game/core/constants.h"
#include "game/core/names.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/role_view.h"

namespace game {

void PrepareInitData()
{
    auto& settings = The<engine::Settings>();
    auto& heroes = The<NewRoleManager>();
    // Read whole before the flag, so that a broken table costs nothing.
    const auto rewards = RewardUtility::ParseRewardInfo(GetDRGameBasic().InitialBackpPack);
    const bool hasHeroes =
        std::any_of(rewards.begin(), rewards.end(), [](const auto& one) { return one.RewardType == 2; });
    // With the flag but without anybody to fight, the first start was cut off.
    if (settings.Has(Constant::Setting::IsDataInited) && (heroes.GetUnlockRoleInfoCount() > 0 || !hasHeroes)) return;
    settings.Set(Constant::Setting::IsDataInited, true);
    settings.Save();
    RewardUtility::Grant(RewardUtility::VORewardInfoListToVOUIItemInfoList(rewards), "初始背包");
    for (const VORewardInfo& reward : rewards) {
        if (reward.RewardType == 2) heroes.AddToTeam(reward.RoleInfo->RoleId, 0);
    }
}

}
