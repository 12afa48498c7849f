#pragma once
#include "engine/app/tables.h"
#include "game/data/register.h"

// Loads a table with rows made by the test instead of a file:
// `PutRows<DRCardPool>(3, [](auto& row, int i) { row.Id = i, row.CardRewardUnlock = 10 * i; });`
template <class Row, class F>
void PutRows(int count, F set)
{
    auto& tables = engine::The<engine::Tables>();
    if (tables.Classes.Names().empty()) game::RegisterRows(tables.Classes);
    std::string bytes;
    for (int i = 0; i < count; ++i) {
        Row row;
        set(row, i);
        engine::AppendRow(bytes, row);
    }
    tables.Read(engine::TypeName<Row>().substr(2), bytes);
}

// Lets a test change a loaded row, or one of its fields: `Edit(GetDRChapterStage(1011)).BattleRoleLimited = 1;`
template <class T>
T& Edit(const T& row)
{
    return const_cast<T&>(row);
}
