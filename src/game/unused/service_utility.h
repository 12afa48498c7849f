#pragma once
#include "engine/base/fields.h"
#include "engine/base/text.h"
#include "game/save/db_service.h"

#include <string>

// Converts lists of records to text, one record per line, and obfuscates texts.
namespace game {

namespace ServiceUtility {

constexpr char GetLineSeparator() { return '\n'; }

template <class T>
void AppendData(std::string& text, const T& data)
{
    text += engine::WriteJson(data) + GetLineSeparator();
}

}

inline std::string GetXorText(const std::string& origin) // invalid characters become U+FFFD
{
    const std::string bytes = GetXorBytes(origin);
    std::string text;
    for (size_t at = 0; at < bytes.size();) {
        const size_t from = at;
        if (engine::Utf8Next(bytes, at) == 0xFFFD)
            text += "\xEF\xBF\xBD";
        else
            text += bytes.substr(from, at - from);
    }
    return text;
}

}
