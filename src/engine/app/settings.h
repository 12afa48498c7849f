#pragma once
#include "engine/base/ordered_map.h"

#include <memory>
#include <string>
#include <type_traits>

namespace engine {

class FolderLock;

// What the player set on this device: one file of the data folder. Values count at once; Save and the end of the run
// write them.
class Settings {
public:
    static constexpr const char* FileName = "Settings.json";
    ~Settings();
    void SetFolder(const std::string& folder); // reads its file; an unreadable one is set aside, and all are absent

    // A missing value reads as `otherwise` and stays missing.
    template <class T>
    T Get(const std::string& name, const T& otherwise) const
    {
        const std::string* text = m_Values.Find(name);
        if (!text) return otherwise;
        if constexpr (std::is_same_v<T, bool>)
            return *text == "True" || (*text != "False" && otherwise);
        else if constexpr (std::is_integral_v<T>)
            return T(ReadNumber<int>(*text).value_or(int(otherwise)));
        else if constexpr (std::is_floating_point_v<T>)
            return T(ReadNumber<float>(*text).value_or(float(otherwise)));
        else
            return *text;
    }
    std::string Get(const std::string& name, const char* otherwise) const
    {
        return Get<std::string>(name, otherwise);
    }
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
    bool Has(const std::string& name) const { return m_Values.Has(name); } // never write a "seen" flag as false
    void Remove(const std::string& name);
    bool Save(); // false: not on the disk

    const OrderedMap<std::string, std::string>& All() const { return m_Values; } // for the archive
    void ReplaceAll(const OrderedMap<std::string, std::string>& values);

private:
    void Put(const std::string& name, std::string value);

    std::string m_File;                 // "": in memory only
    std::shared_ptr<FolderLock> m_Lock; // notices settings of another player
    OrderedMap<std::string, std::string> m_Values;
    bool m_IsChanged = false;
};

}
