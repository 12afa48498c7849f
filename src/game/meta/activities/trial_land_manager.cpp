/*
 * Keeps the saved state of the tower and moves it through days, runs and difficulties. One saved
 * record holds the current run with its unpaid gold, the counters of the day and the difficulty.
 * During a battle, UpdateDbData and SetPass advance the run; afterwards its gold is granted and
 * FinishReward resets the run through EndRun. BeginDay settles the old day before it clears the
 * counters. Gold that stays in the run counts as unpaid, so whoever grants it must also reset it.
 */
#include "game/meta/activities/trial_land_manager.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "engine/base/random.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/queries.h"
#include "game/core/common_utility.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/battles.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/trial.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_events.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/go_to.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/role_talent_manager.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

// ---- Days and difficulties

TrialLandManager::TrialLandManager() : SavedFeature(Constant::DBModule::TrialLand) {}

// Fits the save to the tables of this release. If the tables end at difficulty 5 and the save says
// 7, the player continues at 5 and 7 is remembered. A difficulty without rows is replaced by that
// of the current layer, or by 1 if that layer has no row either.
void TrialLandManager::OnLoaded()
{
    const DRBattleBaseRoadOfTrial* layer = GetCurrentTrialInfo();
    // Relies on the last row having the highest difficulty.
    const int highest = GetAllTrialLandLib().back()->PushTowerdifficulty;
    m_NewerDifficulty = SavedTower().CurrentDiff > highest ? SavedTower().CurrentDiff : 0;
    if (m_NewerDifficulty > 0)
        SavedTower().CurrentDiff = highest;
    else if (GetTrialLandLibByDiff(SavedTower().CurrentDiff).empty())
        SavedTower().CurrentDiff = layer ? layer->PushTowerdifficulty : 1;
    if (!layer)
        LogOnce(engine::Level::Warning, "tower layer {0} is saved but missing in the tables, ending the run",
                GetCurrentLayer());
    // A layer outside the current difficulty cannot be continued, so the run goes back to the
    // first layer. Its gold is carried over and can still be paid.
    if (!layer || layer->PushTowerdifficulty != SavedTower().CurrentDiff) EndRun(SavedTower().Run.RewardNum);
    OpenNextDifficulty();
}

// Puts the remembered difficulty back into the data to be saved, so that playing with older tables
// does not lower the player's progress for good.
void TrialLandManager::AddUnknown(TrialLandSave& saved) const
{
    if (m_NewerDifficulty > 0) saved.TrialLandInfo.CurrentDiff = m_NewerDifficulty;
}

void TrialLandManager::Subscribe()
{
    // Not called after each load, because it grants rewards: a cloud restore can load the tower before the items.
    BeginDay();
    // Passing a stage can remove the last obstacle to the next difficulty. OpenNextDifficulty does
    // not save, so this happens here, and only if something has changed.
    m_Scope.On<DBChapterStagePassEvent>([this](const DBChapterStagePassEvent& event) {
        if (event.ResponseResult == DBResponseResultEnum::SUCCESS && OpenNextDifficulty()) Save();
    });
    // Adds one condition to each dot: while the function is locked, the dot stays dark and its own
    // check is not even run.
    const auto dot = [](int node, auto isLit) {
        The<RedTags>().Check(node, [isLit] { return IsUnlocked(Function::TrialLandShop) && isLit(); });
    };
    dot(RedDots::TrialLandRewardReady, [this] { return DailyRewardRedTag(); });
    dot(RedDots::TrialLandHelpReady, [this] { return HelpRewardRedTag(); });
    dot(RedDots::TrialLandChallengeLeft, [this] { return HasChalleng(); });
    CanResumeTower.SetHandler(m_Scope, [this] { return IsReConnectBattle(); });
    TrialDifficultyId.SetHandler(m_Scope, [this] {
        const DRBattleBaseRoadOfTrial* layer = GetCurrentTrialInfo();
        return layer ? layer->DifficultyId : 0;
    });
}

