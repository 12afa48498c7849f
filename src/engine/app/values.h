#pragma once
#include "engine/base/text.h"

#include <map>
#include <string>
#include <type_traits>
#include <variant>

namespace engine {

// Named values in memory: int, bool, float or text. `The<Values>()` passes data between procedures, forms and
// battles.
class Values {
public:
    using Value = std::variant<int, bool, float, std::string>;
    template <class T>
    using Kept = std::conditional_t<std::is_convertible_v<T, std::string>, std::string, T>;

    // Returns the value. If it is missing or has another type, stores and returns `otherwise`.
    template <class T>
    Kept<T> Get(const std::string& name, const T& otherwise)
    {
        if (const Kept<T>* value = Find<T>(name)) return *value;
        Set(name, otherwise);
        return Kept<T>(otherwise);
    }
    template <class T>
    const Kept<T>& Need(const std::string& name) const // throws if the value is missing
    {
        if (const Kept<T>* value = Find<T>(name)) return *value;
        Fail("there is no value \"{0}\"", name);
    }
    template <class T>
    const Kept<T>* Find(const std::string& name) const
    {
        const auto found = m_Values.find(name);
        return found == m_Values.end() ? nullptr : std::get_if<Kept<T>>(&found->second);
    }
    template <class T>
    void Set(const std::string& name, const T& value)
    {
        m_Values.insert_or_assign(name, Value(Kept<T>(value)));
    }
    bool Has(const std::string& name) const { return m_Values.contains(name); }
    void Remove(const std::string& name) { m_Values.erase(name); }

private:
    std::map<std::string, Value, std::less<>> m_Values;
};

}
