#pragma once
#include "engine/base/text.h"
#include "engine/base/type_names.h"

#include <map>
#include <memory>
#include <string>

namespace engine {

// Removes the prefix "GameMain." from the class names that content files use.
inline std::string_view ShortClassName(std::string_view name)
{
    constexpr std::string_view prefix = "GameMain.";
    return name.starts_with(prefix) ? name.substr(prefix.size()) : name;
}

// Creates objects by the names of their classes.
template <class Base>
class Registry {
public:
    Registry() = default;
    explicit Registry(void (*fill)(Registry&)) { fill(*this); }

    template <class... T>
    void Add() // registers classes under their own names
    {
        (Add<T>(TypeName<T>()), ...);
    }
    template <class T>
    void Add(const std::string& name)
    {
        m_Makers[name] = [] { return std::unique_ptr<Base>(std::make_unique<T>()); };
    }
    bool Has(std::string_view name) const { return m_Makers.contains(ShortClassName(name)); }
    std::unique_ptr<Base> Make(std::string_view name) const // throws if the name is unknown
    {
        const auto found = m_Makers.find(ShortClassName(name));
        if (found == m_Makers.end()) Fail("there is no class \"{0}\"", name);
        return found->second();
    }
    std::vector<std::string> Names() const
    {
        std::vector<std::string> names;
        for (const auto& [name, make] : m_Makers) names.push_back(name);
        return names;
    }

private:
    std::map<std::string, std::unique_ptr<Base> (*)(), std::less<>> m_Makers;
};

}
