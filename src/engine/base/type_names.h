#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <utility>

// Names of types and enumeration values as text. They are read from the compiler, so that no list of names is needed.
namespace engine {

namespace detail {

template <auto Value>
constexpr std::string_view ValueName()
{
    // For example "… [with auto Value = game::Side::Left; …", or "(game::Side)7" for a value without a name.
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("Value = ") + 8);
    text = text.substr(0, text.find_first_of(";]"));
    return text.front() == '(' ? std::string_view() : text.substr(text.rfind(':') + 1);
}

template <class T>
constexpr std::string_view ShortTypeName()
{
    std::string_view text = __PRETTY_FUNCTION__; // for example "… [with T = game::DRItem; …"
    text.remove_prefix(text.find("T = ") + 4);
    text = text.substr(0, text.find_first_of(";]"));
    return text.substr(text.rfind(':') + 1);
}

}

// A class's own name, without its namespace.
template <class T>
std::string TypeName()
{
    return std::string(detail::ShortTypeName<T>());
}
std::string TypeName(std::type_index type); // the name of any type, with its namespace

// Returns the names of the values from 0 to `Last`, indexed by value; "": no such value.
// Meant for `constexpr auto EnumNames(Side) { return engine::NamesUpTo<Side::Right>(); }`.
template <auto Last>
constexpr std::array<std::string_view, size_t(Last) + 1> NamesUpTo()
{
    return []<size_t... I>(std::index_sequence<I...>)
    {
        return std::array<std::string_view, sizeof...(I)>{detail::ValueName<decltype(Last)(I)>()...};
    }
    (std::make_index_sequence<size_t(Last) + 1>());
}

template <class E>
std::string_view NameOf(E value) // "" for a value without a name
{
    static constexpr auto names = EnumNames(E{});
    return size_t(value) < names.size() ? names[size_t(value)] : std::string_view();
}

template <class E>
std::optional<E> FromName(std::string_view name)
{
    static constexpr auto names = EnumNames(E{});
    for (size_t i = 0; i < names.size(); ++i) {
        if (!name.empty() && names[i] == name) return E(i);
    }
    return {};
}

}
