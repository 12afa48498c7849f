#pragma once
#include "game/core/enums/modes.h"
#include "game/meta/mall/vip_view.h"
#include "game/save/records/mall_records.h"
#include "game/save/reward_data.h"
#include "game/save/saved_feature.h"
#include "game/save/views/reward_view.h"

namespace game {

struct DRVip;
struct DRVipPrivilegeLib;
enum class VipPrevilegeEnum;

struct DBVipReceiveEvent : DBResponseEvent {
    CommonGetRewardFormData Reward;
    int RewardType = 0; // 0: daily gift, 1: pack of a VIP grade
};

struct DBVipUpgradeEvent : DBResponseEvent {
    int VipId = 0;
};

// The player's VIP grade, and the bonuses of its privileges on counts, times and rewards.
class VipManager : public SavedFeature<VipSave> {
public:
    VipManager();

    // At most the highest grade of the table, even if a newer version of the game has saved a higher one.
    int GetPlayerCurrentVipId() const;
    int GetPlayerCurrentVipGrade() const;
    bool IsVipLevelGreaterThan(int grade) const { return GetPlayerCurrentVipGrade() > grade; }
    bool IsEqualVipLevel(int grade) const { return GetPlayerCurrentVipGrade() == grade; }
    int GetPlayerVIpIdByGrade(int grade) const;
    int GetCommodityBuyTime(int goodsId) const;
    int GetNoAdsGrade() const; // lowest grade without adverts in normal stages
    void CollectExp(int exp);  // can raise the player by several VIP grades
    VOVipInfo GetVOVipInfo(int vipId) const;
    void CollectDaliyGift(int vipId); // only for the player's current grade, once a day
    void BuyCommodity(int vipId);     // buys the pack of a VIP grade that the player has reached
    void ShowVipLevelUpTips();        // shows the popup for a new VIP grade, once per upgrade

    bool HasFreeGift() const;
    bool IsShowRedtag_Daily() const;
    bool IsShowRedtag_PrevilegeGift() const;

    // VipBonus_Count to VipBonus_HasAds apply only the first privilege of `type` that the player's VIP grade has.
    int VipBonus_Count(int count, VipPrevilegeEnum type) const;
    int VipBonus_Count(int count, DailyMissionType type) const;
    int VipBonus_Time(int seconds, VipPrevilegeEnum type) const;
    bool VipBonus_SpeedUp(VipPrevilegeEnum type, float& speed) const;
    bool VipBonus_HasAds(VipPrevilegeEnum type) const;
    // VipBonus_Reward applies all privileges of `type`: it raises amounts or adds entries marked as VIP.
    void VipBonus_Reward(std::vector<VOUIItemInfo>& rewards, VipPrevilegeEnum type) const;
    void VipBonus_Reward(std::vector<VOItemInfo>& rewards, VipPrevilegeEnum type) const;
    void VipBonus_Reward(std::vector<VORewardInfo>& rewards, VipPrevilegeEnum type) const;
    void VipBonus_Reward(std::vector<VORewardInfo>& rewards, BattleModeEnum mode) const;
    // Returns the reward and, as a second entry, the bonus that the VIP grade adds to it, if any.
    std::vector<DBRewardInfo> VipBonus_RewardNew(const DBRewardInfo& reward, VipPrevilegeEnum type) const;

private:
    void CreateData() override;
    void OnLoaded() override;
    void Subscribe() override;
    std::vector<const DRVipPrivilegeLib*> OwnedPrivileges(VipPrevilegeEnum type) const;

    int m_BeforeVipId = 0; // grade before the upgrades that no popup has shown yet; 0: all were shown
};

}
