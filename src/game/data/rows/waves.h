#pragma once
#include "game/data/rows/row.h"

namespace game {

// Tables that let enemies come in waves begin with these columns.
struct WaveRow : DataRow {
    IntLists NaturalRefresh;                       // see ReadWaves; the first stands there at the start
    std::vector<IntLists> NaturalRefreshLibNormal; // for each wave [monster, weight]
    std::vector<IntLists> NaturalRefreshLibElite;  // likewise

protected:
    Archive& WaveFields(Archive& a)
    {
        return a("Id", Id)("NaturalRefresh", NaturalRefresh)("NaturalRefreshLibNormal", NaturalRefreshLibNormal)(
            "NaturalRefreshLibElite", NaturalRefreshLibElite);
    }
};

}
