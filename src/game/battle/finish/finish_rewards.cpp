/*
 * Turns a decided battle into granted items and the texts that describe its end. SettleBattle
 * reads what it needs from the live battle and the tower, then passes the stage and the drops to
 * GrantRewards. That function builds one list, grants it and, in chapter battles of players
 * without adverts, calls GrantDouble, which grants a second round and appends it to the same list.
 * The items returned are thus a record of what the player already has.
 */
#include "game/battle/finish/finish_rewards.h"

#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/population/battle_reward_manager.h"
#include "game/core/engine_names.h"
#include "game/core/enums/items.h"
#include "game/core/enums/states.h"
#include "game/core/queries.h"
#include "game/lobby/mode_rules.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"

#include <algorithm>
#include <utility>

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
    if (list.empty()) return {};

    FinishRewards rewards;
    // Experience in the list can raise the level during Grant, so the level is read on both sides
    // of it: 7 before and 9 after give an UpLevel of 2.
    const int before = The<PlayerManager>().GetPlayerLevel();
    auto& items = rewards.Items = RewardUtility::Grant(std::move(list), reason).OriginUIItemInfos;
    rewards.UpLevel = The<PlayerManager>().GetPlayerLevel() - before;

    // The entry is erased only after Grant, so the experience still counts, and before
    // GrantDouble, so it is not granted twice here.
    const auto experience = std::find_if(
        items.begin(), items.end(), [](const VOUIItemInfo& item) { return item.ID == int(ItemIdEnum::PLAYER_EXP); });
    if (experience != items.end()) items.erase(experience); // the experience bar shows this reward
    rewards.IsFreeAd = mode == BattleModeEnum::CHAPTER && IsAdFree(stage.StageDifficulty);
    if (rewards.IsFreeAd) GrantDouble(stage, items);
    // The sort is stable, so doubles, which stand at the end, stay behind originals of equal
    // quality: 2, 4 and an added 4 become 4, added 4, 2.
    std::stable_sort(items.begin(), items.end(), [](const auto& a, const auto& b) { return a.Quality > b.Quality; });
    return rewards;
}

FinishedBattle SettleBattle(BattleFinishResultEnum result, const VOStageInfo& stage)
{
    const DBService::Transaction payment; // saves the reward and the progress together
    auto& battle = The<BattleManager>();
    FinishedBattle done{stage, battle.CurrentBattleMode(), result};
    const bool isWon = result == BattleFinishResultEnum::MISSION_SUCESS;
    if (!isWon) done.HowClose = battle.Battle().HowClose();
    if (!isWon && result != BattleFinishResultEnum::GIVE_UP) done.WhyLost = battle.Battle().WhyLost();
    const bool isTower = GetModeRules(done.Mode).RewardsDefeat;
    // After a victory on the top layer, the current layer may already belong to the next difficulty.
    auto& tower = The<TrialLandManager>();
    if (isTower) done.Layer = isWon ? tower.GetCurrentPassLayer() : tower.GetCurrentLayer();
    // A defeat outside the tower grants nothing and leaves Rewards empty.
    if (isWon || isTower)
        done.Rewards = GrantRewards(done.Mode, stage, battle.Rewards().GetBattleRewardList(),
                                    isWon ? Format("关卡{0}胜利奖励", stage.StageId)
                                          : Format("试炼之路失败奖励第{0}层", done.Layer));
    if (result != BattleFinishResultEnum::GIVE_UP) battle.Battle().RecordResult();
    if (isTower) tower.FinishReward();
    return done;
}

bool DoublesBillsOnly(const VOStageInfo& stage)
{
    return stage.StageMode == DailyMissionType::NONE && stage.StageDifficulty == StageDifficulty::Normal;
}

// Copies first and appends only after the loop, because growing `items` while walking through it
// would invalidate the iterators. On a normal chapter stage with 100 bills, a gem and 20 VIP
// bills, only the 100 bills come again.
void GrantDouble(const VOStageInfo& stage, std::vector<VOUIItemInfo>& items)
{
    const bool isBillsOnly = DoublesBillsOnly(stage);
    std::vector<VOUIItemInfo> doubled;
    for (const VOUIItemInfo& item : items) {
        const bool isBill = // also checks the type, because the hero Daric has the same id as the bills
            item.Type == UIItemTypeEnum::OtherItem && item.ID == int(ItemIdEnum::Bill);
        if (!item.IsVip && (!isBillsOnly || isBill)) doubled.push_back(item.CopySelf());
    }
    for (VOUIItemInfo& item :
         RewardUtility::Grant(std::move(doubled), Format("关卡{0}双倍奖励", stage.StageId)).OriginUIItemInfos) {
        item.PropSituation = PropSituation::Added;
        items.push_back(std::move(item));
    }
}

}
