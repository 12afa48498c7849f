#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A file that contains many files. It is mapped into memory, so that only the parts that are accessed are read.
class PackFile {
public:
    explicit PackFile(const std::string& path); // throws if the file is not a complete pack file
    ~PackFile();
    PackFile(const PackFile&) = delete;

    std::optional<std::string_view> Find(std::string_view name) const; // the bytes are valid as long as the PackFile
    std::vector<std::string> List(std::string_view folder) const;      // all files below `folder`: full names, sorted

    // Packs files under their names, which are relative to `folder`. Writes PATH.new and renames it.
    static void Write(const std::string& path, const std::string& folder, const std::vector<std::string>& names);

private:
    std::string_view m_Bytes;
    std::map<std::string, std::string_view, std::less<>> m_Files;
};

}