// Settles the old day, then sets up the new one. What is due must be gathered first, because the
// steps after the payment erase both the gold and the list of collected rewards.
bool TrialLandManager::BeginDay()
{
    DBTrialLandInfo& tower = SavedTower();
    if (!StartNewDay(tower.NextRefreshTime)) return false;
    // Stays open until the method returns, so the grant, the reset and the save belong to one
    // transaction.
    const DBService::Transaction payment;
    auto due = TakeDailyRewards();
    if (const auto gold = GetRewardInfo()) due.push_back(*gold);
    if (!due.empty()) {
        auto popup = RewardUtility::Grant(std::move(due), "试炼之地每日奖励");
        popup.Title = engine::Text("text_trial_left");
        ShowGetRewardInLobby(std::move(popup));
    }
    // Passes 0 because the gold was granted above; keeping it would pay it a second time.
    EndRun(0);
    tower.ChallengeNum = 0;
    tower.ReceiveDailyRewardInfo.clear();
    // Marks rewards of lower difficulties as collected, because they are no longer available.
    for (const DRTrialLandRewardLib* row : engine::Rows<DRTrialLandRewardLib>().All())
        if (row->PushTowerdifficulty < tower.CurrentDiff) tower.ReceiveDailyRewardInfo.push_back(row->Id);
    // Needs the layer that EndRun has just set. For a difficulty that starts at layer 31, the day
    // begins with 30 as passed; for the first difficulty, starting at 1, it begins with 0.
    tower.CurrentPassLayer = tower.Run.CurrentLayer - 1;
    Save();
    return true;
}

// Waits until a battle in the tower is over, because BeginDay would reset the run being played.
// Gold of a run that can still be resumed is left alone until the player resumes or refuses it.
void TrialLandManager::Tick()
{
    if (The<BattleManager>().IsInBattle(BattleModeEnum::ROADOFTRIAL)) return;
    if (BeginDay()) Fire(DBTrialLandRefreshEvent{});
    // Pays the gold of the last run if the game exited before paying it.
    if (!IsReConnectBattle() && GetRewardInfo()) ShowGetRewardInLobby(PayRun());
}

// Moves on only if the top layer is cleared, a next difficulty exists and its required stage is
// passed. If only the stage is missing, IsPass stays true and a later call can succeed. Saving is
// left to the caller.
bool TrialLandManager::OpenNextDifficulty()
{
    DBTrialLandInfo& tower = SavedTower();
    const auto layers = GetTrialLandLibByDiff(tower.CurrentDiff + 1);
    if (!tower.IsPass || layers.empty() || !The<ChapterManager>().IsStagePassed(layers.front()->Difficultyunlocked))
        return false;
    tower.IsPass = false;
    tower.CurrentDiff = layers.front()->PushTowerdifficulty;
    // Must follow the change of difficulty, because EndRun takes the first layer from it. The gold
    // earned so far moves along.
    EndRun(tower.Run.RewardNum);
    return true;
}

const DRBattleBaseRoadOfTrial* TrialLandManager::GetCurrentTrialInfo() const
{
    return GetTrialLandLibByLayer(GetCurrentLayer());
}

int TrialLandManager::GetCurrentLayerId() const
{
    const DRBattleBaseRoadOfTrial* layer = GetCurrentTrialInfo();
    return layer ? layer->Id : 0;
}

bool TrialLandManager::IsTopLayer() const
{
    const auto layers = GetTrialLandLibByDiff(SavedTower().CurrentDiff);
    // Relies on the rows being sorted by layer. A difficulty without rows counts as finished, so
    // no run climbs on into missing rows.
    return layers.empty() || GetCurrentLayer() >= layers.back()->PushTowerlayers;
}

int TrialLandManager::GetSweepChalleng() const
{
    const int runs = GetDRDailyMissionBase(DailyMissionManager::TrialLand).DailyChallengeTimes;
    // Subtracts the started runs from the daily number including the VIP bonus: 3 runs with 1
    // started leave 2.
    return The<VipManager>().VipBonus_Count(runs, DailyMissionType::ROADOFTRIAL) - SavedTower().ChallengeNum;
}

int TrialLandManager::GetChallengeNum() const
{
    // Once the refresh time has passed, the saved count belongs to the old day until BeginDay
    // clears it, which a battle in the tower can delay.
    return The<engine::Calendar>().IsPast(SavedTower().NextRefreshTime) ? 0 : SavedTower().ChallengeNum;
}

