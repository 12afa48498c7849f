/*
 * Works out which monsters a given one can bring into a battle. Splits come from a fixed table,
 * summons from the skills in the monster's data row.
 */
#include "game/battle/enemies/spawned_by.h"

#include "engine/app/tables.h"
#include "engine/base/text.h"
#include "game/core/engine_names.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

namespace game {

int SplitsInto(int monsterId)
{
    // Chains are followed for one step: 32010 gives 20200, and 20200 must be asked for itself to
    // get 20100.
    constexpr std::pair<int, int> children[] = {{32010, 20200}, {32011, 20201}, {32012, 20206}, {32013, 20107},
                                                {20200, 20100}, {20202, 20100}, {20204, 20100}, {20206, 20100},
                                                {20201, 20101}, {20203, 20101}, {20205, 20101}, {20207, 20101}};
    for (const auto& [parent, child] : children) {
        if (parent == monsterId) return child;
    }
    return 0;
}

std::vector<int> SpawnedBy(int monsterId)
{
    constexpr int MirrorSkill = 6004, Mirror = 100;
    std::vector<int> ids;
    if (const int child = SplitsInto(monsterId); child > 0) ids.push_back(child);
    const DRMonsterBase* row = engine::Rows<DRMonsterBase>().Find(monsterId);
    for (const int calls : {30101, 30102}) { // summoning skills; OtherParams has the id of the summoned monster
        // A monster without a data row can still have a split child, so a missing row skips the
        // summons instead of ending the search.
        if (!row || !Contains(row->Skill, calls)) continue;
        // The id is the second parameter, at index 1. Two skills that summon the same monster
        // would list it twice.
        ids.push_back(engine::ToInt(GetDRMonsterSkill(calls).OtherParams.at(1)));
    }
    if (row && Contains(row->Skill, MirrorSkill)) ids.push_back(Mirror);
    return ids;
}

}
