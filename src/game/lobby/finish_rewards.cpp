#include "game/lobby/finish_rewards.h"

#include "game/core/names.h"
#include "game/core/question.h"
#include "game/lobby/mode_rules.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/views/stage_view.h"

#include <algorithm>

namespace game {

FinishRewards GrantRewards(BattleModeEnum mode, const VOStageInfo& stage, const std::vector<VOItemInfo>& drops,
                           const std::string& reason)
{
    const ModeRules& rules = GetModeRules(mode);
    auto list = stage.RewardCommon;
    if (rules.GivesDrops)
        std::transform(drops.begin(), drops.end(), std::back_inserter(list), RewardUtility::VOItemInfoToVOUIItemInfo);
    list = RewardUtility::GetRewardListExceptDuplicate(list);
    The<VipManager>().VipBonus_Reward(list, rules.PrivilegeOf(stage));

    FinishRewards rewards;
    const int before = The<PlayerManager>().GetPlayerLevel();
    rewards.Items = RewardUtility::Grant(std::move(list), reason).OriginUIItemInfos;
    rewards.UpLevel = The<PlayerManager>().GetPlayerLevel() - before;

    const auto experience = std::find_if(rewards.Items.begin(), rewards.Items.end(), [](const VOUIItemInfo& item) {
        return item.ID == int(ItemIdEnum::PLAYER_EXP);
    });
    if (experience != rewards.Items.end()) rewards.Items.erase(experience); // the bar shows it
    rewards.IsFreeAd = mode == BattleModeEnum::CHAPTER && OwnsNoAds(stage.StageDifficulty);
    if (rewards.IsFreeAd) GrantDouble(stage, rewards.Items);
    std::stable_sort(rewards.Items.begin(), rewards.Items.end(),
                     [](const auto& a, const auto& b) { return a.Quality > b.Quality; });
    return rewards;
}

void GrantDouble(const VOStageInfo& stage, std::vector<VOUIItemInfo>& items)
{
    const bool isBillsOnly = stage.StageMode == DailyMissionType::NONE && stage.StageDifficulty == 1;
    std::vector<VOUIItemInfo> doubled;
    for (const VOUIItemInfo& item : items) {
        if (!item.IsVip && (!isBillsOnly || item.ID == int(ItemIdEnum::Bill))) doubled.push_back(item.CopySelf());
    }
    for (VOUIItemInfo& item :
         RewardUtility::Grant(std::move(doubled), Format("关卡{0}双倍奖励", stage.StageId)).OriginUIItemInfos) {
        item.PropSituation = 3;
        items.push_back(std::move(item));
    }
}

}
