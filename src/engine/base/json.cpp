#include "engine/base/json.h"

#include "engine/base/text.h"

#include <charconv>

namespace engine {

namespace {

class Parser {
public:
    explicit Parser(std::string_view text) : m_Text(text) {}

    Json Whole()
    {
        if (m_Text.starts_with("\xEF\xBB\xBF")) m_At = 3;
        Json value = Value(0);
        Skip();
        if (m_At < m_Text.size()) Bad("unexpected text after the end");
        return value;
    }

private:
    [[noreturn]] void Bad(const std::string& what) const { throw JsonError(m_Line, what); }
    char Peek() const { return m_At < m_Text.size() ? m_Text[m_At] : '\0'; }

    void Skip()
    {
        for (; m_At < m_Text.size(); ++m_At) {
            const char c = m_Text[m_At];
            if (c == '/' && m_Text.substr(m_At, 2) == "//") {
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

    Json Value(int depth)
    {
        if (depth > 200) Bad("nested too deep");
        Skip();
        Json value;
        value.Line = m_Line;
        const char c = Peek();
        if (c == '{' || c == '[') {
            value.Kind = c == '{' ? JsonKind::Object : JsonKind::List;
            Members(value, c == '{' ? '}' : ']', depth);
        } else if (c == '"') {
            value.Kind = JsonKind::Text;
            value.Text = Quoted();
        } else if (c == '-' || (c >= '0' && c <= '9')) {
            const size_t begin = m_At;
            while (m_At < m_Text.size() &&
                   std::string_view("+-.eE0123456789").find(m_Text[m_At]) != std::string_view::npos)
                ++m_At;
            value.Kind = JsonKind::Number;
            value.Text = m_Text.substr(begin, m_At - begin);
            double number = 0;
            const auto end = std::from_chars(value.Text.data(), value.Text.data() + value.Text.size(), number);
            if (end.ptr != value.Text.data() + value.Text.size()) Bad("\"" + value.Text + "\" is not a number");
        } else if (Word("true")) {
            value.Kind = JsonKind::True;
        } else if (Word("false")) {
            value.Kind = JsonKind::False;
        } else if (!Word("null")) {
            Bad(m_At >= m_Text.size() ? "unexpected end" : "a value was expected");
        }
        return value;
    }

    bool Word(std::string_view word)
    {
        if (m_Text.substr(m_At, word.size()) != word) return false;
        m_At += word.size();
        return true;
    }

    void Members(Json& value, char close, int depth)
    {
        ++m_At;
        for (Skip(); Peek() != close; Skip()) {
            std::string name;
            if (close == '}') {
                if (Peek() != '"') Bad("a name in quotes was expected");
                name = Quoted();
                Skip();
                if (Peek() != ':') Bad("a colon was expected after \"" + name + "\"");
                ++m_At;
            }
            value.Members.emplace_back(std::move(name), Value(depth + 1));
            Skip();
            if (Peek() == ',') {
                ++m_At;
                Skip();
                if (Peek() == close) Bad("a value was expected after the comma");
            } else if (Peek() != close) {
                Bad(m_At >= m_Text.size() ? "unexpected end" : "a comma was expected");
            }
        }
        ++m_At;
    }

    int Hex4()
    {
        unsigned code = 0;
        const std::string_view digits = m_Text.substr(std::min(m_At, m_Text.size()), 4);
        const auto end = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
        if (digits.size() < 4 || end.ptr != digits.data() + 4) Bad("\\u needs four hexadecimal digits");
        m_At += 4;
        return int(code);
    }

    std::string Quoted()
    {
        std::string out;
        for (++m_At;;) {
            if (m_At >= m_Text.size() || m_Text[m_At] == '\n') Bad("a text without its closing quote");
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
                int code = Hex4();
                if (code >= 0xD800 && code < 0xDC00 && m_Text.substr(m_At, 2) == "\\u") {
                    m_At += 2;
                    const int low = Hex4();
                    code =
                        low >= 0xDC00 && low < 0xE000 ? 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00) : 0xFFFD;
                }
                AppendUtf8(out, code);
            } else if (const size_t i = from.find(escaped); escaped && i != from.npos) {
                out += to[i];
            } else {
                Bad("an unknown character after \\");
            }
        }
    }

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

const Json* Json::Find(std::string_view name) const
{
    if (Kind != JsonKind::Object) return nullptr;
    for (const auto& [key, value] : Members) {
        if (key == name) return &value;
    }
    return nullptr;
}

Json ParseJson(std::string_view text) { return Parser(text).Whole(); }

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
