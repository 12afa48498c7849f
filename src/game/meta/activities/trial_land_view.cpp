/*
 * Turns the saved tower progress and the table rows into plain values that the pages can show
 * without further lookups. The constructors do the work once: they translate row ids into layer
 * numbers, compare these with the layers the player has reached, and derive a status or a progress
 * value. The results are snapshots, so a page needs a new object after the save changes. Daily
 * rewards are measured against CurrentPassLayer, but help rewards against HighestLayer.
 */
#include "game/meta/activities/trial_land_view.h"

#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/core/enums/items.h"
#include "game/core/enums/states.h"
#include "game/core/exact_share.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/trial.h"
#include "game/data/tables.h"
#include "game/meta/mall/mall_events.h"
#include "game/save/views/reward_rows.h"
#include "game/save/views/stage_view.h"

#include <algorithm>

namespace game {

namespace {

// ClimbthetowerLayers holds the id of a layer's row, not the layer number, so it must be resolved
// before it is compared with saved layers.
int LayerOf(const DRTrialLandRewardLib& row) { return GetTrialLandLibById(row.ClimbthetowerLayers).PushTowerlayers; }
int TopLayer(int difficulty)
{
    const auto layers = GetTrialLandLibByDiff(difficulty);
    if (layers.empty()) engine::Fail("difficulty {0} of the tower has no layers", difficulty);
    // Takes the last row as the top, which relies on the rows being in ascending order of layer.
    return layers.back()->PushTowerlayers;
}
float DisplayedValue(const DRRoadOfTrialTalentLib& row)
{
    // Percentages are stored in tenths: a stored 150 is shown as 15, while other value types stay
    // 150.
    return row.TalentValueType == DRRoadOfTrialTalentLib::Percentage ? row.Talentvalue / 10 : row.Talentvalue;
}

}

VOTrialLandInfo::VOTrialLandInfo(const DBTrialLandInfo& saved, int totalChallenges, int dailyId)
    : DailyID(dailyId), CurrentLayer(saved.Run.CurrentLayer), TotalLayer(TopLayer(saved.CurrentDiff)),
      CurrentChallengeNumber(saved.ChallengeNum), TotalChallengeNumber(totalChallenges), Pass(saved.IsPass),
      ShopData(GetTrialLandShop())
{
    // Looks for the layer right after the top one of this difficulty, such as 31 after 30. If
    // there is none, or the tower is not passed, NextLayerUnlockStage stays empty.
    const DRBattleBaseRoadOfTrial* next = Pass ? GetTrialLandLibByLayer(TotalLayer + 1) : nullptr;
    if (!next) return;
    const VOStageInfo stage(next->Difficultyunlocked, 0);
    NextLayerUnlockStage = stage.StageTitle + " " + stage.StageName;
    if (stage.StageDifficulty == StageDifficulty::Hard)
        NextLayerUnlockStage = engine::Text("text_main_btn_Difficulty") + " " + NextLayerUnlockStage;
}

// ---- Rewards

VOTrialLandDailyRewardItemInfo::VOTrialLandDailyRewardItemInfo(const DRTrialLandRewardLib& row,
                                                               const DBTrialLandInfo& saved)
    : Id(row.Id), Layer(LayerOf(row)), GiftIconId(row.IconID),
      RewardInfo(RewardUtility::ParseRewardCells(row, row.Climbthetoweraward))
{
    const bool isTaken = Contains(saved.ReceiveDailyRewardInfo, Id);
    // The layer is checked first, so a reward above CurrentPassLayer counts as NotReached even if
    // its id is in the list of taken rewards.
    Status = saved.CurrentPassLayer < Layer ? NotReached : isTaken ? Taken : Ready;
}

VOTrialLandDailyRewardInfo::VOTrialLandDailyRewardInfo(const std::vector<const DRTrialLandRewardLib*>& rows,
                                                       const DBTrialLandInfo& saved)
    : CurrentLayer(saved.CurrentPassLayer)
{
    for (const DRTrialLandRewardLib* row : rows) {
        const auto& reward = DailyReward.emplace_back(*row, saved);
        // Overwritten by each row, so the last row decides. It is the highest layer only if the
        // rows come in ascending order; with no rows it stays 0.
        TotalLayer = reward.Layer;
        HasReward |= reward.Status == VOTrialLandDailyRewardItemInfo::Ready;
    }
}

VOTrialLandHelpRewardItemInfo::VOTrialLandHelpRewardItemInfo(const DRTrialLandRewardLib& row,
                                                             const DBTrialLandInfo& saved)
    : Id(row.Id), Layer(LayerOf(row)), OriginalPrice(row.Originalpricediamonds),
      CurrentPrice(row.Currentpricediamonds), Reward(RewardUtility::ParseRewardCells(row, row.Climbthetoweraward))
{
    const int* bought = saved.BuyHelpRewardInfo.Find(Id);
    // A reward without an entry has not been bought yet. With 3 purchases allowed and 1 made, 2
    // remain; the lower limit of 0 covers a table value that drops below the saved count.
    Remaining = std::max(row.Purchases - (bought ? *bought : 0), 0);
    RewardStatus = saved.HighestLayer < Layer ? NotReached : Remaining == 0 ? SoldOut : ForSale;
}

VOTrialLandHelpRewardInfo::VOTrialLandHelpRewardInfo(const DBTrialLandInfo& saved)
    : HighestLayer(saved.HighestLayer), TotalLayer(TopLayer(saved.CurrentDiff))
{
    for (const DRTrialLandRewardLib* row : GetDRTrialLandRewardLibByType(2)) Rewards.emplace_back(*row, saved);
    const auto next = std::find_if(Rewards.begin(), Rewards.end(), [](const VOTrialLandHelpRewardItemInfo& reward) {
        return reward.RewardStatus == reward.NotReached;
    });
    // Counts the milestones before the first unreached one. With milestones at layers 10, 20 and
    // 30 and HighestLayer 25, this gives 2, and the part below adds (25 - 20) / (30 - 20), which
    // makes 2.5.
    Progress = float(next - Rewards.begin());
    // Before the first milestone Progress stays 0, and past the last it equals the number of
    // milestones. Otherwise the previous milestone is reached and the next is not, so the divisor
    // below is above zero.
    if (next == Rewards.begin() || next == Rewards.end()) return;
    const int last = next[-1].Layer;
    Progress += float(HighestLayer - last) / float(next->Layer - last);
}

// ---- Choices between layers

VOTrialLandMonsterSelectInfo::VOTrialLandMonsterSelectInfo(const DRRoadOfTrialStrategy& row, float attackAddition)
    : MonsterId(CommonUtility::GetWeightID(row.MonsterConfiguration)), MonsterDifficulty(row.Monsterdifficulty),
      Reward(ItemIdEnum::Gold, row.Integral), AttackValue(ShareOf(attackAddition, row.CombatPower))
{
    // Uses the id already chosen in the initializer list, so the enemies shown belong to the same
    // group as MonsterId. Each entry must hold the enemy's id and then its count.
    for (const Ints& monster : GetRoadOfTrialEnemyLib(MonsterId).MonsterInfo)
        Monsters.push_back({monster.at(0), monster.at(1)});
}

VOTalentSelectCardInfo::VOTalentSelectCardInfo(const DRRoadOfTrialTalentLib& row)
    : TalentId(row.Id), TalentIconId(row.TalentIcon), TalentRoleId(row.TalentRole), TalentQuality(row.Talentquality),
      TalentAddition(DisplayedValue(row)), Double(row.Doubletalent)
{}

void VOTrialLandPauseInfo::AddTalent(const DRRoadOfTrialTalentLib& row, int number)
{
    // Addition is the value of one pick and is not multiplied by number. It goes through
    // DisplayedValue like the selection cards, so both pages show the same figure.
    TalentList.push_back({row.Id, row.TalentIcon, row.Talentquality, number, DisplayedValue(row)});
}

}
