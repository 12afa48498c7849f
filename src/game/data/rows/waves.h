#pragma once
#include "game/data/rows/column_rules.h"

namespace game {

// Common first columns of all tables with waves of enemies.
struct WaveRow : DataRow {
    IntLists NaturalRefresh;                       // see ReadWaves; the first wave exists when the battle starts
    std::vector<IntLists> NaturalRefreshLibNormal; // [normal enemy, weight] for each wave
    std::vector<IntLists> NaturalRefreshLibElite;  // [elite, weight] for each wave

protected:
    Archive& WaveFields(Archive& a)
    {
        a("Id", Id)(
            "NaturalRefresh",
            WithRule(
                NaturalRefresh,
                "[normal, elite, seconds, none or AirDropStrategy, pause, none or BattleRoleComposeStrategy, ...]"));
        a("NaturalRefreshLibNormal", WithRule(NaturalRefreshLibNormal, AnyEnemy));
        return a("NaturalRefreshLibElite", WithRule(NaturalRefreshLibElite, AnyEnemy));
    }
};

}
