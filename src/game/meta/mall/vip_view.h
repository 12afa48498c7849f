#pragma once
#include "game/save/records/mall_records.h"
#include "game/save/views/item_view.h"

#include <string>
#include <vector>

// One VIP grade as its page shows it.
namespace game {

struct DRVip;

struct VOPreviewInfo { // a grade in the bar above
    int id = 0, grade = 0;
    bool showRed = false, isShowAdFreeIcon = false;
    int RoleIconId = 0; // a hero in its pack; 0: none
};

struct VOPrevilegeInfo {
    int showType = 0; // 0 what comes next, 1 new at this grade, 2 more than before, 3 as before
    std::string desc;
    float val = 0;
    bool icon = false; // it spares the player adverts
};

struct VOVipInfo {
    std::vector<VOPreviewInfo> AllVipPreviewInfo; // by grade, from 0 on
    int VipId = 0, Grade = 0, GradeExp = 0;
    int PlayerGrade = 0, PlayerExp = 0;
    enum { Passed, Current, Later };
    int GradeStatus = Passed; // compared with the player's grade
    bool CanBuyPrevilegeGift = false;
    int Price = 0, OriginPrice = 0; // of its pack
    std::vector<VOPrevilegeInfo> PrivilegeList;
    std::vector<VOUIItemInfo> DaliyReward, PrivilegeReward;
    int PrevilegeGiftId = 0; // row of RechargeLib

    VOVipInfo() = default;
    VOVipInfo(const DRVip& row, const DBVipInfo& saved);
};

// A privilege in a player's words: "Tin boxes a day: +1".
std::string PrivilegeText(int privilegeId);

}
