#pragma once
#include "game/data/rows/row.h"

// A column says beside its field which values it accepts; the packer refuses all others:
//
//     a("BattleId", Naming(BattleId, "BattleBase"))
//
//   "BattleBase"               a row of that table; "Plot.PlotGroup" a row with that value in that column
//   "EnemyType", "Enemy"       what code has names for, listed in tools/pack/references.cpp
//   "text_name_monster_{0}"    a text; {Chapter} is another column of the row
//   "objects/Enemy/{0}.json"   a file of content/
//   "Icon_Common/{0}"          a picture, as forms name it; one that is made of a sign names that: "ui/signs/….svg"
//   "seconds>0"                a number above 0; without the bound any value, the name only describes it
//   "[MonsterBase, weight]"    a list, or lists, of exactly these values
//   "5 of [Item, count]"       exactly 5 entries
//   "[1, Item, count] or …"    one of them; 1-3 is a range, 'OpenForm' that word
//   "none or …"                also 0, a negative number, or an empty cell or list, which others refuse
//   "RechargeType=Chest […]"   only for rows with that value there
//   "… and …"                  all of them
namespace game {

inline constexpr const char* AnyReward = "[1, Item, count] or [2, NewRoleBase, count] or [Item, count]";
inline constexpr const char* AnyEnemy = "[MonsterBase, weight]";
inline constexpr const char* AnyEnemyOrNone = "none or [MonsterBase, weight]";

inline void (*HearNames)(const char* column, const char* what) = nullptr; // the packer's; the game has none

template <class T>
struct Named {
    T& Value;
    const char* What;
    void Field(Archive& a, const char* column) const
    {
        if (HearNames) HearNames(column, What);
        a(column, Value);
    }
};
template <class T>
const Named<T> Naming(T& value, const char* what)
{
    return {value, what};
}

}
