/*
 * Sums up which enemies a battle will bring and how many, from one wave row and the limits set on
 * the plan.
 */
#include "game/battle/population/enemy_plan.h"

#include "game/data/rows/waves.h"

namespace game {

EnemyPlan::EnemyPlan(const WaveRow& row, size_t numbers)
    : Waves(ReadWaves(row, row.NaturalRefresh, numbers)), NormalLibraries(row.NaturalRefreshLibNormal),
      EliteLibraries(row.NaturalRefreshLibElite)
{}

int EnemyPlan::TargetEnemyNumber() const
{
    // A required number of kills overrides the waves. Without one, waves of 10 + 2 and 15 + 3
    // enemies give 30.
    if (RequiredKills > 0) return RequiredKills;
    int sum = 0;
    for (const Wave& wave : Waves) sum += wave.Normal + wave.Elite;
    return sum;
}

std::set<int> EnemyPlan::Monsters() const
{
    std::set<int> ids;
    for (const auto* libraries : {&NormalLibraries, &EliteLibraries, &TriggerLibraries}) {
        for (const IntLists& library : *libraries) {
            for (const Ints& entry : library) ids.insert(entry.at(0));
        }
    }
    if (Boss > 0) ids.insert(Boss);
    return ids;
}

}
