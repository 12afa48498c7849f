#pragma once
#include "engine/base/ordered_map.h"

#include <memory>
#include <string>
#include <type_traits>

namespace engine {

class FolderLock;

// The player's settings on this device, stored in a file of the data folder. Changes apply immediately; Save and the
// destructor write them to the file.
class Settings {
public:
    static constexpr const char* FileName = "Settings.json";
    ~Settings();
    void SetFolder(const std::string& folder); // reads the folder's settings; renames an unreadable file

    // Returns `fallback` for a missing value, without storing it.
    template <class T>
    T Get(const std::string& name, const T& fallback) const
    {
        const std::string* text = m_Values.Find(name);
        if (!text) return fallback;
        if constexpr (std::is_same_v<T, bool>)
            return *text == "True" || (*text != "False" && fallback);
        else if constexpr (std::is_integral_v<T>)
            return T(ReadNumber<int>(*text).value_or(int(fallback)));
        else if constexpr (std::is_floating_point_v<T>)
            return T(ReadNumber<float>(*text).value_or(float(fallback)));
        else
            return *text;
    }
    std::string Get(const std::string& name, const char* fallback) const { return Get<std::string>(name, fallback); }
    template <class T>
    void Set(const std::string& name, const T& value)
    {
        if constexpr (std::is_same_v<T, bool>)
            Put(name, value ? "True" : "False");
        else if constexpr (std::is_integral_v<T>)
            Put(name, std::to_string(value));
        else if constexpr (std::is_floating_point_v<T>)
            Put(name, NumberText(float(value)));
        else
            Put(name, value);
    }
    // Also true for the value false: a flag that is checked with Has must be removed, not set to false.
    bool Has(const std::string& name) const { return m_Values.Has(name); }
    void Remove(const std::string& name);
    bool Save(); // false: the file could not be written

    const OrderedMap<std::string, std::string>& All() const { return m_Values; } // for saves in the cloud
    void ReplaceAll(const OrderedMap<std::string, std::string>& values);

private:
    void Put(const std::string& name, std::string value);

    std::string m_File;                 // path of the settings file; "": the settings stay in memory
    std::shared_ptr<FolderLock> m_Lock; // detects that the folder was replaced by another one
    OrderedMap<std::string, std::string> m_Values;
    bool m_IsChanged = false;
};

}
