/*
 * Chooses and sells the packs that remove adverts, and answers whether a stage difficulty is free
 * of them. UpdatePermanentInfo fills m_Packs for one difficulty, the page shows that list, and
 * BuyPermanentAdFreeGift accepts only ids from it. Direct purchases and orders recovered later
 * both end in Deliver, which grants the rewards and sets the saved flag. The VIP grade decides on
 * adverts, while the flags in the save are a copy that shows when a privilege changed.
 */
#include "game/meta/mall/permanent_manager.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/base/calendar.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/goods.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/sdk/sdk_component.h"

#include <map>

namespace game {

using engine::Calendar;

namespace {
// The ids count up from 6001 in the order of the names, which is not the order of the grades:
// HardPackOfVip2 is 6003 and HardPackOfVip1 is 6004. A new name in the middle would shift the ids
// after it.
enum : int { SmallPack = 6001, LargePack, HardPackOfVip2, HardPackOfVip1, HardPackOfVip3 }; // ids in RechargeLib
enum : int { Grade2 = 10002, Grade3, Grade4 };                                              // ids in the table Vip
// Every pack that UpdatePermanentInfo can offer needs an entry, because at() throws for an unknown
// key.
const std::map<int, int> AdToVipDics{{SmallPack, Grade2},
                                     {LargePack, Grade3},
                                     {HardPackOfVip2, Grade4},
                                     {HardPackOfVip1, Grade4},
                                     {HardPackOfVip3, Grade4}};
}

PermanentManager::PermanentManager() : SavedFeature(Constant::DBModule::PermanentAdFreeGift) {}

void PermanentManager::OnLoaded()
{
    CopyVipFlags(); // needed if the game exited before it processed a VIP upgrade
    DBPermanentAdFreeGiftInfo& record = m_Saved.PermanentAdFreeGiftInfo;
    // Both fields hold the time of the next gift, which lies at most a day ahead.
    for (DateTime* free : {&record.FreeGiftReceive, &record.FreeGiftReceive1})
        CorrectSavedTime(*free, TimeSpan::Days(1));
}

void PermanentManager::Subscribe()
{
    m_Scope.On<DBVipUpgradeEvent>([this] {
        // Saves only if a privilege changed, since an upgrade can leave both as they were.
        if (CopyVipFlags()) Save();
    });
    // The prefix game:: is needed for IsAdFree: without it, the name would mean the member
    // function.
    game::IsAdFree.SetHandler(m_Scope, [this](int difficulty) { return IsAdFree(difficulty); });
    game::IsBuyPermanent.SetHandler(m_Scope, [this] { return Record().IsBuyPermanent; });
    // Never shows this red dot: the page has no button for the free gifts, so the player could not clear the dot.
    The<RedTags>().Check(RedDots::AdFreePackFreeGift, [] { return false; });
    The<MallManager>().SetDeliverer(GoodsKind::AdFree, [this](const DRRechargeLib& row) {
        ReportRecoveredOrder(row.Id);
        Deliver(row);
    });
}

bool PermanentManager::CopyVipFlags()
{
    const auto& vip = The<VipManager>();
    DBPermanentAdFreeGiftInfo& record = m_Saved.PermanentAdFreeGiftInfo;
    const bool normal = vip.VipBonus_HasAds(VipPrevilegeEnum::normalNoAds);
    const bool difficult = vip.VipBonus_HasAds(VipPrevilegeEnum::difficultNoAds);
    // Must be worked out before the two assignments below, which overwrite the old values.
    const bool isNew = normal != record.IsVipNoAdsNomal || difficult != record.IsVipNoAdsDifficult;
    record.IsVipNoAdsNomal = normal;
    record.IsVipNoAdsDifficult = difficult;
    return isNew;
}

// Checks the VIP grade, not the saved flags, because a restored save may have a lower grade.
bool PermanentManager::IsAdFree(int difficulty) const
{
    const auto& vip = The<VipManager>();
    // A difficulty other than Normal or Hard gives false.
    return difficulty == StageDifficulty::Normal
               ? vip.VipBonus_HasAds(VipPrevilegeEnum::normalNoAds)
               : difficulty == StageDifficulty::Hard && vip.VipBonus_HasAds(VipPrevilegeEnum::difficultNoAds);
}

bool PermanentManager::HasBuy() const
{
    // Also true without a purchase here, if the VIP grade already removes adverts in either
    // difficulty.
    return Record().IsBuyGift || Record().IsBuyPermanent || IsAdFree(StageDifficulty::Normal) ||
           IsAdFree(StageDifficulty::Hard);
}

// ---- Packs to offer

void PermanentManager::UpdatePermanentInfo(int difficulty)
{
    const int grade = The<VipManager>().GetPlayerCurrentVipGrade();
    std::vector<int> packs;
    // Hard offers the single pack made for the current grade: grade 2 takes byGrade[1],
    // HardPackOfVip2. Grade 0 and grades above 3 get none. Normal offers two packs to choose from,
    // up to grade 1 and until one pack was bought.
    if (difficulty == StageDifficulty::Hard && !IsAdFree(difficulty)) {
        constexpr int byGrade[] = {HardPackOfVip1, HardPackOfVip2, HardPackOfVip3};
        if (grade >= 1 && grade <= 3) packs = {byGrade[grade - 1]};
    } else if (difficulty == StageDifficulty::Normal && grade <= 1 && !Record().IsBuyGift) {
        packs = {SmallPack, LargePack};
    }
    // Rebuilds the list, so references to its earlier elements end here.
    m_Packs.clear();
    for (const int pack : packs) {
        const DRRechargeLib* row = engine::Rows<DRRechargeLib>().Find(pack);
        // A pack without a table row is left out, and the others are still offered.
        if (!row) continue;
        VOPermanentAdFreeGiftInfo& offered = m_Packs.emplace_back();
        offered.Init(*row, {});
        offered.VipId = AdToVipDics.at(pack);
    }
}

void PermanentManager::OpenUiPermanentAdForm(int difficulty)
{
    if (!The<SDKComponent>().GetInpSwitch() || IsAdFree(difficulty)) return;
    UpdatePermanentInfo(difficulty);
    // The list must be updated first, because an empty one means there is nothing to sell and the
    // page stays closed.
    if (!m_Packs.empty()) The<engine::Forms>().Open(UIFormId::PermanentAdFreeForm);
}

void PermanentManager::BuyPermanentAdFreeGift(int permanentId)
{
    // Only the Normal offer holds two packs, and buying one of them rules out the other. A single
    // Hard pack can be bought despite an earlier purchase.
    if (m_Packs.size() > 1 && Record().IsBuyGift) return;
    const auto pack = std::find_if(m_Packs.begin(), m_Packs.end(),
                                   [permanentId](const auto& item) { return item.Id == permanentId; });
    if (pack == m_Packs.end()) return;
    PayForGoods(*pack, {"免广告礼包", "免广告礼包", Format("免广告礼包:{0}", permanentId)},
                [this, permanentId](bool isPaid) {
                    // Captures the id and not `pack`, because m_Packs may be rebuilt before the
                    // payment ends and the iterator would then be invalid.
                    if (isPaid) Deliver(GetDRRechargeLib(permanentId));
                });
}

void PermanentManager::Deliver(const DRRechargeLib& row)
{
    // Lives until the end of the method, so the rewards, the flag and the save fall within one
    // transaction.
    const DBService::Transaction purchase;
    auto popup = RewardUtility::ReceiveReward(row, row.RechargeItem, Format("免广告礼包:{0}", row.Id));
    m_Saved.PermanentAdFreeGiftInfo.IsBuyGift = true;
    Save();
    ShowGetReward(std::move(popup));
    Fire(DBPermanentAdFreeGiftEvent{});
}

// ---- Daily gifts

bool PermanentManager::HasFreeGift(int offer) const
{
    const DateTime* times[] = {&Record().FreeGiftReceive, &Record().FreeGiftReceive1};
    // The range check comes first and keeps any other number from indexing the array.
    return (offer == 0 || offer == 1) && The<Calendar>().IsDue(*times[offer]);
}

void PermanentManager::CollectFreeGift(int offer)
{
    constexpr int Bills = 1000;
    // Checked again here, so a second call before the next refresh grants nothing.
    if (!HasFreeGift(offer)) return;
    const auto bills = RewardUtility::VOItemInfoToVOUIItemInfo(VOItemInfo(ItemIdEnum::Bill, Bills));
    const DBService::Transaction gift;
    auto popup = RewardUtility::Grant({bills}, "免广告-每日礼");
    // The field chosen below gets the time of the next gift, not of this one. Each offer has its
    // own field, so the two gifts do not block each other.
    DBPermanentAdFreeGiftInfo& record = m_Saved.PermanentAdFreeGiftInfo;
    (offer == 0 ? record.FreeGiftReceive : record.FreeGiftReceive1) = The<Calendar>().NextRefresh();
    Save();
    ShowGetReward(std::move(popup));
    Fire(DBPermanentAdFreeGiftRefreshEvent{});
}

}
