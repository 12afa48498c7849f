#pragma once
#include "game/data/cell_readers.h"

#include <climits>
#include <set>

namespace game {

struct WaveRow;

// The enemies of a battle, or of a part of it, as its mode reads them from the tables.
struct EnemyPlan {
    enum class KillRule { // which enemies have to be killed
        All,              // the player must kill all enemies, including those that other enemies spawn
        RequiredNumber,   // the player must kill the required number of enemies, no matter which
        WaveEnemies,      // enemies from triggers and summoned enemies may survive; all others must be killed
    } Rule = KillRule::All;

    std::vector<Wave> Waves;                               // the first wave spawns when the battle or part begins
    std::vector<IntLists> NormalLibraries, EliteLibraries; // one library per wave: [monster, weight]
    TextLists Triggers; // [trigger, enemies, seconds to spawn them]; a trigger's last entry is used
    // [monster, weight] per trigger, in firing order; the last list is never used
    std::vector<IntLists> TriggerLibraries;
    bool AreTriggersAlike = false; // true: all triggers use the first list of TriggerLibraries
    int Boss = 0;                  // spawns when all other enemies are dead; 0: no boss
    int RequiredKills = 0;         // 0: all enemies of the waves
    int MaxActive = INT_MAX;       // with this many active enemies, no other enemy wakes and no wave begins
    bool IsNeedActiveEnemyLessLimitCreateEnemy = true; // the next wave begins early if few enemies are left

    EnemyPlan() = default;
    explicit EnemyPlan(const WaveRow& row, size_t numbers = 7); // numbers: values per wave in the row
    int TargetEnemyNumber() const;
    std::set<int> Monsters() const; // every monster that can spawn
};

}
