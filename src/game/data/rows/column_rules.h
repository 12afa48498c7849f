#pragma once
#include "game/data/rows/row.h"

// Each column declares beside its field which values it accepts. The packer reports an error for every other value:
//
//     a("BattleId", WithRule(BattleId, "BattleBase"))
//
//   "BattleBase"               id of a row in that table; "Plot.PlotGroup": value in that column of the table
//   "EnemyType", "Enemy"       a name defined in code; tools/pack/references.cpp lists these
//   "text_name_monster_{0}"    a text key; {0} is this value, {Chapter} another column of the row
//   "objects/Enemy/{0}.json"   a file in content/
//   "Icon_Common/{0}"          a picture, named as in forms; "ui/signs/….svg" if it is made from a sign
//   "seconds>0"                a number above 0; without ">0" any number, the word only describes it
//   "[MonsterBase, weight]"    a list of exactly these values, or several such lists
//   "5 of [Item, count]"       exactly 5 lists
//   "[1, Item, count] or …"    one of the alternatives; 1-3 is a range, 'OpenForm' a fixed word
//   "none or …"                also 0, a negative number, or an empty cell or list; an error otherwise
//   "RechargeType=Chest […]"   applies only to rows with that value in column RechargeType
//   "… and …"                  the value must meet every condition
namespace game {

inline constexpr const char* AnyReward = "[1, Item, count] or [2, NewRoleBase, count] or [Item, count]";
inline constexpr const char* AnyEnemy = "[MonsterBase, weight]";
inline constexpr const char* AnyEnemyOrNone = "none or [MonsterBase, weight]";

// Called for each column with its rule. Only the packer sets this function; in the game it is null.
inline void (*NoteColumnRule)(const char* column, const char* rule) = nullptr;

template <class T>
struct ColumnWithRule {
    T& Value;
    const char* Rule;
    void Field(Archive& a, const char* column) const
    {
        if (NoteColumnRule) NoteColumnRule(column, Rule);
        a(column, Value);
    }
};
template <class T>
const ColumnWithRule<T> WithRule(T& value, const char* rule)
{
    return {value, rule};
}

}
