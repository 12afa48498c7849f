/*
 * Writes values into texts with placeholders, and reads numbers, colors, words and UTF-8
 * characters from text. FormatValues finds the placeholders and hands each format to
 * FormatValue::Append, which writes a single value. Split, Words and Trim return views, so the
 * text passed to them must outlive the result.
 */
#include "engine/base/text.h"

#include "engine/base/name.h"

#include <charconv>
#include <cmath>
#include <cstdio>

namespace engine {

FormatValue::FormatValue(const Name& value) : m_Kind(Kind::Text), m_Text(value.Text()) {}

namespace {

// Returns the number in a format such as "D2", or `fallback` if the format contains no number.
int Digits(std::string_view format, int fallback)
{
    int digits = fallback;
    // from_chars leaves `digits` unchanged if it finds no number, so "F" and "Fx" both give the
    // fallback.
    if (format.size() > 1) std::from_chars(format.data() + 1, format.data() + format.size(), digits);
    // The largest double has 309 digits before the point. With a sign, a point and 99 decimals it
    // still fits the buffer of AppendFixed.
    return std::min(digits, 99);
}

void AppendFixed(std::string& out, double value, int decimals)
{
    char buffer[512];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed, decimals);
    out.append(buffer, end.ptr);
}

}

void FormatValue::Append(std::string& out, std::string_view format) const
{
    // Only the chosen word is written, not the value: 1 gives "day" and 2 gives "days".
    if (const size_t cut = format.find('/'); cut != format.npos) { // singular and plural: "{0:day/days}"
        const bool isOne = m_Kind == Kind::Text      ? m_Text == "1"
                           : m_Kind == Kind::Integer ? m_Integer == 1
                                                     : m_Float == 1;
        out += isOne ? format.substr(0, cut) : format.substr(cut + 1);
        return;
    }
    // Clearing this bit turns a lowercase ASCII letter into uppercase, so "f1" works like "F1".
    // '0' and '#' become control characters that match no kind.
    const char kind = format.empty() ? 0 : char(format[0] & ~0x20);
    if (m_Kind == Kind::Text) {
        out += m_Text;
    } else if (kind == 'F' || kind == 'N' || kind == 'P') {
        const double value = m_Kind == Kind::Integer ? double(m_Integer) : m_Float;
        // 0.256 with "P1" becomes 25.6 and is written as "25.6%".
        AppendFixed(out, kind == 'P' ? value * 100 : value, Digits(format, 2));
        if (kind == 'P') out += '%';
    } else if (!format.empty() && (format[0] == '0' || format[0] == '#')) { // a number format: "00", "0.0", "0.##"
        const double value = m_Kind == Kind::Integer ? double(m_Integer) : m_Float;
        const size_t point = format.find('.');
        std::string number;
        AppendFixed(number, std::abs(value), point == format.npos ? 0 : int(format.size() - point - 1));
        // Each '#' at the end of the format permits the removal of one trailing zero. With "0.##",
        // 1.5 is first "1.50" and then "1.5", while 2 goes from "2.00" to "2." and loses its point
        // below.
        for (size_t i = format.size();
             point != format.npos && i-- > point && format[i] == '#' && number.back() == '0';)
            number.pop_back();
        if (number.back() == '.') number.pop_back();
        // Both lengths count the characters before the point, or all of them if there is none.
        // With "00", 7 has whole = 1 and wanted = 2, so one zero is added: "07".
        const size_t whole = std::min(number.find('.'), number.size()), wanted = std::min(point, format.size());
        if (value < 0) out += '-';
        out.append(wanted > whole ? wanted - whole : 0, '0');
        out += number;
    } else if (m_Kind == Kind::Integer) {
        std::string number = std::to_string(std::abs(m_Integer));
        // The sign is written before the padding and does not count as a digit: -7 with "D3" gives
        // "-007".
        if (m_Integer < 0) out += '-';
        if (kind == 'D') out.append(std::max(0, Digits(format, 1) - int(number.size())), '0');
        out += number;
    } else {
        char buffer[64];
        // These precisions hide the rounding noise of each type: 0.1f is written as 0.1, not
        // 0.100000001.
        std::snprintf(buffer, sizeof buffer, m_Kind == Kind::Float ? "%.7g" : "%.15g", m_Float);
        for (char* c = buffer; *c; ++c)
            if (*c == ',') *c = '.'; // some languages use a decimal comma
        out += buffer;
    }
}

std::string_view FormatValues(std::string_view text, std::span<const FormatValue> values)
{
    thread_local std::string out; // static, so that it keeps its memory between calls
    // This overwrites the previous result, so neither `text` nor a value may be a view of it.
    out.clear();
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '{') {
            out += text[i];
            continue;
        }
        const size_t end = text.find('}', i);
        int index = -1;
        const auto number = end == text.npos ? std::from_chars_result{}
                                             : std::from_chars(text.data() + i + 1, text.data() + end, index);
        // Without a '}' the first test succeeds, and the empty `number` is never read. An index
        // that is still -1 means no number followed the brace, so "{name}" is copied as it is.
        if (end == text.npos || index < 0 || (number.ptr != text.data() + end && *number.ptr != ':')) {
            out += text[i]; // not a placeholder: copy the character
            continue;
        }
        // For "{1:D2}" the number ends at the colon, so `format` is ":D2" and becomes "D2" once
        // the colon is removed.
        std::string_view format(number.ptr, size_t(text.data() + end - number.ptr));
        if (!format.empty()) format.remove_prefix(1);
        if (size_t(index) < values.size()) values[size_t(index)].Append(out, format);
        i = end;
    }
    return out;
}

