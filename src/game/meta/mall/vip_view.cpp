/*
 * Turns table rows and the saved VIP state into the plain data and texts that the VIP page shows.
 * The constructor of VOVipInfo first works out the state of one grade and its pack, then uses this
 * for the previews of all grades, and finally collects the privileges in display order.
 * PrivilegeText builds the line for one privilege and also serves the popup for a new grade.
 */
#include "game/meta/mall/vip_view.h"

#include "engine/app/texts.h"
#include "game/core/engine_names.h"
#include "game/core/enums/lobby.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/goods.h"
#include "game/data/tables.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/reward_rows.h"

#include <algorithm>

namespace game {

namespace {

bool RemovesAdverts(VipPrevilegeEnum type)
{
    return type == VipPrevilegeEnum::normalNoAds || type == VipPrevilegeEnum::difficultNoAds;
}

VOPreviewInfo Preview(const DRVip& row, const VOVipInfo& shown)
{
    VOPreviewInfo preview{row.Id, row.VIPgrade, shown.CanBuyPrevilegeGift};
    // The icon appears from the player's grade upwards and only where the privilege is new, so
    // grades that merely keep it do not repeat it.
    preview.isShowAdFreeIcon = row.VIPgrade >= shown.PlayerGrade &&
                               std::any_of(row.VIPprivilege.begin(), row.VIPprivilege.end(), [&](int id) {
                                   const auto* privilege = TryGetVipPrevilegeById(id);
                                   return privilege && privilege->PrivilegeType == VipPrevilegeEnum::normalNoAds &&
                                          Contains(row.Newfeatures, id);
                               });
    if (row.VIPgiftbag < 1) return preview;
    for (const Ints& reward : GetDRRechargeLib(row.VIPgiftbag).RechargeItem) {
        // An entry starts with the reward type and the id. The first hero wins if the pack has
        // several.
        if (reward.at(0) == RoleReward && preview.RoleIconId == 0) preview.RoleIconId = reward.at(1);
    }
    return preview;
}

}

std::string PrivilegeText(int privilegeId)
{
    const DRVipPrivilegeLib* row = TryGetVipPrevilegeById(privilegeId);
    if (!row) return "";
    const std::string key = engine::Format("text_vip_{0}", int(row->PrivilegeType));
    // Values in per mille are shown in percent: 150 becomes 15.
    const bool isPerMille = row->IsPerMille() || row->PrivilegeType == VipPrevilegeEnum::receiveReward;
    const std::string value = "[color=#95e488]" +
                              engine::NumberText(isPerMille ? row->Numericalvalue / 10 : row->Numericalvalue) +
                              "[/color]";
    // Removing adverts has no amount, so this text takes no value.
    if (RemovesAdverts(row->PrivilegeType)) return engine::Text(key + "_1");
    if (row->PrivilegeType == VipPrevilegeEnum::receiveReward)
        return engine::Text(key, engine::Text(engine::Format("text_name_item_{0}", row->RewardType.at(1))), value);
    return engine::Text(key, value);
}

VOVipInfo::VOVipInfo(const DRVip& row, const DBVipInfo& saved)
    : VipId(row.Id), Grade(row.VIPgrade), GradeExp(row.Levelupexperience), PlayerGrade(saved.CurrentVipGrade),
      PlayerExp(saved.CurrentVipExp), PrevilegeGiftId(row.VIPgiftbag)
{
    GradeStatus = Grade == PlayerGrade ? Current : Grade > PlayerGrade ? Later : Passed;
    if (const DRVipDaliy* daily = TryGetVipDaliyById(row.Dailypack))
        DaliyReward = RewardUtility::ParseRewardCells(*daily, daily->VIPpackage);
    // Grade 0 has no pack to look up; its price stays 0 and nothing can be bought.
    if (Grade >= 1) {
        const DRRechargeLib& pack = GetDRRechargeLib(row.VIPgiftbag);
        PrivilegeReward = RewardUtility::ParseRewardCells(pack, pack.RechargeItem);
        Price = int(pack.RechargePrice.at(2));
        OriginPrice = pack.Originalprice;
        const int* bought = saved.PurchasedDic.Find(pack.Id);
        // A pack that was never bought has no entry and counts as 0 purchases.
        CanBuyPrevilegeGift = pack.RechargeTimes > (bought ? *bought : 0);
    }
    // Must follow the lines above, because Preview reads PlayerGrade and CanBuyPrevilegeGift from
    // this object.
    for (const DRVip* one : GetAllVip()) AllVipPreviewInfo.push_back(Preview(*one, *this));

    const auto add = [this](int id, int type) {
        const DRVipPrivilegeLib* privilege = TryGetVipPrevilegeById(id);
        if (!privilege) return;
        PrivilegeList.push_back(
            {type, PrivilegeText(id), privilege->Numericalvalue, RemovesAdverts(privilege->PrivilegeType)});
    };
    // Improved wins over new if a privilege is listed as both.
    for (const int id : row.VIPprivilege)
        add(id, Contains(row.Upfeatures, id) ? 2 : Contains(row.Newfeatures, id) ? 1 : 3);
    if (row.Previewfunction != 0) add(row.Previewfunction, 0);
    // Puts the preview of a later grade first, then new, improved and unchanged privileges; a
    // stable sort keeps the table's order within each group.
    std::stable_sort(PrivilegeList.begin(), PrivilegeList.end(),
                     [](const auto& a, const auto& b) { return a.showType < b.showType; });
}

}
