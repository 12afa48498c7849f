#include "game/meta/activities/trial_land_manager.h"

#include "engine/app/tables.h"
#include "engine/base/random.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/i_battle_role_group.h"
#include "game/battle/questions.h"
#include "game/core/common_utility.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/form_ids.h"
#include "game/core/names.h"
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
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/red_tags.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

// ---- Days and difficulties

TrialLandManager::TrialLandManager() : SavedFeature(Constant::DBModule::TrialLand) {}

void TrialLandManager::Complete()
{
    const DRBattleBaseRoadOfTrial* layer = GetCurrentTrialInfo();
    if (GetTrialLandLibByDiff(Land().CurrentDiff).empty())
        Land().CurrentDiff = layer ? layer->PushTowerdifficulty : 1;
    BeginDay();
    if (!GetCurrentTrialInfo()) {
        LogOnce(engine::Level::Warning, "layer {0} of the tower is saved, but no table knows it", GetCurrentLayer());
        UpdateCheckReConnect(false, false);
        ReSetLayer(false);
    }
    OpenNextDifficulty();
}

void TrialLandManager::Listen()
{
    m_Scope.On<DBChapterStagePassEvent>([this](const DBChapterStagePassEvent& event) {
        if (event.ResponseResult == DBResponseResultEnum::SUCCESS && OpenNextDifficulty()) Save();
    });
    const auto dot = [](int node, auto isLit) {
        The<RedTags>().Check(node, [isLit] { return Unlocked(Function::TrialLandShop) && isLit(); });
    };
    dot(1019, [this] { return DailyRewardRedTag(); });
    dot(1020, [this] { return HelpRewardRedTag(); });
    dot(1022, [this] { return HasChalleng(); });
    CanResumeTower.AnswerWith(m_Scope, [this] { return IsReConnectBattle(); });
    TrialDifficultyId.AnswerWith(m_Scope, [this] {
        const DRBattleBaseRoadOfTrial* layer = GetCurrentTrialInfo();
        return layer ? layer->DifficultyId : 0;
    });
}

bool TrialLandManager::BeginDay()
{
    DBTrialLandInfo& land = Land();
    if (!NewDay(land.NextRefreshTime)) return false;
    UpdateCheckReConnect(false, false);
    land.ChallengeNum = land.RewardNum = 0;
    land.ReceiveDailyRewardInfo.clear();
    for (const DRTrialLandRewardLib* row : engine::Rows<DRTrialLandRewardLib>().All()) // nobody climbs there any more
        if (row->PushTowerdifficulty < land.CurrentDiff) land.ReceiveDailyRewardInfo.push_back(row->Id);
    ReSetLayer(false);
    land.CurrentPassLayer = land.CurrentLayer - 1;
    return true;
}

void TrialLandManager::Tick()
{
    if (The<BattleManager>().IsInBattle(BattleModeEnum::ROADOFTRIAL) || !BeginDay()) return;
    Save();
    Fire(DBTrialLandRefreshEvent{});
}

bool TrialLandManager::OpenNextDifficulty()
{
    DBTrialLandInfo& land = Land();
    const auto layers = GetTrialLandLibByDiff(land.CurrentDiff + 1);
    if (!land.IsPass || layers.empty() || !The<ChapterManager>().IsStagePassed(layers.front()->Difficultyunlocked))
        return false;
    land.IsPass = false;
    land.CurrentDiff = layers.front()->PushTowerdifficulty;
    land.CurrentLayer = layers.front()->PushTowerlayers;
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
    const auto layers = GetTrialLandLibByDiff(Land().CurrentDiff);
    return layers.empty() || GetCurrentLayer() >= layers.back()->PushTowerlayers;
}

int TrialLandManager::GetSweepChalleng() const
{
    const int runs = GetDRDailyMissionBase(DailyMissionManager::TrialLand).DailyChallengeTimes;
    return The<VipManager>().VipBonus_Count(runs, DailyMissionType::ROADOFTRIAL) - Land().ChallengeNum;
}

// ---- A run

