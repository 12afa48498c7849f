/*
 * Times the loading of tables and a lookup by three columns on generated rows, whose bytes are
 * built before the timed loops begin.
 */
#include "game/data/rows/heroes.h"
#include "game/data/tables.h"
#include "tests/game/data/put_rows.h"

#include <benchmark/benchmark.h>

using namespace engine;
using namespace game;

namespace {

std::string Stars(int count)
{
    std::string bytes;
    for (int i = 0; i < count; ++i) {
        DRNewRoleStar row;
        row.Id = i + 1;
        // A role has 30 rows and a star five: i = 37 gives role 1002, star 1 and phase 2, a
        // combination no other row has.
        row.RoleId = 1001 + i / 30;
        row.RoleStar = i / 5 % 6;
        row.RoleStarPhase = i % 5;
        row.RoleStarCostSecond = {{1, 1001, 60 * i}, {1, 2007, i}};
        AppendRow(bytes, row);
    }
    return bytes;
}

// 70 tables with 10,000 rows in total.
void LoadAllTables(benchmark::State& state)
{
    const std::string bytes = Stars(143);
    for (auto _ : state) {
        auto& tables = The<Tables>();
        RegisterRows(tables.Classes);
        for (int i = 0; i < 70; ++i) tables.Read("NewRoleStar_" + std::to_string(i), bytes);
        EndServices();
    }
}
BENCHMARK(LoadAllTables)->Unit(benchmark::kMillisecond);

void LookUpByThreeColumns(benchmark::State& state)
{
    RegisterRows(The<Tables>().Classes);
    The<Tables>().Read("NewRoleStar", Stars(10000));
    int i = 0;
    for (auto _ : state) {
        // 7919 and 10000 share no factor, so the index reaches each row once before it repeats, in
        // scattered order.
        i = (i + 7919) % 10000;
        int id = GetDRRoleStarByRoleNew(1001 + i / 30, i / 5 % 6, i % 5).Id;
        benchmark::DoNotOptimize(id);
    }
    EndServices();
}
BENCHMARK(LookUpByThreeColumns);

}
