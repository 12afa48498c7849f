#pragma once
#include "engine/base/date.h"
#include "engine/base/math.h"

#include <functional>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class Name;

// A value for a placeholder such as {0} in a text.
class FormatValue {
public:
    FormatValue(int value) : m_Kind(Kind::Integer), m_Integer(value) {}
    FormatValue(unsigned value) : m_Kind(Kind::Integer), m_Integer(value) {}
    FormatValue(long value) : m_Kind(Kind::Integer), m_Integer(value) {}
    FormatValue(long long value) : m_Kind(Kind::Integer), m_Integer(value) {}
    FormatValue(unsigned long value) : m_Kind(Kind::Integer), m_Integer((long long)(value)) {}
    FormatValue(float value) : m_Kind(Kind::Float), m_Float(value) {}
    FormatValue(double value) : m_Kind(Kind::Double), m_Float(value) {}
    FormatValue(bool value) : m_Kind(Kind::Text), m_Text(value ? "True" : "False") {}
    FormatValue(const char* value) : m_Kind(Kind::Text), m_Text(value ? value : "") {}
    FormatValue(std::string_view value) : m_Kind(Kind::Text), m_Text(value) {}
    FormatValue(const std::string& value) : m_Kind(Kind::Text), m_Text(value) {}
    FormatValue(const Name& value);
    template <class E>
    requires std::is_enum_v<E> FormatValue(E value) : m_Kind(Kind::Integer), m_Integer((long long)(value)) {}

    void Append(std::string& out, std::string_view format) const;

private:
    enum class Kind { Integer, Float, Double, Text } m_Kind;
    long long m_Integer = 0;
    double m_Float = 0;
    std::string_view m_Text;
};

// Like Format, with the values in a list. The result is valid until this thread formats another text.
std::string_view FormatValues(std::string_view text, std::span<const FormatValue> values);
size_t CountPlaceholders(std::string_view text); // number of values that {0} to {n} need

// Like Format, but does not copy the result, which is valid until this thread formats another text.
template <class... A>
std::string_view FormatWithoutCopy(std::string_view text, const A&... values)
{
    if constexpr (sizeof...(values) == 0) {
        return text;
    } else {
        const FormatValue list[] = {FormatValue(values)...};
        return FormatValues(text, list);
    }
}

// Replaces placeholders such as "{0}", "{1:D2}" and "{0:F1}". Never fails: ignores extra values and removes
// placeholders without a value.
template <class... A>
std::string Format(std::string_view text, const A&... values)
{
    return std::string(FormatWithoutCopy(text, values...));
}

template <class T>
std::optional<T> ReadNumber(std::string_view text); // T: int, float or double; nullopt: not exactly one number
int ToInt(std::string_view text);                   // throws an error that quotes the text if it is invalid
float ToFloat(std::string_view text);
double ToDouble(std::string_view text);
std::optional<Color> ReadColor(std::string_view text); // accepts #RRGGBB, #RRGGBBAA, #RGB and #RGBA
std::string NumberText(float value);                   // at most 7 digits, no trailing zeros: 20, 1.5
std::vector<std::string_view> Split(std::string_view text, char separator); // the result includes empty pieces
std::vector<std::string_view> Words(std::string_view text);                 // separated by one or more spaces
std::string_view Trim(std::string_view text);
std::string Replace(std::string text, std::string_view what, std::string_view with);

// Joins texts or numbers: "1, 2, 3". `what` returns the text of a piece: a function, or a member such as
// &Problem::Text.
template <class L, class F = std::identity>
std::string Join(const L& pieces, std::string_view separator, F what = {})
{
    std::string out;
    bool isFirst = true;
    for (const auto& piece : pieces) {
        if (!std::exchange(isFirst, false)) out += separator;
        const auto& text = std::invoke(what, piece);
        FormatValue(text).Append(out, {});
    }
    return out;
}

int Utf8Next(std::string_view text, size_t& at); // reads a character and moves `at` to the next; 0xFFFD: invalid

// Throws a std::runtime_error. Its text is formatted like that of Format.
template <class... A>
[[noreturn]] void Fail(std::string_view text, const A&... values)
{
    throw std::runtime_error(Format(text, values...));
}

}
