#include "game/run/first_run.h"

#include "engine/app/settings.h"
#include "game/core/engine_names.h"
#include "game/core/enums/teams.h"
#include "game/core/setting_keys.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/role_view.h"

namespace game {

// Each step is saved separately and checks whether it is already done, so an interrupted first start continues at the
// next start.
void PrepareInitData()
{
    auto& settings = The<engine::Settings>();
    auto& heroes = The<NewRoleManager>();
    std::vector<VOUIItemInfo> items;
    std::vector<int> starters;
    const DRGameBasic& basic = GetDRGameBasic();
    // Read all rewards before granting the first one, so that an invalid row grants nothing.
    for (const Reward& reward : ReadRewards(basic, basic.InitialBackpPack)) {
        if (reward.Kind == RoleReward)
            starters.push_back(reward.Id);
        else
            items.push_back(RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(reward.Id, reward.Count)));
    }
    const bool hasHeroes = heroes.GetUnlockRoleInfoCount() > 0 || starters.empty();
    if (settings.Has(Constant::Setting::IsDataInited) && hasHeroes) return;

    const std::string reason = "初始配置发放";
    if (The<ItemManager>().GetAllItemInfo().empty()) std::ignore = RewardUtility::Grant(std::move(items), reason);
    for (const int roleId : starters) {
        if (!heroes.IsRoleUnLock(roleId)) heroes.RewardRoleUnlock(roleId, reason);
        if (!heroes.IsInTeam(roleId, TeamId::Main)) heroes.AddToTeam(roleId, TeamId::Main);
    }
    settings.Set(Constant::Setting::IsDataInited, true);
    settings.Save();
}

}