// ---- Runs

void TrialLandManager::EndRun(int gold)
{
    const auto layers = GetTrialLandLibByDiff(SavedTower().CurrentDiff);
    // Replaces the whole run, so the resume flag and the recorded heroes and talents return to
    // their defaults. Pays nothing: the gold passed in remains due. Layer 1 is the fallback if the
    // difficulty has no rows.
    SavedTower().Run = {.CurrentLayer = layers.empty() ? 1 : layers.front()->PushTowerlayers, .RewardNum = gold};
}

void TrialLandManager::ReSetLayer()
{
    // Keeps gold that has not been paid yet, so starting again does not lose it.
    if (!IsReConnectBattle()) EndRun(SavedTower().Run.RewardNum);
}

// Rebuilds both lists from scratch, so they describe this moment and hold no entries from an
// earlier layer. Fallen heroes are left out, because only living ones are listed.
void TrialLandManager::UpdateTalentAndRoleInfo()
{
    DBTrialRun& run = SavedTower().Run;
    run.IsCanReconnect = true;
    run.TalentInfoList.clear();
    for (const auto& [id, talent] : The<RoleTalentManager>().GetTalentIdLibs())
        run.TalentInfoList.push_back({id, talent.Number, talent.RoleId});
    run.RoleInfoList.clear();
    for (const RoleBase* role : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) {
        const game::RoleData& data = role->GetRoleData();
        run.RoleInfoList.push_back({role->VORoleInfo().RoleId, data.Hp(), data.MaxHp()});
    }
}

void TrialLandManager::UpdateCheckReConnect(bool isCanReconnect)
{
    DBTrialRun& run = SavedTower().Run;
    run.IsCanReconnect = isCanReconnect;
    // Turning the flag off also drops the recorded team. Turning it on leaves the lists as they
    // are.
    if (!isCanReconnect) {
        run.RoleInfoList.clear();
        run.TalentInfoList.clear();
    }
}

void TrialLandManager::UpdateChalleng()
{
    if (!HasChalleng()) return;
    // Raises the count before firing, so the first run of the day reports 1.
    Fire(TrialRoadChallengeEvent{++SavedTower().ChallengeNum});
}

// Clearing layer 4 with `layers` 2 and `gold` 50 records 4 as passed, continues at layer 6, adds
// 50 gold and reports 4 in the event. With 0, the clear and the gold count but the layer stays; a
// negative number changes nothing.
void TrialLandManager::UpdateDbData(int layers, int gold)
{
    if (layers < 0) return;
    DBTrialLandInfo& tower = SavedTower();
    const int cleared = tower.Run.CurrentLayer;
    // A second run on the same day starts lower again, so the maximum keeps the best result.
    tower.CurrentPassLayer = std::max(tower.CurrentPassLayer, cleared);
    tower.HighestLayer = std::max(tower.HighestLayer, cleared);
    tower.Run.CurrentLayer += layers;
    tower.Run.RewardNum += gold;
    Fire(TrialRoadLayerEvent{cleared});
}

void TrialLandManager::SetPass()
{
    DBTrialLandInfo& tower = SavedTower();
    tower.CurrentPassLayer = tower.Run.CurrentLayer;
    tower.HighestLayer = std::max(tower.HighestLayer, tower.CurrentPassLayer); // a newer release may have more layers
    // True only if the tables have a layer above this one, which means there is a further
    // difficulty to open.
    tower.IsPass = GetTrialLandLibByLayer(tower.Run.CurrentLayer + 1) != nullptr;
    // If the next difficulty opens, the run already stands on its first layer afterwards, with the
    // gold kept. Otherwise it stays on the top layer.
    OpenNextDifficulty();
    Save();
}

// ---- Choices between layers

// Returns the talents that the team does not have yet and that at least one of its heroes can use.
static std::vector<const DRRoadOfTrialTalentLib*> ExcludeTalent(const Ints& ids)
{
    std::vector<const DRRoadOfTrialTalentLib*> talents;
    for (const int id : ids) {
        const DRRoadOfTrialTalentLib& talent = GetRoadOfTrialTalentLib(id);
        if (The<RoleTalentManager>().HasTalentById(id)) continue;
        // Roles up to RandomHero need no particular hero. Higher values name one, who must be in
        // the battle; the order of the enum matters here.
        if (talent.TalentRole <= TalentRole::RandomHero || The<BattleManager>().HasRole(talent.TalentRole))
            talents.push_back(&talent);
    }
    return talents;
}

