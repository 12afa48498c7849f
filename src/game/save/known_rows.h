#pragma once
#include "engine/app/tables.h"
#include "engine/base/log.h"

#include <functional>

// Rows that an update took out of the tables while players still have them saved. What they own stays in the file and
// is passed over; what only counts or offers something is dropped. The log names each once.
namespace game {

template <class Row>
const Row* KnownRow(const char* what, int id) // none: no table knows it
{
    const Row* row = engine::Rows<Row>().Find(id);
    if (!row) engine::LogOnce(engine::Level::Warning, "{0} {1} is saved, but no table knows it", what, id);
    return row;
}

template <class Row, class Saved, class Id> // `id`: the member that names the row
void DropUnknown(const char* what, std::vector<Saved>& list, Id id)
{
    std::erase_if(list, [&](const Saved& one) { return !KnownRow<Row>(what, std::invoke(id, one)); });
}

}
