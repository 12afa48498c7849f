#pragma once
#include "engine/app/tables.h"

namespace game {

using engine::Rows;

// For lists that must not be empty.
template <class List, class... Keys>
List RequireRows(List rows, const char* missing, const Keys&... keys)
{
    if (rows.empty()) engine::Fail(missing, keys...);
    return rows;
}

}