// Draws without repetition. With `number` 3 and `rareNumber` 1, the first talent comes from the
// rare pool, each with the same chance, and the other two are drawn by weight from either pool. If
// the rare pool is empty, the ordinary one fills its places.
std::optional<VOTalentSelectInfo> TrialLandManager::ExtractTalentInfo(int number, int rareNumber)
{
    const DRBattleBaseRoadOfTrial* layer = GetCurrentTrialInfo();
    if (!layer || layer->PushTowertalent < 1) return {};
    const DRRoadOfTrialTalentStrategy& pool = GetRoadOfTrialTalentGroupLib(layer->PushTowertalent);
    auto rare = ExcludeTalent(pool.Talentrare), ordinary = ExcludeTalent(pool.Talentordinary);
    VOTalentSelectInfo choice{layer->Talentrefresh, layer->DoubletalentWay, {}};
    // Offers fewer than `number` talents if no more are left.
    while (int(choice.TalentList.size()) < number && !(rare.empty() && ordinary.empty())) {
        const DRRoadOfTrialTalentLib* talent = nullptr;
        if (int(choice.TalentList.size()) < rareNumber && !rare.empty()) {
            talent = rare[size_t(The<engine::Random>().Int(0, int(rare.size())))];
        } else {
            // Index 0 of the pool's weights stands for ordinary, anything else for rare.
            const bool isOrdinary = CommonUtility::GetRandomIndexByWeight(pool.TalentWeights) == 0;
            // Falls back to the other pool if the drawn one is empty. The loop condition ensures
            // that at least one has talents, so the list is not empty.
            const auto& list = rare.empty() || (isOrdinary && !ordinary.empty()) ? ordinary : rare;
            Ints weights;
            for (const auto* one : list) weights.push_back(one->TalentWeights);
            // The weights were added in the order of the list, so the drawn index fits both.
            talent = list[size_t(CommonUtility::GetRandomIndexByWeight(weights))];
        }
        choice.TalentList.emplace_back(*talent);
        // Removes the talent from both pools, because an id may be listed in both and would
        // otherwise be offered twice. The pointer leads to the table row and stays valid.
        std::erase(rare, talent);
        std::erase(ordinary, talent);
    }
    return choice;
}

std::vector<VOTrialLandMonsterSelectInfo> TrialLandManager::GetVOTrialLandMonsterSelelctInfo() const
{
    std::vector<VOTrialLandMonsterSelectInfo> groups;
    const DRBattleBaseRoadOfTrial* layer = GetCurrentTrialInfo();
    if (!layer) return groups;
    for (const int id : layer->PushTowermonstergroup)
        groups.emplace_back(GetRoadOfTrialStrategy(id), layer->CombatPowerAdd);
    return groups;
}

// ---- Gold and rewards

void TrialLandManager::RefuseReConnect()
{
    // Counts the abandoned run as one of today's runs. If a new day has begun, the run has already ended and is not
    // counted.
    if (IsReConnectBattle()) UpdateChalleng();
    // PayRun also ends the run. Without gold, FinishReward below must do so, or the run would
    // still count as resumable.
    if (GetRewardInfo()) return ShowGetReward(PayRun());
    FinishReward();
}

CommonGetRewardFormData TrialLandManager::PayRun()
{
    // Joins the payment and the reset of the run. If they were stored separately, an exit between
    // them could leave paid gold marked as due.
    const DBService::Transaction payment;
    // The amount must be read before FinishReward sets it to 0.
    auto paid = RewardUtility::Grant({GetRewardInfoNotNull()}, "试炼之路通关");
    FinishReward();
    return paid;
}

VOUIItemInfo TrialLandManager::GetRewardInfoNotNull() const
{
    return RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(ItemIdEnum::Gold, SavedTower().Run.RewardNum));
}

std::optional<VOUIItemInfo> TrialLandManager::GetRewardInfo() const
{
    if (SavedTower().Run.RewardNum < 1) return {};
    return GetRewardInfoNotNull();
}

