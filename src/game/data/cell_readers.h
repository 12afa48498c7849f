#pragma once
#include "engine/base/pool.h"
#include "game/data/cell_types.h"

namespace engine {
struct DataRow;
}

// Functions that convert table cells to records, so that no other code depends on the order of numbers in a cell.
// Each one throws an error that names the row if a cell has another form.
// Example: `ReadRewards(stage, stage.RewardCommon)`
namespace game {

using engine::DataRow;

enum RewardKind { ItemReward = 1, RoleReward = 2 };
// Kinds of rewards for a new player level. Only LevelItem has a count.
enum LevelReward { LevelItem = 1, LevelFunction, LevelHero, LevelFunctionLevel };
struct Reward {
    int Kind = ItemReward, Id = 0, Count = 0;
    bool operator==(const Reward&) const = default;
};
struct LibraryEntry {
    int Id = 0, Min = 1, Max = 1, Weight = 0;
    bool operator==(const LibraryEntry&) const = default;
};
using Library = engine::PooledVector<LibraryEntry>; // one entry is chosen at random by weight
struct Wave {
    int Normal = 0, Elite = 0;
    float Seconds = 0; // the wave's enemies spawn evenly over this time
    int AirDropStrategy = 0;
    float Pause = 0; // seconds until the next wave
    int ComposeStrategy = 0;
    int BornPoints = 0; // above 0: number of points where the wave spawns; story mode: RefreshId of a spawn group
    bool operator==(const Wave&) const = default;
};

std::vector<Reward> ReadRewards(const DataRow& row, const IntLists& cell); // reads [kind, id, count] or [item, count]
// Reads entries [LevelReward, id, count] of the table of player levels.
std::vector<Reward> ReadLevelRewards(const DataRow& row, const IntLists& cell);
std::vector<Reward> ReadCosts(const DataRow& row, const IntLists& cell); // reads [unused, item, count]
Library ReadLibrary(const DataRow& row, const IntLists& cell); // reads [id, weight] or [id, min, max, weight]
Library ReadDrops(const DataRow& row, const IntLists& cell);   // reads [unused, item, min, max, …, weight]
std::vector<Wave> ReadWaves(const DataRow& row, const IntLists& cell);
// `numbers`: how many numbers the cell has for each wave: 7, or 6 without BornPoints
std::vector<Wave> ReadWaves(const DataRow& row, const IntLists& cell, size_t numbers);

}
