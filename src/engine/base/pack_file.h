#pragma once
#include <atomic>
#include <cstdint>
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

    // The bytes are valid as long as the PackFile. Throws if they are damaged; only the first call for a file checks
    // them.
    std::optional<std::string_view> Find(std::string_view name) const;
    bool Has(std::string_view name) const { return m_Files.contains(name); }
    std::vector<std::string> List(std::string_view folder) const; // all files below `folder`: full names, sorted

    // Packs files under their names, which are relative to `folder`. Writes PATH.new and renames it.
    static void Write(const std::string& path, const std::string& folder, const std::vector<std::string>& names);
    static uint32_t CheckSum(std::string_view bytes); // CRC-32

private:
    struct File {
        std::string_view Bytes;
        uint32_t CheckSum;
        mutable std::atomic<bool> IsChecked = false; // several threads read files
    };
    std::string_view m_Bytes;
    std::map<std::string, File, std::less<>> m_Files;
};

}