// Returns the highest index plus one, not the number of placeholders: "{2} {0}" gives 3. An
// unsigned index makes from_chars reject a minus sign.
size_t CountPlaceholders(std::string_view text)
{
    size_t count = 0;
    for (size_t i = text.find('{'); i != text.npos; i = text.find('{', i + 1)) {
        size_t index = 0;
        const auto number = std::from_chars(text.data() + i + 1, text.data() + text.size(), index);
        if (number.ec == std::errc() && number.ptr < text.data() + text.size() &&
            (*number.ptr == '}' || *number.ptr == ':'))
            count = std::max(count, index + 1);
    }
    return count;
}

template <class T>
std::optional<T> ReadNumber(std::string_view text)
{
    text = Trim(text);
    // from_chars does not accept a leading plus.
    if (text.starts_with('+')) text.remove_prefix(1);
    T value{};
    const auto end = std::from_chars(text.data(), text.data() + text.size(), value);
    // The number must reach the end of the text, so "5 kg" is rejected instead of being read as 5.
    if (text.empty() || end.ec != std::errc{} || end.ptr != text.data() + text.size()) return {};
    return value;
}
// The template is defined only in this source file, so each type used elsewhere needs an
// instantiation here.
template std::optional<int> ReadNumber(std::string_view);
template std::optional<float> ReadNumber(std::string_view);
template std::optional<double> ReadNumber(std::string_view);

namespace {
template <class T>
T ToNumber(std::string_view text, const char* what)
{
    if (const auto number = ReadNumber<T>(text)) return *number;
    Fail("\"{0}\" is not {1}", text, what);
}
}

int ToInt(std::string_view text) { return ToNumber<int>(text, "a whole number"); }
float ToFloat(std::string_view text) { return ToNumber<float>(text, "a number"); }
double ToDouble(std::string_view text) { return ToNumber<double>(text, "a number"); }

std::optional<Color> ReadColor(std::string_view text)
{
    if (text.empty() || text[0] != '#') return {};
    if (text.size() == 4 || text.size() == 5) { // #RGB: double each digit
        std::string whole = "#";
        // "#F80" becomes "#FF8800", and a fourth digit for alpha is doubled in the same way.
        for (const char digit : text.substr(1)) whole.append(2, digit);
        return ReadColor(whole);
    }
    if (text.size() != 7 && text.size() != 9) return {};
    uint32_t bits = 0;
    const auto end = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
    // Parsing stops at the first character that is not a hexadecimal digit, so "#12345G" is
    // rejected.
    if (end.ptr != text.data() + text.size()) return {};
    // Without alpha the color is opaque: FF8800 becomes FF8800FF, which puts red in the top byte
    // as in the long form.
    if (text.size() == 7) bits = bits << 8 | 0xFF;
    return Color{float(bits >> 24) / 255, float(bits >> 16 & 255) / 255, float(bits >> 8 & 255) / 255,
                 float(bits & 255) / 255};
}

std::string NumberText(float value)
{
    std::string out;
    FormatValue(value).Append(out, {});
    return out;
}

std::vector<std::string_view> Split(std::string_view text, char separator)
{
    std::vector<std::string_view> pieces;
    for (size_t begin = 0;;) {
        const size_t end = text.find(separator, begin);
        // For the last piece `end` is npos, and substr shortens the huge length to the rest of the
        // text. "a,,b" gives "a", "" and "b"; an empty text gives one empty piece.
        pieces.push_back(text.substr(begin, end - begin));
        if (end == text.npos) return pieces;
        begin = end + 1;
    }
}

std::vector<std::string_view> Words(std::string_view text)
{
    std::vector<std::string_view> words = Split(Trim(text), ' ');
    // Repeated spaces leave empty pieces. Tabs and line breaks inside the text do not separate
    // words.
    std::erase(words, "");
    return words;
}

std::string_view Trim(std::string_view text)
{
    constexpr std::string_view white = " \t\r\n";
    const size_t begin = text.find_first_not_of(white);
    return begin == text.npos ? std::string_view{} : text.substr(begin, text.find_last_not_of(white) - begin + 1);
}

std::string Replace(std::string text, std::string_view what, std::string_view with)
{
    // Continues after the inserted text, so replacing "a" with "aa" ends. An empty `what` would
    // match everywhere and is therefore ignored.
    for (size_t at = 0; !what.empty() && (at = text.find(what, at)) != text.npos; at += with.size())
        text.replace(at, what.size(), with);
    return text;
}

int Utf8Next(std::string_view text, size_t& at)
{
    // Reading past the end gives 0, which is not a continuation byte, so a character that is cut
    // off is reported as invalid.
    const auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : 0; };
    const int first = byte(at++);
    const int more = first < 0x80                    ? 0
                     : first >= 0xC2 && first < 0xE0 ? 1
                     : (first & 0xF0) == 0xE0        ? 2
                     : first >= 0xF0 && first < 0xF5 ? 3
                                                     : -1;
    // `at` has moved by just one byte here, as it has for a bad continuation byte below, so
    // reading resumes at the next byte.
    if (more <= 0) return more == 0 ? first : 0xFFFD;
    // Keeps the data bits of the first byte: 5, 4 or 3 for one, two or three more bytes. C3 A9
    // gives 3, then 3 << 6 | 0x29 = 0xE9.
    int character = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if ((byte(at + size_t(i)) & 0xC0) != 0x80) return 0xFFFD;
        character = character << 6 | (byte(at + size_t(i)) & 0x3F);
    }
    at += size_t(more);
    return character;
}

}
