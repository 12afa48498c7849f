#pragma once
#include "engine/base/fields.h"

namespace engine {

namespace detail {
std::string WriteContentJson(void* value, void (*serialize)(Archive&, void*));
}

// Returns JSON in the format of content files: one line per field, enumerations by name.
template <class T>
std::string WriteContentJson(const T& value)
{
    return detail::WriteContentJson(const_cast<T*>(&value), detail::SerializeAs<T>);
}

}