void TrialLandManager::ReSetLayer(bool isSave)
{
    const auto layers = GetTrialLandLibByDiff(Land().CurrentDiff);
    if (!IsReConnectBattle() && !layers.empty()) Land().CurrentLayer = layers.front()->PushTowerlayers;
    if (isSave) Save();
}

void TrialLandManager::UpdateTalentAndRoleInfo(bool isSave)
{
    DBTrialLandInfo& land = Land();
    land.IsCanReconnect = true;
    land.TalentInfoList.clear();
    for (const auto& [id, talent] : The<RoleTalentManager>().GetTalentIdLibs())
        land.TalentInfoList.push_back({id, talent.Number});
    land.RoleInfoList.clear();
    for (const RoleBase* role : The<BattleManager>().BattleRoleGroup().GetAllAliveRoles()) {
        const game::RoleData& data = role->GetRoleData();
        land.RoleInfoList.push_back({role->VORoleInfo().RoleId, data.Hp(), data.MaxHp()});
    }
    if (isSave) Save();
}

void TrialLandManager::UpdateCheckReConnect(bool isCanReconnect, bool isSave)
{
    Land().IsCanReconnect = isCanReconnect;
    if (!isCanReconnect) {
        Land().RoleInfoList.clear();
        Land().TalentInfoList.clear();
    }
    if (isSave) Save();
}

void TrialLandManager::UpdateChalleng(bool isSave)
{
    if (!HasChalleng()) return;
    Fire(TrialRoadChallengeEvent{++Land().ChallengeNum});
    if (isSave) Save();
}

void TrialLandManager::UpdateDbData(int layers, int gold, bool isSave)
{
    if (layers < 0) return;
    DBTrialLandInfo& land = Land();
    Fire(TrialRoadLayerEvent{land.CurrentLayer});
    if (land.CurrentLayer > land.HighestLayer) land.HighestLayer = land.CurrentPassLayer = land.CurrentLayer;
    land.CurrentLayer += layers;
    land.RewardNum += gold;
    if (isSave) Save();
}

void TrialLandManager::SetPass()
{
    DBTrialLandInfo& land = Land();
    land.HighestLayer = land.CurrentPassLayer = land.CurrentLayer;
    land.IsPass = GetTrialLandLibByLayer(land.CurrentLayer + 1) != nullptr;
    OpenNextDifficulty();
    Save();
}

// ---- What is offered between layers

// Talents that the team lacks and that somebody there can use.
static std::vector<const DRRoadOfTrialTalentLib*> ExcludeTalent(const Ints& ids)
{
    std::vector<const DRRoadOfTrialTalentLib*> talents;
    for (const int id : ids) {
        const DRRoadOfTrialTalentLib& talent = GetRoadOfTrialTalentLib(id);
        if (The<RoleTalentManager>().HasTalentById(id)) continue;
        if (talent.TalentRole < 2 || The<BattleManager>().HasRole(talent.TalentRole)) talents.push_back(&talent);
    }
    return talents;
}

