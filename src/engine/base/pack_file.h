#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Many files in one, mapped into memory: opened in no time, and read only where somebody looks.
class PackFile {
public:
    explicit PackFile(const std::string& path); // an error when it is none, or cut off
    ~PackFile();
    PackFile(const PackFile&) = delete;

    std::optional<std::string_view> Find(std::string_view name) const; // good as long as the pack file is
    std::vector<std::string> List(std::string_view folder) const;      // full names, sorted

    // All files below the folder, under their names from there; written beside and renamed.
    static void Write(const std::string& path, const std::string& folder, const std::vector<std::string>& names);

private:
    std::string_view m_Bytes;
    std::map<std::string, std::string_view, std::less<>> m_Files;
};

}
