#pragma once
#include "engine/app/tables.h"

namespace game {

using engine::Rows;

// Returns `rows`. Throws the error `missing`, filled with `keys`, if there are none.
template <class List, class... Keys>
List RequireRows(List rows, const char* missing, const Keys&... keys)
{
    if (rows.empty()) engine::Fail(missing, keys...);
    return rows;
}

}