std::optional<VOTalentSelectInfo> TrialLandManager::ExtractTalentInfo(int number, int rareNumber)
{
    const DRBattleBaseRoadOfTrial* layer = GetCurrentTrialInfo();
    if (!layer || layer->PushTowertalent == 0) return {};
    const DRRoadOfTrialTalentStrategy& pool = GetRoadOfTrialTalentGroupLib(layer->PushTowertalent);
    auto rare = ExcludeTalent(pool.Talentrare), ordinary = ExcludeTalent(pool.Talentordinary);
    VOTalentSelectInfo choice{layer->Talentrefresh, layer->DoubletalentWay, {}};
    while (int(choice.TalentList.size()) < number && !(rare.empty() && ordinary.empty())) { // else what is left
        const DRRoadOfTrialTalentLib* talent = nullptr;
        if (int(choice.TalentList.size()) < rareNumber && !rare.empty()) {
            talent = rare[size_t(The<engine::Random>().Int(0, int(rare.size())))];
        } else {
            const bool isOrdinary = CommonUtility::GetRandomIndexByWeight(pool.TalentWeights) == 0;
            const auto& list = rare.empty() || (isOrdinary && !ordinary.empty()) ? ordinary : rare;
            Ints weights;
            for (const auto* one : list) weights.push_back(one->TalentWeights);
            talent = list[size_t(CommonUtility::GetRandomIndexByWeight(weights))];
        }
        choice.TalentList.emplace_back(*talent);
        std::erase(rare, talent), std::erase(ordinary, talent);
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

// ---- The purse and the rewards

CommonGetRewardFormData TrialLandManager::RefuseReConnect()
{
    UpdateChalleng(false);
    UpdateCheckReConnect(false, false);
    ReSetLayer(true);
    auto paid = RewardUtility::Grant({GetRewardInfoNotNull()}, "试炼之路通关");
    FinishReward();
    return paid;
}

VOUIItemInfo TrialLandManager::GetRewardInfoNotNull() const
{
    return RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(ItemIdEnum::Gold, Land().RewardNum));
}

std::optional<VOUIItemInfo> TrialLandManager::GetRewardInfo() const
{
    if (Land().RewardNum == 0) return {};
    return GetRewardInfoNotNull();
}

void TrialLandManager::FinishReward()
{
    Land().RewardNum = 0;
    Save();
}

VOTrialLandInfo TrialLandManager::GetVOTrialLandInfo() const
{
    return {Land(), GetSweepChalleng() + Land().ChallengeNum, DailyMissionManager::TrialLand};
}

// The top of a difficulty may lead on to the next one at once: what it has earned today still waits.
VOTrialLandDailyRewardInfo TrialLandManager::GetTrialLandDailyRewardInfo() const
{
    std::vector<const DRTrialLandRewardLib*> rows;
    for (const DRTrialLandRewardLib* row : GetDRTrialLandRewardLibByType(1)) {
        const int difficulty = row->PushTowerdifficulty, current = Land().CurrentDiff;
        if (difficulty == current ||
            (difficulty < current && VOTrialLandDailyRewardItemInfo(*row, Land()).Status == 1))
            rows.push_back(row);
    }
    return {rows, Land()};
}

bool TrialLandManager::DailyRewardRedTag() const { return GetTrialLandDailyRewardInfo().HasReward; }

void TrialLandManager::ReceiveDailyReward()
{
    std::vector<VOUIItemInfo> rewards;
    std::vector<int> taken;
    for (const VOTrialLandDailyRewardItemInfo& reward : GetTrialLandDailyRewardInfo().DailyReward) {
        if (reward.Status != 1) continue;
        taken.push_back(reward.Id);
        rewards.insert(rewards.end(), reward.RewardInfo.begin(), reward.RewardInfo.end());
    }
    if (taken.empty()) return;
    auto data = RewardUtility::Grant(std::move(rewards), "试炼之地每日奖励");
    auto& all = Land().ReceiveDailyRewardInfo;
    all.insert(all.end(), taken.begin(), taken.end());
    Save();
    Fire(DBTrialLandDailyRewardReceivedEvent{{}, std::move(data)});
}

bool TrialLandManager::BuyHelpReward(int id)
{
    const DRTrialLandRewardLib& row = GetDRTrialLandRewardLib(id);
    if (VOTrialLandHelpRewardItemInfo(row, Land()).RewardStatus != 1 ||
        !Afford(ItemIdEnum::Diamond, row.Currentpricediamonds, {UIFormId::TrialLandForm}))
        return false;
    auto data = RewardUtility::ReceiveReward(row, row.Climbthetoweraward, "试炼之地助力奖励");
    ++Land().BuyHelpRewardInfo[id];
    Save();
    The<ItemManager>().RemoveItem(ItemIdEnum::Diamond, row.Currentpricediamonds, "购买试炼之地助力奖励");
    Fire(DBTrialLandHelpRewardReceivedEvent{{}, std::move(data)});
    return true;
}

bool TrialLandManager::HelpRewardRedTag() const
{
    const auto rewards = GetTrialLandHelpRewardInfo().Rewards;
    return std::any_of(rewards.begin(), rewards.end(), [](const auto& reward) { return reward.RewardStatus == 1; });
}

}
