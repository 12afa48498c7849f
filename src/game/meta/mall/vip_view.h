#pragma once
#include "game/save/records/mall_records.h"
#include "game/save/views/item_view.h"

#include <string>
#include <vector>

// The data of one VIP grade for the VIP page.
namespace game {

struct DRVip;

// A VIP grade in the list of all VIP grades.
struct VOPreviewInfo {
    int id = 0, grade = 0;
    bool showRed = false, isShowAdFreeIcon = false;
    int RoleIconId = 0; // hero in the grade's pack; 0: no hero
};

struct VOPrevilegeInfo {
    int showType = 0; // state of the privilege: 0 preview of a later VIP grade, 1 new, 2 improved, 3 unchanged
    std::string desc;
    float val = 0;
    bool icon = false; // true for privileges that remove adverts
};

struct VOVipInfo {
    std::vector<VOPreviewInfo> AllVipPreviewInfo; // all grades, starting at 0
    int VipId = 0, Grade = 0, GradeExp = 0;
    int PlayerGrade = 0, PlayerExp = 0;
    enum { Passed, Current, Later };
    int GradeStatus = Passed; // this grade compared with the player's grade
    bool CanBuyPrevilegeGift = false;
    int Price = 0, OriginPrice = 0; // current and original price of the grade's pack, in diamonds
    std::vector<VOPrevilegeInfo> PrivilegeList;
    std::vector<VOUIItemInfo> DaliyReward, PrivilegeReward;
    int PrevilegeGiftId = 0; // id of the grade's pack in RechargeLib

    VOVipInfo() = default;
    VOVipInfo(const DRVip& row, const DBVipInfo& saved);
};

// Returns the privilege as text for the player: "Tin boxes a day: +1".
std::string PrivilegeText(int privilegeId);

}
