/*
 * Builds the views of the shop's goods from a table row and the player's saved records. The Init
 * methods build on each other: InitCounts sets id, kind and counts, VOMallBaseInfo::Init adds the
 * sorted rewards, and VORechargeInfo::Init adds the store price. Derived versions then overwrite
 * or extend these fields, so the base call has to come first. Chests and drawn goods start from
 * InitCounts alone, because their contents are not parsed from the row as rewards. Init is not
 * virtual, so it must be called on the concrete type.
 */
#include "game/meta/mall/mall_views.h"

#include "engine/base/services.h"
#include "game/core/enums/states.h"
#include "game/data/cell_readers.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/goods.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/views/pictures.h"
#include "game/save/views/reward_rows.h"
#include "game/sdk/sdk_component.h"

#include <algorithm>

namespace game {

using engine::The;

namespace {

int CountOf(const DBMallBaseInfo& saved, int goodsId)
{
    // Goods without an entry were never bought and count as 0.
    const int* count = saved.PurchasedDic.Find(goodsId);
    return count ? *count : 0;
}

}

void VOMallBaseInfo::InitCounts(const DRRechargeLib& row, const DBMallBaseInfo& saved)
{
    Id = row.Id;
    Type = row.RechargeType;
    PurchasedTimes = CountOf(saved, Id);
    // A limit of 5 with 2 purchases leaves 3. The result is not bounded at zero, and kinds whose
    // limit can mean "endless" or grows with VIP replace it afterwards.
    Surplus = row.RechargeTimes - PurchasedTimes;
}

void VOMallBaseInfo::Init(const DRRechargeLib& row, const DBMallBaseInfo& saved)
{
    InitCounts(row, saved);
    RewardInfoList = RewardUtility::ParseRewardCells(row, row.RechargeItem);
    // Stable, so rewards of equal quality keep the order of the table.
    std::stable_sort(RewardInfoList.begin(), RewardInfoList.end(),
                     [](const VOUIItemInfo& a, const VOUIItemInfo& b) { return a.Quality > b.Quality; });
}

void VORechargeInfo::Init(const DRRechargeLib& row, const DBMallBaseInfo& saved)
{
    VOMallBaseInfo::Init(row, saved);
    Price = The<SDKComponent>().GetGoodsPrice(Id);
    Ratio = row.RechargeDiscount;
    PreferentialTimes = row.PreferentialTimes;
}

void VoDiamondInfo::Init(const DRRechargeLib& row, const DBMallBaseInfo& saved)
{
    VORechargeInfo::Init(row, saved);
    // Overwrites the count from the base, so a diamond pack is available however often it was
    // bought.
    Surplus = 1;
    vipExp = row.VIPexperience;
}

// Takes the fields of the offer itself; Init fills in the pack and leaves these untouched.
VORecommendGiftData::VORecommendGiftData(const DRGiftReward& gift, const DBRecommendGiftItemInfo& saved)
    : GiftType(gift.RechargeType), TitleType(gift.TitleType), RoleImage(Pictures::RoleVertan(gift.ShowRoleSpineId)),
      CollectClickGift(saved.CollectClickGift), EndTime(saved.EndTime)
{}

void VORecommendGiftData::Init(const DRRechargeLib& row, const DBMallBaseInfo& saved)
{
    VORechargeInfo::Init(row, saved);
    if (RewardInfoList.size() <= 3) return;
    // Five rewards become rows of 3 and 2. The tail must be copied before resize drops it, and
    // since the list is sorted, the first row holds the highest qualities.
    RewardInfoList2.assign(RewardInfoList.begin() + 3, RewardInfoList.end());
    RewardInfoList.resize(3);
}

void VOVideoGiftInfo::Init(const DRRechargeLib& row, const DBVideoGiftInfo& saved)
{
    VOMallBaseInfo::Init(row, saved);
    // Without an entry, CDTiem stays DateTime(), which IsReady takes as no pause.
    if (const DateTime* until = saved.CDTime.Find(Id)) CDTiem = *until;
    // Replaces the base's Surplus, because the limit here depends on the VIP bonus.
    Surplus = The<VipManager>().VipBonus_Count(row.RechargeTimes, VipPrevilegeEnum::diamondBagCount) - PurchasedTimes;
    // Adds to RewardNum without resetting it, so Init must run once on a new object; a second run
    // would double the sum.
    for (const VOUIItemInfo& reward : RewardInfoList) RewardNum += reward.Number;
}

void VOOnLineGiftInfo::Init(const DRRechargeLib& row, const DBOnLineGiftInfo& saved)
{
    VOMallBaseInfo::Init(row, saved);
    // Only the current gift becomes Ready or CountsDown, with Ready from 0 seconds on; other gifts
    // keep Later.
    if (Id == saved.CurrentGiftID) GiftStatu = saved.RemainingTime.TotalSeconds() <= 0 ? Ready : CountsDown;
}

void VOAdVideoGiftData::Init(const DRRechargeLib& row, const DBAdVideoExchangeGiftInfo& saved)
{
    VOMallBaseInfo::Init(row, saved);
    // For these goods, the second price entry is the number of adverts to watch.
    TotalPlayNum = int(row.RechargePrice.at(1));
    if (const int* watched = saved.VideoRecord.Find(Id)) CurrentPlayNum = *watched;
}

void VOBoxGiftData::Init(const DRRechargeLib& row, const DBMallBaseInfo& saved, int index)
{
    InitCounts(row, saved);
    Index = index;
    // Only a negative limit means endless for chests, whereas goods for items also treat 0 that
    // way.
    Surplus = row.RechargeTimes < 0
                  ? Endless
                  : The<VipManager>().VipBonus_Count(row.RechargeTimes, VipPrevilegeEnum::boxCount) - PurchasedTimes;
    // The first item entry describes the draw and not a reward: {x, 12, 10} means 10 cards from
    // group 12.
    RecruitGroup = row.RechargeItem.at(0).at(1);
    Num = row.RechargeItem.at(0).at(2);
    // Chests not paid with items keep MoneyId 0 and Price 0.
    if (int(row.RechargePrice.at(0)) != DRRechargeLib::ForItem) return;
    MoneyId = int(row.RechargePrice.at(1));
    Price = row.RechargePrice.at(2);
}

// ---- Goods for items

void VOExchangeGiftData::InitPrice(const DRRechargeLib& row, float ratio)
{
    Surprise = row.Surprise;
    PreferentialTimes = row.PreferentialTimes;
    if (int(row.RechargePrice.at(0)) == DRRechargeLib::ForItem) MoneyId = int(row.RechargePrice.at(1));
    Price = row.RechargePrice.at(2);
    Ratio = ratio;
    // Ratio 0 means no discount and leaves OrgPrice at 0. Otherwise the full price is saved before
    // it is reduced: 200 with ratio 0.8 gives OrgPrice 200 and Price 160.
    if (ratio == 0) return;
    OrgPrice = Price;
    Price *= ratio;
}

void VOExchangeGiftData::Init(const DRRechargeLib& row, const DBMallBaseInfo& saved, float ratio)
{
    VOMallBaseInfo::Init(row, saved);
    if (row.RechargeTimes < 1) Surplus = Endless;
    InitPrice(row, ratio);
    // Replaces the list from the base call, so only the first item of the row counts as the
    // reward.
    RewardInfoList = RewardUtility::ParseRewardCells(row, {row.RechargeItem.at(0)});
}

// For goods whose reward was drawn: the row supplies limit and price, the saved draw supplies
// item, amount and discount.
void VOExchangeGiftData::Init(const DRRechargeLib& row, const DBMallBaseInfo& saved,
                              const DBExchangeRewardItemInfo& drawn)
{
    InitCounts(row, saved);
    InitPrice(row, drawn.Ratio);
    RewardInfoList = {RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(drawn.Id, drawn.Num))};
}

// ---- Battle passes

VOBattlePassInfo::VOBattlePassInfo(std::string price, const std::vector<const DRBattlePass*>& rows,
                                   const DBBattlePassInfo& saved)
    : Price(std::move(price)), BuyVip(saved.BuyVip)
{
    for (const DRBattlePass* row : rows) {
        const int* state = saved.BattlePassStatus.Find(row->Id);
        const VOStageInfo stage = The<ChapterManager>().GetVOStageInfo(row->BattlePassCondition);
        // The saved number is cast directly, so the order of State must not change; without an
        // entry the step is Locked. The values are assigned by position and must follow the field
        // order of VOBattlePassRewardInfo.
        Reward.push_back({row->Id, VOBattlePassRewardInfo::State(state ? *state : 0), stage.StageName,
                          stage.StageTitle, stage.StageDifficulty == StageDifficulty::Hard,
                          RewardUtility::ParseRewardCells(*row, row->BattlePassNormalReward),
                          RewardUtility::ParseRewardCells(*row, row->BattlePassSpecialReward)});
    }
}

}
