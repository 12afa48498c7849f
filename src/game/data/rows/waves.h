#pragma once
#include "game/data/rows/names.h"

namespace game {

// Tables that let enemies come in waves begin with these columns.
struct WaveRow : DataRow {
    IntLists NaturalRefresh;                       // see ReadWaves; the first stands there at the start
    std::vector<IntLists> NaturalRefreshLibNormal; // for each wave [monster, weight]
    std::vector<IntLists> NaturalRefreshLibElite;  // likewise

protected:
    Archive& WaveFields(Archive& a)
    {
        a("Id", Id)(
            "NaturalRefresh",
            Naming(
                NaturalRefresh,
                "[normal, elite, seconds, none or AirDropStrategy, pause, none or BattleRoleComposeStrategy, ...]"));
        a("NaturalRefreshLibNormal", Naming(NaturalRefreshLibNormal, AnyEnemy));
        return a("NaturalRefreshLibElite", Naming(NaturalRefreshLibElite, AnyEnemy));
    }
};

}