void TrialLandManager::FinishReward()
{
    EndRun(0);
    Save();
}

VOTrialLandInfo TrialLandManager::GetVOTrialLandInfo() const
{
    // Adding the started runs back to the remaining ones gives the total for the day: 2 left and 1
    // started make 3.
    return {SavedTower(), GetSweepChalleng() + SavedTower().ChallengeNum, DailyMissionManager::TrialLand};
}

// Includes rewards of the previous difficulty that are ready but not collected: the next difficulty can start right
// after the top layer.
VOTrialLandDailyRewardInfo TrialLandManager::GetTrialLandDailyRewardInfo() const
{
    std::vector<const DRTrialLandRewardLib*> rows;
    for (const DRTrialLandRewardLib* row : GetDRTrialLandRewardLibByType(1)) {
        const int difficulty = row->PushTowerdifficulty, current = SavedTower().CurrentDiff;
        if (difficulty == current ||
            (difficulty < current &&
             VOTrialLandDailyRewardItemInfo(*row, SavedTower()).Status == VOTrialLandDailyRewardItemInfo::Ready))
            rows.push_back(row);
    }
    return {rows, SavedTower()};
}

bool TrialLandManager::DailyRewardRedTag() const { return GetTrialLandDailyRewardInfo().HasReward; }

// Loops over a snapshot, so marking a reward in the save does not disturb the loop. Since the mark
// is set here, a caller that dropped the result would lose the rewards.
std::vector<VOUIItemInfo> TrialLandManager::TakeDailyRewards()
{
    std::vector<VOUIItemInfo> rewards;
    for (const VOTrialLandDailyRewardItemInfo& reward : GetTrialLandDailyRewardInfo().DailyReward) {
        if (reward.Status != reward.Ready) continue;
        SavedTower().ReceiveDailyRewardInfo.push_back(reward.Id);
        rewards.insert(rewards.end(), reward.RewardInfo.begin(), reward.RewardInfo.end());
    }
    return rewards;
}

void TrialLandManager::ReceiveDailyReward()
{
    auto rewards = TakeDailyRewards();
    if (rewards.empty()) return;
    const DBService::Transaction transaction;
    auto data = RewardUtility::Grant(std::move(rewards), "试炼之地每日奖励");
    Save();
    ShowGetReward(data);
    // Moves the data away, so this must stay its last use. Listeners run after the save and see
    // the rewards as collected.
    Fire(DBTrialLandDailyRewardReceivedEvent{{}, std::move(data)});
}

bool TrialLandManager::BuyHelpReward(int id)
{
    const DRTrialLandRewardLib& row = GetDRTrialLandRewardLib(id);
    // Checks the sale first, so a pack that is not available does not lead to an offer of
    // diamonds.
    if (VOTrialLandHelpRewardItemInfo(row, SavedTower()).RewardStatus != VOTrialLandHelpRewardItemInfo::ForSale ||
        !RequireItems(ItemIdEnum::Diamond, row.Currentpricediamonds, {UIFormId::TrialLandForm}))
        return false;
    // Covers the grant, the purchase count and the payment in diamonds below.
    const DBService::Transaction purchase;
    auto data = RewardUtility::ReceiveReward(row, row.Climbthetoweraward, "试炼之地助力奖励");
    ++SavedTower().BuyHelpRewardInfo[id];
    Save();
    The<ItemManager>().RemoveItem(ItemIdEnum::Diamond, row.Currentpricediamonds, "购买试炼之地助力奖励");
    ShowGetReward(data);
    // Comes after the diamonds are taken, so a panel that redraws on this event sees the final
    // balance.
    Fire(DBTrialLandHelpRewardReceivedEvent{{}, std::move(data)});
    return true;
}

bool TrialLandManager::HelpRewardRedTag() const
{
    const auto rewards = GetTrialLandHelpRewardInfo().Rewards;
    // One affordable pack is enough, and the search stops at the first.
    return std::any_of(rewards.begin(), rewards.end(), [](const auto& reward) {
        return reward.RewardStatus == reward.ForSale &&
               The<ItemManager>().IsEnoughItem(ItemIdEnum::Diamond, reward.CurrentPrice);
    });
}

}
