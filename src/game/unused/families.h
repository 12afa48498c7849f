/*
 * Maps numbers to table columns through pointers to members that are fixed at compile time. Get
 * searches for the number in the column's name, while GetAt counts positions from 0, so the two
 * differ when a family does not start at 1. Both return a reference into the row, which must
 * outlive it, and both rely on Fail not returning.
 */
#pragma once
#include "engine/base/text.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/goods.h"

#include <array>

// Access to table columns whose names only differ in a number ("Hangupbonus1", "Hangupbonus2"), by number or by
// position.
namespace game {

template <class Row, class Value, size_t Count>
struct Family {
    struct Member {
        int Number;
        Value Row::*Column;
    };
    // Completes the error text, as in "GetRole2Lib with invalid id '1'."
    const char* Name;
    std::array<Member, Count> Members;

    constexpr int Size() const { return int(Count); }
    const Value& Get(const Row& row, int id) const
    {
        for (const Member& member : Members) {
            if (member.Number == id) return row.*member.Column;
        }
        engine::Fail("Get{0} with invalid id '{1}'.", Name, id);
    }
    const Value& GetAt(const Row& row, int index) const
    {
        if (index < 0 || index >= Size()) engine::Fail("Get{0}At with invalid index '{1}'.", Name, index);
        return row.*Members[size_t(index)].Column;
    }
};

inline constexpr Family<DRMonsterBase, float, 1> MoveSpeedFamily{"MoveSpeed", {{{1, &DRMonsterBase::MoveSpeed1}}}};
inline constexpr Family<DROffLineReward, IntLists, 2> HangupbonusFamily{
    "Hangupbonus", {{{1, &DROffLineReward::Hangupbonus1}, {2, &DROffLineReward::Hangupbonus2}}}};
// The only column has number 2: Get(row, 2) and GetAt(row, 0) return Role2Lib2, and Get(row, 1)
// fails.
inline constexpr Family<DRRecruitLib, IntLists, 1> RecruitRole2LibFamily{"Role2Lib",
                                                                         {{{2, &DRRecruitLib::Role2Lib2}}}};
inline constexpr Family<DRAdsReward, IntLists, 1> AdsRole2LibFamily{"Role2Lib", {{{2, &DRAdsReward::Role2Lib2}}}};

}
