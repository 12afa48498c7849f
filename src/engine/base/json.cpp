/*
 * Parses JSON text into a tree of Json values in one pass, and escapes texts for writing.
 * ParseValue and ParseMembers call each other for nested values. The parsing methods share one
 * position and one line counter, so each must stop right behind what it has consumed. The first
 * mistake ends the parsing with a JsonError that carries the current line. Beyond standard JSON,
 * `//` comments count as space and a leading byte order mark is skipped.
 */
#include "engine/base/json.h"

#include "engine/base/text.h"

#include <charconv>

namespace engine {

namespace {

class Parser {
public:
    explicit Parser(std::string_view text) : m_Text(text) {}

    Json ParseDocument()
    {
        if (m_Text.starts_with("\xEF\xBB\xBF")) m_At = 3;
        Json value = ParseValue(0);
        SkipSpace();
        // Without this check, text such as `{} 5` would pass as an empty object.
        if (m_At < m_Text.size()) ThrowError("unexpected text after the end");
        return value;
    }

private:
    [[noreturn]] void ThrowError(const std::string& what) const { throw JsonError(m_Line, what); }
    // Returns '\0' at the end of the text, so callers can compare without a range check. Where the
    // message depends on it, they test `m_At` to tell the end from a wrong character.
    char Peek() const { return m_At < m_Text.size() ? m_Text[m_At] : '\0'; }

    void SkipSpace()
    {
        for (; m_At < m_Text.size(); ++m_At) {
            const char c = m_Text[m_At];
            if (c == '/' && m_Text.substr(m_At, 2) == "//") {
                // Stops on the line break itself; the loop's `++m_At` then steps over it. That is
                // why the line is counted here and not by the branch below.
                m_At = std::min(m_Text.find('\n', m_At), m_Text.size());
                if (m_At == m_Text.size()) return;
                ++m_Line;
            } else if (c == '\n') {
                ++m_Line;
            } else if (c != ' ' && c != '\t' && c != '\r') {
                return;
            }
        }
    }

    Json ParseValue(int depth)
    {
        // Limits the recursion, so deeply nested input gives an error and does not exhaust the
        // stack. The outermost value has depth 0 and its members 1; depth 201 throws.
        if (depth > 200) ThrowError("nested too deep");
        SkipSpace();
        Json value;
        // Taken after the space is skipped, so it is the line on which the value begins.
        value.Line = m_Line;
        const char c = Peek();
        if (c == '{' || c == '[') {
            value.Kind = c == '{' ? JsonKind::Object : JsonKind::List;
            ParseMembers(value, c == '{' ? '}' : ']', depth);
        } else if (c == '"') {
            value.Kind = JsonKind::Text;
            value.Text = ParseText();
        } else if (c == '-' || (c >= '0' && c <= '9')) {
            const size_t begin = m_At;
            // Collects everything that could belong to a number and lets from_chars judge it:
            // `1-2` is collected whole, but the conversion stops after `1`, which is an error.
            while (m_At < m_Text.size() &&
                   std::string_view("+-.eE0123456789").find(m_Text[m_At]) != std::string_view::npos)
                ++m_At;
            value.Kind = JsonKind::Number;
            // The digits are kept as text, because the reader decides later whether they become an
            // integer or a floating-point number. The double below serves only as a check.
            value.Text = m_Text.substr(begin, m_At - begin);
            double number = 0;
            const auto end = std::from_chars(value.Text.data(), value.Text.data() + value.Text.size(), number);
            if (end.ptr != value.Text.data() + value.Text.size())
                ThrowError("\"" + value.Text + "\" is not a number");
        } else if (SkipWord("true")) {
            value.Kind = JsonKind::True;
        } else if (SkipWord("false")) {
            value.Kind = JsonKind::False;
        } else if (!SkipWord("null")) {
            ThrowError(m_At >= m_Text.size() ? "unexpected end" : "a value was expected");
        }
        return value;
    }

    // Compares only the beginning: `truest` matches `true`, and the remaining `st` then fails
    // because the caller expects a comma or an end. Nothing is consumed without a match.
    bool SkipWord(std::string_view word)
    {
        if (m_Text.substr(m_At, word.size()) != word) return false;
        m_At += word.size();
        return true;
    }

