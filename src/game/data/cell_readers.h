#pragma once
#include "engine/base/pool.h"
#include "game/data/cell_types.h"

namespace engine {
struct DataRow;
}

// What stands in the cells of tables, read once, so that nobody else counts positions. A cell that is none of this
// is an error with its row: `ReadRewards(stage, stage.RewardCommon)`.
namespace game {

using engine::DataRow;

enum RewardKind { ItemReward = 1, RoleReward = 2 };
enum LevelReward { LevelItem = 1, LevelFunction, LevelHero, LevelFunctionLevel }; // the first with a count
struct Reward {
    int Kind = ItemReward, Id = 0, Count = 0;
    bool operator==(const Reward&) const = default;
};
struct Weighted {
    int Id = 0, Min = 1, Max = 1, Weight = 0;
    bool operator==(const Weighted&) const = default;
};
using Library = engine::PooledVector<Weighted>; // of which one is drawn
struct Range {
    int Min = 0, Max = 0; // both included
    bool operator==(const Range&) const = default;
};
struct Wave {
    int Normal = 0, Elite = 0;
    float Seconds = 0; // over which they come
    int AirDropStrategy = 0;
    float Pause = 0; // before the next
    int ComposeStrategy = 0;
    int BornPoints = 0; // above 0 they come in a rush, from so many; in the story the id of a refresh circle
    bool operator==(const Wave&) const = default;
};

std::vector<Reward> ReadRewards(const DataRow& row, const IntLists& cell);      // [kind, id, count] or [item, count]
std::vector<Reward> ReadLevelRewards(const DataRow& row, const IntLists& cell); // of player levels, see LevelReward
std::vector<Reward> ReadCosts(const DataRow& row, const IntLists& cell);        // [_, item, count]
Library ReadLibrary(const DataRow& row, const IntLists& cell); // [id, weight] or [id, min, max, weight]
Library ReadDrops(const DataRow& row, const IntLists& cell);   // [_, item, min, max, …, weight]
Range ReadRange(const DataRow& row, const Ints& cell);
std::vector<Wave> ReadWaves(const DataRow& row, const IntLists& cell);
std::vector<Wave> ReadWaves(const DataRow& row, const IntLists& cell, size_t numbers); // 6: without the last one

}
