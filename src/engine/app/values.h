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
    using StoredType = std::conditional_t<std::is_convertible_v<T, std::string>, std::string, T>;

    // Returns the value. If it is missing or has another type, stores and returns `fallback`.
    template <class T>
    StoredType<T> Get(const std::string& name, const T& fallback)
    {
        if (const StoredType<T>* value = Find<T>(name)) return *value;
        Set(name, fallback);
        return StoredType<T>(fallback);
    }
    template <class T>
    const StoredType<T>& Need(const std::string& name) const // throws if the value is missing
    {
        if (const StoredType<T>* value = Find<T>(name)) return *value;
        Fail("there is no value \"{0}\"", name);
    }
    template <class T>
    const StoredType<T>* Find(const std::string& name) const
    {
        const auto found = m_Values.find(name);
        return found == m_Values.end() ? nullptr : std::get_if<StoredType<T>>(&found->second);
    }
    template <class T>
    void Set(const std::string& name, const T& value)
    {
        m_Values.insert_or_assign(name, Value(StoredType<T>(value)));
    }
    bool Has(const std::string& name) const { return m_Values.contains(name); }
    void Remove(const std::string& name) { m_Values.erase(name); }

private:
    std::map<std::string, Value, std::less<>> m_Values;
};

}
