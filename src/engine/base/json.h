#pragma once
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

enum class JsonKind : unsigned char { Null, True, False, Number, Text, List, Object };

// Parsed JSON. Values keep their line number for error messages about content files. `//` comments are allowed.
struct Json {
    JsonKind Kind = JsonKind::Null;
    int Line = 0;
    std::string Text;                                  // a text's content; a number as written in the file
    std::vector<std::pair<std::string, Json>> Members; // members of an object; items of a list, whose names are empty

    Json(); // defined in json.cpp, because clang reports an error for an implicit constructor
    const Json* Find(std::string_view name) const; // null: not found, or this is not an object
    bool IsBool() const { return Kind == JsonKind::True || Kind == JsonKind::False; }
};

struct JsonError : std::runtime_error {
    JsonError(int line, const std::string& text) : std::runtime_error(text), Line(line) {}
    int Line;
};

Json ParseJson(std::string_view text);                        // throws a JsonError if the text is invalid
void AppendJsonText(std::string& out, std::string_view text); // appends `text` with quotes and escapes

}
