#pragma once
#include "engine/app/tables.h"
#include "engine/base/log.h"

#include <algorithm>
#include <functional>
#include <vector>

// Saved ids without a table row: an update has removed the row, or a newer release has saved the id. They stay in the
// save but are ignored. The log names each id once.
namespace game {

template <class Row>
const Row* FindRowOrLog(const char* kind, int id) // null: no such row
{
    const Row* row = engine::Rows<Row>().Find(id);
    if (!row)
        engine::LogOnce(engine::Level::Warning, "{0} {1} is saved but missing in the tables, ignored", kind, id);
    return row;
}

// Removes the entries without a row and returns them. `id`: member of Saved that contains the row's id.
template <class Row, class Saved, class Id>
std::vector<Saved> RemoveUnknown(const char* kind, std::vector<Saved>& list, Id id)
{
    const auto isKnown = [&](const Saved& one) { return FindRowOrLog<Row>(kind, std::invoke(id, one)) != nullptr; };
    const auto unknown = std::stable_partition(list.begin(), list.end(), isKnown);
    std::vector<Saved> removed(unknown, list.end());
    list.erase(unknown, list.end());
    return removed;
}

}
