#pragma once
#include "engine/app/tables.h"
#include "engine/base/log.h"

#include <functional>

// Saved ids whose rows were removed from the tables by an update. What the player owns stays in the save but is
// ignored; progress and offers with such ids are deleted. The log names each id once.
namespace game {

template <class Row>
const Row* KnownRow(const char* what, int id) // null: the row does not exist any more
{
    const Row* row = engine::Rows<Row>().Find(id);
    if (!row)
        engine::LogOnce(engine::Level::Warning, "{0} {1} is saved but missing in the tables, ignored", what, id);
    return row;
}

template <class Row, class Saved, class Id> // `id`: member of Saved that contains the row's id
void DropUnknown(const char* what, std::vector<Saved>& list, Id id)
{
    std::erase_if(list, [&](const Saved& one) { return !KnownRow<Row>(what, std::invoke(id, one)); });
}

}
