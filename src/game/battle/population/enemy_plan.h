#pragma once
#include "game/data/cell_readers.h"

#include <climits>
#include <set>

namespace game {

struct WaveRow;

// Who comes to a battle, or to a part of it, as its mode read it from the tables.
struct EnemyPlan {
    enum class Counted { // what is to be killed
        All,             // whoever comes, and whom others bring along
        Kills,           // so many, whoever they are
        Waves,           // those of the waves, and nobody else
    } Counts = Counted::All;

    std::vector<Wave> Waves;             // the first stands there from the start
    std::vector<IntLists> Normal, Elite; // a library for each: [monster, weight]
    TextLists Triggers;                  // [trigger, enemies, seconds]; the last one of a name counts
    std::vector<IntLists> TriggerLibs;   // for the first, second … that fires; the last one is never reached
    bool AreTriggersAlike = false;       // the first library serves all of them, however many fire
    int Boss = 0;                        // comes when all have fallen; 0: none
    int Kills = 0;                       // to be made; 0: the number of the waves
    int MostAwake = INT_MAX;             // with so many nobody wakes and no wave begins
    bool IsNeedActiveEnemyLessLimitCreateEnemy = true; // an empty field calls the next wave; else it has its time

    EnemyPlan() = default;
    explicit EnemyPlan(const WaveRow& row, size_t numbers = 7); // of each wave
    int TargetEnemyNumber() const;
    std::set<int> Monsters() const; // all who can come
};

}