    // Reads objects and lists alike, from the opening bracket to behind the closing one. List
    // items get an empty name. Duplicate names are all kept, in the order of the text.
    void ParseMembers(Json& value, char close, int depth)
    {
        ++m_At;
        for (SkipSpace(); Peek() != close; SkipSpace()) {
            std::string name;
            if (close == '}') {
                if (Peek() != '"') ThrowError("a name in quotes was expected");
                name = ParseText();
                SkipSpace();
                if (Peek() != ':') ThrowError("a colon was expected after \"" + name + "\"");
                ++m_At;
            }
            value.Members.emplace_back(std::move(name), ParseValue(depth + 1));
            SkipSpace();
            if (Peek() == ',') {
                ++m_At;
                SkipSpace();
                // Without this, the loop condition would accept `[1,]` as a complete list.
                if (Peek() == close) ThrowError("a value was expected after the comma");
            } else if (Peek() != close) {
                ThrowError(m_At >= m_Text.size() ? "unexpected end" : "a comma was expected");
            }
        }
        ++m_At;
    }

    // Reads exactly four digits: `00e9` gives 0xE9, while `12` and `12G4` throw. The unsigned type
    // matters, as from_chars would accept a minus sign for an int.
    int ParseHex4()
    {
        unsigned code = 0;
        const std::string_view digits = m_Text.substr(std::min(m_At, m_Text.size()), 4);
        const auto end = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
        if (digits.size() < 4 || end.ptr != digits.data() + 4) ThrowError("\\u needs four hexadecimal digits");
        m_At += 4;
        return int(code);
    }

    std::string ParseText()
    {
        std::string out;
        for (++m_At;;) {
            // A raw line break is refused inside a text, so `m_Line` needs no counting here and a
            // forgotten quote is reported on its own line.
            if (m_At >= m_Text.size() || m_Text[m_At] == '\n') ThrowError("a text without its closing quote");
            const char c = m_Text[m_At++];
            if (c == '"') return out;
            if (c != '\\') {
                out += c;
                continue;
            }
            const char escaped = Peek();
            ++m_At;
            constexpr std::string_view from = "\"\\/bfnrt", to = "\"\\/\b\f\n\r\t";
            if (escaped == 'u') {
                int code = ParseHex4();
                if (code >= 0xD800 && code < 0xDC00 && m_Text.substr(m_At, 2) == "\\u") {
                    m_At += 2;
                    const int low = ParseHex4();
                    code =
                        low >= 0xDC00 && low < 0xE000 ? 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00) : 0xFFFD;
                }
                AppendUtf8(out, code);
            } else if (const size_t i = from.find(escaped); escaped && i != from.npos) {
                out += to[i];
            } else {
                ThrowError("an unknown character after \\");
            }
        }
    }

    // The first byte tells the length and each further byte carries six bits: 0xE9 becomes C3 A9,
    // and 0x1F600 becomes F0 9F 98 80.
    static void AppendUtf8(std::string& out, int code)
    {
        if (code < 0x80) {
            out += char(code);
        } else if (code < 0x800) {
            out += char(0xC0 | code >> 6);
            out += char(0x80 | (code & 0x3F));
        } else if (code < 0x10000) {
            out += char(0xE0 | code >> 12);
            out += char(0x80 | (code >> 6 & 0x3F));
            out += char(0x80 | (code & 0x3F));
        } else {
            out += char(0xF0 | code >> 18);
            out += char(0x80 | (code >> 12 & 0x3F));
            out += char(0x80 | (code >> 6 & 0x3F));
            out += char(0x80 | (code & 0x3F));
        }
    }

    std::string_view m_Text;
    size_t m_At = 0;
    int m_Line = 1;
};

}

Json::Json() = default;

// Returns the first of several members with the same name. The pointer leads into `Members` and
// becomes invalid when that list changes or is destroyed.
const Json* Json::Find(std::string_view name) const
{
    if (Kind != JsonKind::Object) return nullptr;
    for (const auto& [key, value] : Members) {
        if (key == name) return &value;
    }
    return nullptr;
}

Json ParseJson(std::string_view text) { return Parser(text).ParseDocument(); }

// Appends to `out` and adds the quotes itself, so callers pass the bare text.
void AppendJsonText(std::string& out, std::string_view text)
{
    out += '"';
    for (const char c : text) {
        switch (c) {
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        case '\n': out += "\\n"; break;
        case '\r': out += "\\r"; break;
        case '\t': out += "\\t"; break;
        case '\b': out += "\\b"; break;
        case '\f': out += "\\f"; break;
        default:
            if (uint8_t(c) < 0x20) {
                constexpr char digits[] = "0123456789abcdef";
                out += "\\u00";
                out += digits[c >> 4];
                out += digits[c & 15];
            } else {
                out += c;
            }
        }
    }
    out += '"';
}

}
