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
    int RewardType = 0; // 0 daily gift, 1 pack of a grade
};

struct DBVipUpgradeEvent : DBResponseEvent {
    int VipId = 0;
};

// The VIP grade, and what its privileges add to counts, times and rewards.
class VipManager : public SavedFeature<VipSave> {
public:
    VipManager();

    int GetPlayerCurrentVipId() const { return m_Saved.DBVipInfo.CurrentVipId; }
    int GetPlayerCurrentVipGrade() const { return m_Saved.DBVipInfo.CurrentVipGrade; }
    bool IsVipLevelGreaterThan(int grade) const { return GetPlayerCurrentVipGrade() > grade; }
    bool IsEqualVipLevel(int grade) const { return GetPlayerCurrentVipGrade() == grade; }
    int GetPlayerVIpIdByGrade(int grade) const;
    int GetCommodityBuyTime(int goodsId) const;
    int GetNoAdsGrade() const; // the lowest that removes the adverts of normal stages
    void CollectExp(int exp);  // may rise several grades
    VOVipInfo GetVOVipInfo(int vipId) const;
    void CollectDaliyGift(int vipId); // of the player's own grade, once a day
    void BuyCommodity(int vipId);     // the pack of a grade that he has reached
    void ShowVipLevelUpTips();        // the last rise, once

    bool HasFreeGift() const;
    bool IsShowRedtag_Daily() const;
    bool IsShowRedtag_PrevilegeGift() const;

    // By the first privilege of that kind which the grade owns.
    int VipBonus_Count(int count, VipPrevilegeEnum type) const;
    int VipBonus_Count(int count, DailyMissionType type) const;
    int VipBonus_Time(int seconds, VipPrevilegeEnum type) const;
    bool VipBonus_SpeedUp(VipPrevilegeEnum type, float& speed) const;
    bool VipBonus_HasAds(VipPrevilegeEnum type) const;
    // By all of them: more of what is there, or entries of their own, marked VIP.
    void VipBonus_Reward(std::vector<VOUIItemInfo>& rewards, VipPrevilegeEnum type) const;
    void VipBonus_Reward(std::vector<VOItemInfo>& rewards, VipPrevilegeEnum type) const;
    void VipBonus_Reward(std::vector<VORewardInfo>& rewards, VipPrevilegeEnum type) const;
    void VipBonus_Reward(std::vector<VORewardInfo>& rewards, BattleModeEnum mode) const;
    std::vector<DBRewardInfo> VipBonus_RewardNew(const DBRewardInfo& reward, VipPrevilegeEnum type) const; // and more

private:
    void Create() override;
    void Complete() override;
    void Listen() override;
    std::vector<const DRVipPrivilegeLib*> Owned(VipPrevilegeEnum type) const;

    bool m_IsCanLevelUp = false;
    int m_BeforeVipId = 0;
};

}
