#pragma once
#include "engine/base/fields.h"

namespace engine {

namespace detail {
std::string WriteContent(void* value, void (*serialize)(Archive&, void*));
}

// Returns JSON in the format of content files: one line per field, enumerations by name.
template <class T>
std::string WriteContent(const T& value)
{
    return detail::WriteContent(const_cast<T*>(&value), detail::SerializeAs<T>);
}

}
