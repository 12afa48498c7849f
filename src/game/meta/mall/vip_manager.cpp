/*
 * Keeps the player's VIP grade, experience, daily gift time and pack purchases in the save, and
 * answers other features' questions about VIP bonuses. CollectExp turns experience into grades and
 * remembers the grade before the first unannounced upgrade; the popup follows when a reward popup
 * closes. Gifts and packs take their contents from a VOVipInfo, are granted inside a transaction
 * and are reported by an event. The bonus methods share OwnedPrivileges, which looks up the
 * player's grade on each call, so an upgrade takes effect without further steps.
 */
#include "game/meta/mall/vip_manager.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "game/battle/queries.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/engine_names.h"
#include "game/core/exact_share.h"
#include "game/core/form_ids.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/activities.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/records/activity_records.h"

namespace game {

VipManager::VipManager() : SavedFeature(Constant::DBModule::Vip) {}

void VipManager::CreateData()
{
    // The lookups of the player's grade read the first row without a check, so an empty table must
    // stop here.
    if (GetAllVip().empty()) engine::Fail("table Vip: no rows");
    const DRVip& first = *GetAllVip()[0];
    m_Saved.DBVipInfo.CurrentVipId = first.Id;
    m_Saved.DBVipInfo.CurrentVipGrade = first.VIPgrade;
}

void VipManager::OnLoaded() { CorrectSavedTime(m_Saved.DBVipInfo.FreeGiftReceive, TimeSpan::Days(1)); }

void VipManager::Subscribe()
{
    // The qualified name is needed: inside the class, the plain name would find the method instead
    // of the query.
    game::VipBonus_SpeedUp.SetHandler(m_Scope, [this] {
        float speed = 0;
        // The method sets the speed to 1 when the privilege is missing, but this query answers 0
        // in that case.
        return VipBonus_SpeedUp(VipPrevilegeEnum::speedup, speed) ? speed : 0;
    });
    The<RedTags>().Check(RedDots::VipDailyPack, [this] { return IsShowRedtag_Daily(); });
    // Announces a new VIP grade after a reward popup has closed, because its rewards may include VIP experience.
    m_Scope.On<engine::FormClosed>([this](const engine::FormClosed& form) {
        if (form.Id == int(UIFormId::CommonGetRewardForm)) ShowVipLevelUpTips();
    });
}

// Returns the row of the player's grade. Does not use the saved id, because ids in the table can change.
static const DRVip& RowOf(int savedGrade)
{
    // Starting with the first row guarantees a result even if the saved grade is below all rows.
    const DRVip* reached = GetAllVip()[0];
    for (const DRVip* row : GetAllVip()) {
        // Needs rows in ascending order of grade, as the last match wins. With grades 0 to 10 in
        // the table, a saved 12 yields the row of grade 10.
        if (row->VIPgrade <= savedGrade) reached = row;
    }
    return *reached;
}

int VipManager::GetPlayerCurrentVipId() const { return RowOf(m_Saved.DBVipInfo.CurrentVipGrade).Id; }
int VipManager::GetPlayerCurrentVipGrade() const { return RowOf(m_Saved.DBVipInfo.CurrentVipGrade).VIPgrade; }

int VipManager::GetPlayerVIpIdByGrade(int grade) const
{
    for (const DRVip* row : GetAllVip()) {
        if (row->VIPgrade == grade) return row->Id;
    }
    // No row has this grade.
    return 0;
}

int VipManager::GetCommodityBuyTime(int goodsId) const
{
    const int* times = m_Saved.DBVipInfo.PurchasedDic.Find(goodsId);
    return times ? *times : 0;
}

int VipManager::GetNoAdsGrade() const
{
    std::vector<int> ids = GetVipPrevilegeByType(VipPrevilegeEnum::normalNoAds);
    if (ids.empty()) return 0;
    // Takes the smallest privilege id as the earliest one, then finds the first grade that
    // includes it. The result is 0 if there is no such privilege or no grade has it.
    const int lowest = *std::min_element(ids.begin(), ids.end());
    for (const DRVip* row : GetAllVip()) {
        if (Contains(row->VIPprivilege, lowest)) return row->VIPgrade;
    }
    return 0;
}

void VipManager::CollectExp(int exp)
{
    DBVipInfo& vip = m_Saved.DBVipInfo;
    const int before = GetPlayerCurrentVipId();
    // Adds in 64 bits and limits the sum, so that a large gain cannot overflow the saved int.
    vip.CurrentVipExp = int(std::min<int64_t>(int64_t(vip.CurrentVipExp) + exp, std::numeric_limits<int>::max()));
    // Each pass pays for one grade and keeps the rest. With 350 experience at grade 0 and costs of
    // 100, 200 and 300, the player reaches grade 2 and keeps 350 - 100 - 200 = 50.
    for (;;) {
        const DRVip* next = GetDrVipById(GetPlayerCurrentVipId() + 1);
        // Grades count from 0, so the highest one equals the number of rows minus 1. At that grade
        // experience piles up without being spent.
        if (!next || vip.CurrentVipExp < next->Levelupexperience ||
            int(GetAllVip().size()) == GetPlayerCurrentVipGrade() + 1)
            break;
        vip.CurrentVipExp -= next->Levelupexperience;
        // The next pass finds the player's row through this grade, so the loop advances only
        // because it is updated here.
        vip.CurrentVipGrade = next->VIPgrade;
        vip.CurrentVipId = next->Id;
    }
    const bool isNewGrade = GetPlayerCurrentVipId() != before;
    if (isNewGrade) {
        vip.FreeGiftReceive = The<engine::Calendar>().Now(); // the new grade's gift is available at once
        // Keeps the oldest grade if several upgrades happen before the popup: after 1 to 2 and
        // then 2 to 4, the popup compares 1 with 4.
        if (m_BeforeVipId == 0) m_BeforeVipId = before;
    }
    Save();
    if (isNewGrade) Fire(DBVipUpgradeEvent{{}, vip.CurrentVipId});
}

void VipManager::ShowVipLevelUpTips()
{
    // Clears the id before opening, so the next reward popup to close does not announce the same
    // upgrade again. This works only as long as no grade has the id 0.
    if (const int before = std::exchange(m_BeforeVipId, 0))
        The<engine::Forms>().Open(UIFormId::VipLevelTipsForm, before);
}

// FreeGiftReceive is the time from which the gift can be collected, not the time of the last
// collection.
bool VipManager::HasFreeGift() const { return The<engine::Calendar>().IsDue(m_Saved.DBVipInfo.FreeGiftReceive); }

bool VipManager::IsShowRedtag_Daily() const
{
    const DRVip* row = GetDrVipById(GetPlayerCurrentVipId());
    // A grade without a daily pack shows no tag, even though its gift time may have come.
    return row && TryGetVipDaliyById(row->Dailypack) && HasFreeGift();
}

bool VipManager::IsShowRedtag_PrevilegeGift() const
{
    const DRVip* row = GetDrVipById(GetPlayerCurrentVipId());
    return row && row->VIPgiftbag > 0 && !m_Saved.DBVipInfo.PurchasedDic.Has(row->VIPgiftbag);
}

// ---- Gifts and packs of a grade

VOVipInfo VipManager::GetVOVipInfo(int vipId) const
{
    const DRVip* row = GetDrVipById(vipId);
    // An unknown id gives an empty view with nothing to buy, which makes BuyCommodity return
    // early.
    return row ? VOVipInfo(*row, m_Saved.DBVipInfo) : VOVipInfo();
}

void VipManager::CollectDaliyGift(int vipId)
{
    if (vipId != GetPlayerCurrentVipId() || !HasFreeGift()) return;
    // Lives until the end of the method, so that the reward and the new gift time belong to the
    // same transaction.
    const DBService::Transaction gift;
    auto popup = RewardUtility::Grant(GetVOVipInfo(vipId).DaliyReward, "vip每日礼包");
    m_Saved.DBVipInfo.FreeGiftReceive = The<engine::Calendar>().NextRefresh();
    Save();
    ShowGetReward(popup);
    // The event takes over the popup data, so this must come after ShowGetReward has used it.
    Fire(DBVipReceiveEvent{{}, std::move(popup), 0});
}

void VipManager::BuyCommodity(int vipId)
{
    // A copy from before the purchase: price, contents and pack id stay the ones that were checked
    // while the save changes below.
    const VOVipInfo page = GetVOVipInfo(vipId);
    if (page.GradeStatus == VOVipInfo::Later || !page.CanBuyPrevilegeGift) return;
    if (!RequireItems(ItemIdEnum::Diamond, page.Price, {UIFormId::VipForm})) return;
    const DBService::Transaction purchase;
    auto popup = RewardUtility::Grant(page.PrivilegeReward, "VIP特权礼包");
    // VOVipInfo compares this count with the pack's purchase limit, so it decides when the pack is
    // sold out.
    ++m_Saved.DBVipInfo.PurchasedDic[page.PrevilegeGiftId];
    Save();
    // A free pack has nothing to pay. The payment is still inside the transaction opened before
    // the grant.
    if (page.Price > 0) The<ItemManager>().Pay({{ItemReward, int(ItemIdEnum::Diamond), page.Price}}, "购买特权礼包");
    ShowGetReward(popup);
    Fire(DBVipReceiveEvent{{}, std::move(popup), 1});
}

// ---- Privileges

std::vector<const DRVipPrivilegeLib*> VipManager::OwnedPrivileges(VipPrevilegeEnum type) const
{
    std::vector<const DRVipPrivilegeLib*> owned;
    const DRVip* grade = GetDrVipById(GetPlayerCurrentVipId());
    // Keeps the order of the ids by type, not that of the grade's own list. This order decides
    // which privilege is the first for the methods that use only one.
    for (const int id : GetVipPrevilegeByType(type)) {
        const DRVipPrivilegeLib* row = TryGetVipPrevilegeById(id);
        if (grade && row && Contains(grade->VIPprivilege, id)) owned.push_back(row);
    }
    return owned;
}

int VipManager::VipBonus_Count(int count, VipPrevilegeEnum type) const
{
    const auto owned = OwnedPrivileges(type);
    // The value is a fixed addition: 3 tries with a value of 2 become 5.
    return owned.empty() ? count : count + int(owned[0]->Numericalvalue);
}

// Translates a daily mission into its privilege; a mission without one keeps its count.
int VipManager::VipBonus_Count(int count, DailyMissionType type) const
{
    switch (type) {
    case DailyMissionType::SPIDER: return VipBonus_Count(count, VipPrevilegeEnum::breakthroughMissionCount);
    case DailyMissionType::MINIGUN: return VipBonus_Count(count, VipPrevilegeEnum::expMissionCount);
    case DailyMissionType::RUNAWAy: return VipBonus_Count(count, VipPrevilegeEnum::moneyMissionCount);
    case DailyMissionType::ROADOFTRIAL: return VipBonus_Count(count, VipPrevilegeEnum::TrialLandCount);
    default: return count;
    }
}

int VipManager::VipBonus_Time(int seconds, VipPrevilegeEnum type) const
{
    const auto owned = OwnedPrivileges(type);
    // The privilege is given in hours: a value of 2 adds 7200 seconds. The cast comes first, so a
    // part of an hour is dropped.
    return owned.empty() ? seconds : seconds + int(owned[0]->Numericalvalue) * 3600;
}

bool VipManager::VipBonus_SpeedUp(VipPrevilegeEnum type, float& speed) const
{
    const auto owned = OwnedPrivileges(type);
    // Writes the speed in both cases, so the caller can use it as a factor without looking at the
    // result.
    speed = owned.empty() ? 1 : owned[0]->Numericalvalue;
    return !owned.empty();
}

bool VipManager::VipBonus_HasAds(VipPrevilegeEnum type) const { return !OwnedPrivileges(type).empty(); }

namespace {

// IdOf and the functions below let Apply read and change three types of rewards in the same way.
int IdOf(const VOUIItemInfo& cell) { return cell.ID; }
int IdOf(const VOItemInfo& item) { return item.Id; }
int IdOf(const VORewardInfo& reward) { return reward.ItemInfo.Id; }
bool IsItem(const VOUIItemInfo& cell) { return cell.Type == UIItemTypeEnum::OtherItem; }
bool IsItem(const VOItemInfo&) { return true; }
bool IsItem(const VORewardInfo& reward) { return reward.RewardType == ItemReward; }
int NumOf(const VOUIItemInfo& cell) { return cell.Number; }
int NumOf(const VOItemInfo& item) { return item.Num; }
int NumOf(const VORewardInfo& reward) { return reward.ItemInfo.Num; }
void SetNum(VOUIItemInfo& cell, int num) { cell.SetNumber(num); }
void SetNum(VOItemInfo& item, int num) { item.Num = num; }
void SetNum(VORewardInfo& reward, int num) { reward.ItemInfo.Num = num; }
void MarkVip(VOUIItemInfo& cell) { cell.IsVip = true; }
void MarkVip(VOItemInfo& item) { item.IsVip = true; }
void MarkVip(VORewardInfo& reward) { reward.ItemInfo.IsVip = true; }

int BonusOf(const DRVipPrivilegeLib& privilege, int amount)
{
    const float value = privilege.Numericalvalue;
    // A value of 500 per mille on an amount of 40 gives 20; a fixed value ignores the amount.
    return privilege.IsPerMille() ? ShareOf(value / 1000, amount) : int(value);
}

// A fixed bonus raises the entry itself, while a per mille bonus becomes a separate entry marked
// as VIP. For 40 items, a fixed 5 gives one entry of 45, and 500 per mille gives 40 and a VIP
// entry of 20.
template <class T>
void Apply(const DRVipPrivilegeLib& privilege, std::vector<T>& list)
{
    const bool isForOne = privilege.IsFor(DRVipPrivilegeLib::OneItem);
    // Collected apart from the list, because growing the list inside the loop would invalidate
    // `entry` and visit the new entries, too.
    std::vector<T> added;
    for (T& entry : list) {
        if (isForOne && IdOf(entry) != privilege.RewardType.at(1)) continue;
        // Entries that are not items, such as heroes, get no bonus.
        const int bonus = IsItem(entry) ? BonusOf(privilege, NumOf(entry)) : 0;
        if (bonus != 0 && !privilege.IsPerMille()) {
            SetNum(entry, NumOf(entry) + bonus);
        } else if (bonus >= 1) {
            T& copy = added.emplace_back(entry.CopySelf());
            SetNum(copy, bonus);
            MarkVip(copy);
        }
        // A bonus for one item is given once, even if the item appears in several entries.
        if (isForOne) break;
    }
    list.insert(list.end(), added.begin(), added.end());
}

}

void VipManager::VipBonus_Reward(std::vector<VOUIItemInfo>& rewards, VipPrevilegeEnum type) const
{
    // Each privilege works on the list that the one before it has left, including the VIP entries
    // added there.
    for (const DRVipPrivilegeLib* privilege : OwnedPrivileges(type)) Apply(*privilege, rewards);
}
void VipManager::VipBonus_Reward(std::vector<VOItemInfo>& rewards, VipPrevilegeEnum type) const
{
    for (const DRVipPrivilegeLib* privilege : OwnedPrivileges(type)) Apply(*privilege, rewards);
}
void VipManager::VipBonus_Reward(std::vector<VORewardInfo>& rewards, VipPrevilegeEnum type) const
{
    for (const DRVipPrivilegeLib* privilege : OwnedPrivileges(type)) Apply(*privilege, rewards);
}

std::vector<DBRewardInfo> VipManager::VipBonus_RewardNew(const DBRewardInfo& reward, VipPrevilegeEnum type) const
{
    std::vector<DBRewardInfo> all{reward};
    const auto owned = OwnedPrivileges(type);
    // Heroes are never multiplied.
    if (owned.empty() || reward.rewardType == RoleReward) return all;
    const DRVipPrivilegeLib& privilege = *owned[0];
    // The reference stays valid because nothing is added to the vector after this.
    DBRewardInfo& more = all.emplace_back(reward.CopySelf());
    more.isVip = true;
    // Unlike VipBonus_Reward, this leaves the first entry as it is for fixed bonuses, too: 10 with
    // a fixed 5 gives 10 and 5.
    if (privilege.IsFor(DRVipPrivilegeLib::AllRewards)) more.num = BonusOf(privilege, reward.num);
    if (more.num < 1) all.pop_back(); // the bonus was rounded down to 0
    return all;
}

// Translates a battle mode into its reward privilege; in other modes the rewards stay as they are.
void VipManager::VipBonus_Reward(std::vector<VORewardInfo>& rewards, BattleModeEnum mode) const
{
    switch (mode) {
    case BattleModeEnum::SPIDER: return VipBonus_Reward(rewards, VipPrevilegeEnum::breakThroughReward);
    case BattleModeEnum::MINIGUN: return VipBonus_Reward(rewards, VipPrevilegeEnum::expMissionReward);
    case BattleModeEnum::RUNAWAY: return VipBonus_Reward(rewards, VipPrevilegeEnum::monenyMissionReward);
    case BattleModeEnum::ROADOFTRIAL: return VipBonus_Reward(rewards, VipPrevilegeEnum::TrialRoadReward);
    default: return;
    }
}

}
