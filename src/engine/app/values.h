#pragma once
#include "engine/base/text.h"

#include <map>
#include <string>
#include <type_traits>
#include <variant>

namespace engine {

// An int, bool, float or text by name, in memory. `The<Values>()` is what procedures, forms and battles hand on.
class Values {
public:
    using Value = std::variant<int, bool, float, std::string>;
    template <class T>
    using Kept = std::conditional_t<std::is_convertible_v<T, std::string>, std::string, T>;

    // Missing, or of another kind: stores `otherwise` and gives it.
    template <class T>
    Kept<T> Get(const std::string& name, const T& otherwise)
    {
        if (const Kept<T>* value = Find<T>(name)) return *value;
        Set(name, otherwise);
        return Kept<T>(otherwise);
    }
    template <class T>
    const Kept<T>& Need(const std::string& name) const // missing: an error with the name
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
