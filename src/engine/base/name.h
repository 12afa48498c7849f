#pragma once
#include <compare>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

// A text with a number, which makes comparisons fast. Create each name only once:
//     static const Name isMove{"IsMove"};
class Name {
public:
    constexpr Name() = default;
    Name(const char* text) : Name(std::string_view(text)) {}
    Name(const std::string& text) : Name(std::string_view(text)) {}
    explicit Name(std::string_view text);

    const std::string& Text() const;
    int Number() const { return m_Number; } // each text has its own number from 0, valid until the program ends
    bool IsEmpty() const { return m_Number == 0; }
    bool operator==(const Name&) const = default;
    auto operator<=>(const Name&) const = default;

private:
    int m_Number = 0;
};

}

template <>
struct std::hash<engine::Name> {
    size_t operator()(engine::Name name) const { return size_t(name.Number()); }
};
