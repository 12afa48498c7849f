#pragma once
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

enum class JsonKind : unsigned char { Null, True, False, Number, Text, List, Object };

// Parsed JSON that remembers its lines, for messages about content. `//` comments are allowed.
struct Json {
    JsonKind Kind = JsonKind::Null;
    int Line = 0;
    std::string Text;                                  // of a text; of a number, as it was written
    std::vector<std::pair<std::string, Json>> Members; // of a list with empty names

    const Json* Find(std::string_view name) const; // of an object, else none
    bool IsBool() const { return Kind == JsonKind::True || Kind == JsonKind::False; }
};

struct JsonError : std::runtime_error {
    JsonError(int line, const std::string& text) : std::runtime_error(text), Line(line) {}
    int Line;
};

Json ParseJson(std::string_view text);                        // JsonError
void AppendJsonText(std::string& out, std::string_view text); // in quotes

}
