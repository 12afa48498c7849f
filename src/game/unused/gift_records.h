#pragma once
#include "game/save/records/mall_records.h"

// Gifts of the shop that no module saves yet.
namespace game {

struct DBGiftBag { // a gift that expires
    int purchased = 0;
    DateTime endTime;
    bool enbled = true;
    bool freeGift = false;  // true: the player has taken the gift's free part
    int RoleOrBattleId = 0; // id of the hero or battle that the gift belongs to

    DBGiftBag() = default;
    DBGiftBag(float seconds, int roleOrBattleId)
        : endTime(engine::The<engine::Calendar>().Now() + TimeSpan::Seconds(seconds)), RoleOrBattleId(roleOrBattleId)
    {}
    void Fields(Archive& a)
    {
        a("purchased", purchased)("endTime", endTime)("enbled", enbled)("freeGift", freeGift);
        a("RoleOrBattleId", RoleOrBattleId);
    }
};

struct DBDailyGiftInfo : DBTimeGiftInfo {};

struct DBTimeLimitGiftInfo : DBTimeGiftInfo {
    int CurrentGiftId = 0;
    bool HasGift = false;
    void Fields(Archive& a)
    {
        DBTimeGiftInfo::Fields(a);
        a("CurrentGiftId", CurrentGiftId)("HasGift", HasGift);
    }
};

struct DBValuableGiftInfo : DBMallBaseInfo {};

}
