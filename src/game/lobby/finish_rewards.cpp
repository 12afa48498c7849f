/*
 * Turns the end of a battle into rewards that the player already owns. SettleBattle gathers mode,
 * result and tower layer, lets GrantRewards pay for a victory or a tower defeat, and only then
 * records the result and closes the tower's reward. GrantRewards joins the stage's own list with
 * the drops and gives them in one go; if the adverts are bought off, it calls GrantDouble on the
 * result at once.
 */
#include "game/lobby/finish_rewards.h"

#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/population/battle_reward_manager.h"
#include "game/core/names.h"
#include "game/core/question.h"
#include "game/lobby/mode_rules.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"

#include <algorithm>

namespace game {

FinishedBattle SettleBattle(BattleFinishResultEnum result, const VOStageInfo& stage)
{
    auto& battle = The<BattleManager>();
    FinishedBattle done{stage, battle.CurrentBattleMode(), result};
    const bool isWon = result == BattleFinishResultEnum::MISSION_SUCESS;
    const bool isTower = GetModeRules(done.Mode).DefeatPays;
    auto& tower = The<TrialLandManager>(); // from its top another one may have opened already
    if (isTower) done.Layer = isWon ? tower.GetCurrentPassLayer() : tower.GetCurrentLayer();
    // A defeat or surrender outside the tower skips this, so `Rewards` stays empty and nothing is
    // given.
    if (isWon || isTower)
        done.Rewards = GrantRewards(done.Mode, stage, battle.Battle().Rewards().GetBattleRewardList(),
                                    isWon ? Format("关卡{0}胜利奖励", stage.StageId)
                                          : Format("试炼之路失败奖励第{0}层", done.Layer));
    // Not before: a program that dies in between leaves a street that pays once more, not one that never does.
    if (result != BattleFinishResultEnum::GIVE_UP) battle.Battle().RecordResult();
    if (isTower) {
        if (!isWon) tower.UpdateCheckReConnect(false, false);
        tower.FinishReward(); // the purse is empty now
    }
    return done;
}

FinishRewards GrantRewards(BattleModeEnum mode, const VOStageInfo& stage, const std::vector<VOItemInfo>& drops,
                           const std::string& reason)
{
    const ModeRules& rules = GetModeRules(mode);
    auto list = stage.RewardCommon;
    if (rules.GivesDrops)
        std::transform(drops.begin(), drops.end(), std::back_inserter(list), RewardUtility::VOItemInfoToVOUIItemInfo);
    list = RewardUtility::GetRewardListExceptDuplicate(list);
    // The bonus has to be in the list by now, because Grant below consumes the list.
    The<VipManager>().VipBonus_Reward(list, rules.PrivilegeOf(stage));

    FinishRewards rewards;
    // Read before Grant, which may add experience. A player who goes from level 7 to 9 gets
    // UpLevel 2.
    const int before = The<PlayerManager>().GetPlayerLevel();
    rewards.Items = RewardUtility::Grant(std::move(list), reason).OriginUIItemInfos;
    rewards.UpLevel = The<PlayerManager>().GetPlayerLevel() - before;

    const auto experience = std::find_if(rewards.Items.begin(), rewards.Items.end(), [](const VOUIItemInfo& item) {
        return item.ID == int(ItemIdEnum::PLAYER_EXP);
    });
    // Only the display entry goes; the experience itself was given by Grant above.
    if (experience != rewards.Items.end()) rewards.Items.erase(experience); // the bar shows it
    rewards.IsFreeAd = mode == BattleModeEnum::CHAPTER && OwnsNoAds(stage.StageDifficulty);
    // Runs before the sort, so the doubled items take their place by quality too. As they are
    // appended and the sort is stable, a doubled item stays behind its original of equal quality.
    if (rewards.IsFreeAd) GrantDouble(stage, rewards.Items);
    std::stable_sort(rewards.Items.begin(), rewards.Items.end(),
                     [](const auto& a, const auto& b) { return a.Quality > b.Quality; });
    return rewards;
}

bool DoublesBillsOnly(const VOStageInfo& stage)
{
    return stage.StageMode == DailyMissionType::NONE && stage.StageDifficulty == 1;
}

void GrantDouble(const VOStageInfo& stage, std::vector<VOUIItemInfo>& items)
{
    const bool isBillsOnly = DoublesBillsOnly(stage);
    // A separate list, because adding to `items` while the loop walks through it would invalidate
    // the loop's iterators.
    std::vector<VOUIItemInfo> doubled;
    for (const VOUIItemInfo& item : items) {
        // Items from the VIP bonus are not doubled. On a normal chapter stage with 100 bills and a
        // weapon, only the bills are copied; elsewhere both are.
        if (!item.IsVip && (!isBillsOnly || item.ID == int(ItemIdEnum::Bill))) doubled.push_back(item.CopySelf());
    }
    for (VOUIItemInfo& item :
         RewardUtility::Grant(std::move(doubled), Format("关卡{0}双倍奖励", stage.StageId)).OriginUIItemInfos) {
        item.PropSituation = 3;
        items.push_back(std::move(item));
    }
}

}
