/*
 * Runs four series of stage rewards, each with a free part, a paid part and a repeating free gift.
 * A step goes from Locked to Open when its stage is won, then to NormalTaken or AllTaken when its
 * rewards are collected. OnLoaded and the stage event open steps, CollectReward empties them, and
 * OnBought marks a series as bought, whether the order was paid just now or recovered later. The
 * queries look up the same saved states with Find, and the red dots are built on these queries.
 */
#include "game/meta/mall/battle_pass_manager.h"

#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/common_utility.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/goods.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/sdk/sdk_component.h"

#include <algorithm>

namespace game {

using engine::Calendar;

namespace {

// GoodsId serves the price query and the direct payment, Kind the delivery of recovered orders.
// FreeDot follows HasFreeGift and RewardDot follows HasGiftCollect. The array is only declared
// inside the struct, because the type is still incomplete there.
struct Pass {
    PassType Type;
    const char* Name; // name of the pass in usage reports, also as the source of its rewards
    int GoodsId;
    GoodsKind Kind;
    int VipExp;
    int FreeDot, RewardDot;
    std::optional<Function> RequiredFunction; // function that must be unlocked before the pass shows red dots
    static const Pass All[];
};
const Pass Pass::All[] = {
    {.Type = PassType::Star,
     .Name = "升星战令",
     .GoodsId = 5001,
     .Kind = GoodsKind::StarPass,
     .VipExp = 1000,
     .FreeDot = RedDots::StarPassFreeGift,
     .RewardDot = RedDots::StarPassReward,
     .RequiredFunction = Function::BattlePassStar},
    {.Type = PassType::Fund,
     .Name = "成长基金",
     .GoodsId = 5002,
     .Kind = GoodsKind::GrowthFund,
     .VipExp = 1000,
     .FreeDot = RedDots::FundFreeGift,
     .RewardDot = RedDots::FundReward,
     .RequiredFunction = {}},
    {.Type = PassType::Breakthrough,
     .Name = "突破战令",
     .GoodsId = 5003,
     .Kind = GoodsKind::BreakthroughPass,
     .VipExp = 500,
     .FreeDot = RedDots::BreakthroughPassFreeGift,
     .RewardDot = RedDots::BreakthroughPassReward,
     .RequiredFunction = Function::BattlePassBreakThrough},
    {.Type = PassType::Skill,
     .Name = "技能战令",
     .GoodsId = 5004,
     .Kind = GoodsKind::SkillPass,
     .VipExp = 1000,
     .FreeDot = RedDots::SkillPassFreeGift,
     .RewardDot = RedDots::SkillPassReward,
     .RequiredFunction = Function::BattlePassSkill},
};

// Relies on the table being in the order of PassType, which starts at 1: Skill is 4 and reads
// index 3. There is no range check, so a new type needs its row at the matching place.
const Pass& PassOf(PassType type) { return Pass::All[int(type) - 1]; }

std::vector<const DRBattlePass*> StepsOf(PassType type)
{
    std::vector<const DRBattlePass*> steps;
    for (const DRBattlePass* row : GetAllDRBattlePass()) {
        if (row->BattlePassType == int(type)) steps.push_back(row);
    }
    return steps;
}

}

BattlePassManager::BattlePassManager() : SavedFeature(Constant::DBModule::BattlePass) {}

int BattlePassManager::VipExpOf(PassType type) { return PassOf(type).VipExp; }

// Also unlocks steps that were added to the table after the player had passed their stage.
void BattlePassManager::OnLoaded()
{
    const auto& chapters = The<ChapterManager>();
    for (const Pass& pass : Pass::All) {
        CorrectSavedTime(SavedPass(pass.Type).FreeGiftReceive, TimeSpan::Days(1));
        auto& states = SavedPass(pass.Type).BattlePassStatus;
        for (const DRBattlePass* step : StepsOf(pass.Type)) {
            // Indexing gives a step without a saved state its entry. Clamping moves a number
            // outside the range to the nearest state. As only Locked turns into Open, rewards that
            // were already taken are not offered again.
            int& state = states[step->Id];
            state = std::clamp<int>(state, Locked, AllTaken);
            if (state == Locked && chapters.IsStagePassed(step->BattlePassCondition)) state = Open;
        }
    }
}

void BattlePassManager::Subscribe()
{
    m_Scope.On<StagePassEvent>([this](const StagePassEvent& event) {
        if (event.StageType != StagePassEvent::Chapter || event.ResultEnum != BattleFinishResultEnum::MISSION_SUCESS)
            return;
        bool isNew = false;
        // Searches the steps of all passes, since more than one pass can have a step that waits
        // for the same stage.
        for (const DRBattlePass* step : GetAllDRBattlePass()) {
            if (step->BattlePassCondition != event.StageId) continue;
            int& state = SavedPass(PassType(step->BattlePassType)).BattlePassStatus[step->Id];
            // Winning a stage again must not reopen a step whose rewards were taken.
            if (state != Locked) continue;
            state = Open;
            isNew = true;
        }
        if (isNew) Save();
    });
    for (const Pass& pass : Pass::All) {
        // A pass without a required function, such as the fund, counts as open at once. The checks
        // below hold a copy of this lambda, because the original ends with its loop iteration.
        const auto isOpen = [needs = pass.RequiredFunction] {
            return !needs || The<FunctionUnlockManager>().IsUnlocked(*needs);
        };
        The<RedTags>().Check(pass.FreeDot, [=, this, type = pass.Type] { return isOpen() && HasFreeGift(type); });
        The<RedTags>().Check(pass.RewardDot,
                             [=, this, type = pass.Type] { return isOpen() && HasGiftCollect(type); });
        // A recovered order takes the same way through OnBought as a direct purchase, so flag, VIP
        // experience and event are alike. Only the report differs: its texts carry the suffix, so
        // that late deliveries can be told apart.
        The<MallManager>().SetDeliverer(pass.Kind, [this, type = pass.Type](const DRRechargeLib& row) {
            const std::string late = std::string(PassOf(type).Name) + "_补";
            ReportRecoveredOrder(row.Id, {late, late, late});
            OnBought(type);
        });
    }
}

// ---- Queries

std::optional<VOBattlePassInfo> BattlePassManager::GetVOBattlePassInfo(PassType type) const
{
    // A pass without saved data yields an empty result, which callers have to test for.
    const DBBattlePassInfo* saved = FindSavedPass(type);
    if (!saved) return {};
    return VOBattlePassInfo(The<SDKComponent>().GetGoodsPrice(PassOf(type).GoodsId), StepsOf(type), *saved);
}

bool BattlePassManager::HasBuy(PassType type) const { return FindSavedPass(type) && FindSavedPass(type)->BuyVip; }
bool BattlePassManager::HasFreeGift(PassType type) const
{
    return FindSavedPass(type) && The<Calendar>().IsDue(FindSavedPass(type)->FreeGiftReceive);
}

bool BattlePassManager::HasGiftCollect(PassType type) const
{
    const DBBattlePassInfo* saved = FindSavedPass(type);
    if (!saved) return false;
    const auto steps = StepsOf(type); // ignores saved steps that the table no longer contains
    // An Open step still holds its free part, so it counts with or without the purchase. A
    // NormalTaken step holds only the paid part: it is ignored until BuyVip is set, and from then
    // on it counts again.
    return std::any_of(steps.begin(), steps.end(), [saved](const DRBattlePass* step) {
        const int* state = saved->BattlePassStatus.Find(step->Id);
        return state && (*state == Open || (*state == NormalTaken && saved->BuyVip));
    });
}

bool BattlePassManager::IsComplete(const std::vector<PassType>& types) const
{
    // The test for an empty list is needed because all_of is true for an empty range.
    // CollectReward sets AllTaken only together with the paid part, so steps collected without the
    // purchase keep a pass incomplete.
    return !types.empty() && std::all_of(types.begin(), types.end(), [this](PassType type) {
        const auto steps = StepsOf(type);
        return std::all_of(steps.begin(), steps.end(), [this, type](const DRBattlePass* step) {
            const int* state = FindSavedPass(type) ? FindSavedPass(type)->BattlePassStatus.Find(step->Id) : nullptr;
            return state && *state == AllTaken;
        });
    });
}

// ---- Buying and collecting

void BattlePassManager::OnBought(PassType type)
{
    {
        // Covers the flag and the VIP experience together. The inner block ends it before the
        // popup and the event, so listeners run after the purchase is complete.
        const DBService::Transaction purchase;
        SavedPass(type).BuyVip = true;
        Save();
        The<VipManager>().CollectExp(VipExpOf(type));
    }
    constexpr float Unlocking = 1.5f; // seconds that the page's unlock animation lasts
    const VOItemInfo exp(ItemIdEnum::VIP_EXP, VipExpOf(type));
    ShowGetReward({.OriginUIItemInfos = {RewardUtility::VOItemInfoToVOUIItemInfo(exp)}, .Delay = Unlocking});
    CommonUtility::FlyUIText(engine::Text("text_GrowthFund_SUCCESSFUL"));
    Fire(DBBattlePassBuyEvent{{}, type});
}

void BattlePassManager::BuyBattlePass(PassType type)
{
    // A pass that is already owned is not paid for again; in this case no event is fired.
    if (HasBuy(type)) return;
    const Pass& pass = PassOf(type);
    VORechargeInfo goods;
    goods.Id = pass.GoodsId;
    goods.Price = The<SDKComponent>().GetGoodsPrice(pass.GoodsId);
    // Listeners get a DBBattlePassBuyEvent for both outcomes: OnBought fires it after a payment,
    // the other branch fires it with FAILURE.
    PayForGoods(goods, {std::string(pass.Name) + "界面", pass.Name, pass.Name}, [this, type](bool isPaid) {
        if (isPaid)
            OnBought(type);
        else
            Fire(DBBattlePassBuyEvent{{DBResponseResultEnum::FAILURE}, type});
    });
}

void BattlePassManager::CollectReward(int entryId)
{
    const DRBattlePass& row = engine::Rows<DRBattlePass>().Get(entryId);
    const Pass& pass = PassOf(PassType(row.BattlePassType));
    DBBattlePassInfo& saved = SavedPass(pass.Type);
    int& state = saved.BattlePassStatus[entryId];
    DBBattlePassCollectRewardEvent event{{}, entryId};
    // Both flags come from the state before it changes. Open without the pass gives only the free
    // part, Open with the pass gives both, and NormalTaken with the pass gives only the paid part.
    // Locked and AllTaken give neither, so the function returns without granting anything.
    event.Normal = state == Open;
    event.Vip = saved.BuyVip && (state == Open || state == NormalTaken);
    if (!event.Normal && !event.Vip) return;
    IntLists rewards;
    if (event.Normal) rewards = row.BattlePassNormalReward;
    if (event.Vip)
        rewards.insert(rewards.end(), row.BattlePassSpecialReward.begin(), row.BattlePassSpecialReward.end());
    // Lives until the end of the function, so that granting the items and storing the new state
    // belong together.
    const DBService::Transaction transaction;
    event.Reward = RewardUtility::ReceiveReward(row, rewards, pass.Name);
    // Taking the paid part always finishes the step, since the free part was taken either earlier
    // or in this same call.
    state = event.Vip ? AllTaken : NormalTaken;
    Save();
    // Only the fund needs this popup: the page of the other passes shows the granted items itself.
    if (pass.Type == PassType::Fund) ShowGetReward(event.Reward);
    Fire(event);
}

void BattlePassManager::CollectFreeGift(PassType type)
{
    constexpr int Bills = 1000;
    if (!HasFreeGift(type)) return;
    const auto bills = RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(ItemIdEnum::Bill, Bills));
    const DBService::Transaction gift;
    auto popup = RewardUtility::Grant({bills}, std::string(PassOf(type).Name) + "每日礼包");
    // Moves the date to the next refresh, which is what makes HasFreeGift refuse a second gift
    // until then. Each pass has its own date, so collecting one gift leaves the others available.
    SavedPass(type).FreeGiftReceive = The<Calendar>().NextRefresh();
    Save();
    ShowGetReward(std::move(popup));
    Fire(DBBattlePassRefreshEvent{});
}

}
