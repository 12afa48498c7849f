#pragma once
#include "engine/app/tables.h"

namespace game {

using engine::Rows;

// Returns `rows`. If `rows` is empty, throws the error text `missing` with `keys` inserted.
template <class List, class... Keys>
List RequireRows(List rows, const char* missing, const Keys&... keys)
{
    if (rows.empty()) engine::Fail(missing, keys...);
    return rows;
}

}
