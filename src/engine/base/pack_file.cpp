#include "engine/base/pack_file.h"

#include "engine/base/mapped_file.h"
#include "engine/base/text.h"

#include <cstring>
#include <filesystem>
#include <fstream>
#include <zlib.h>

namespace engine {

namespace {

// Format: this signature; the number of files; for each file the size of its name, the size and the check sum of its
// content, and its name; the check sum of everything before it; then the contents of all files.
constexpr std::string_view Mark = "cinderhold pack 2\n";
constexpr std::string_view AnyMark = "cinderhold pack "; // beginning of the signature in all versions

uint64_t Number(std::string_view& left)
{
    uint64_t number;
    if (left.size() < sizeof number) Fail("unexpected end");
    std::memcpy(&number, left.data(), sizeof number);
    left.remove_prefix(sizeof number);
    return number;
}

std::string_view Take(std::string_view& left, uint64_t size)
{
    if (left.size() < size) Fail("unexpected end");
    const std::string_view taken = left.substr(0, size);
    left.remove_prefix(size);
    return taken;
}

}

uint32_t PackFile::CheckSum(std::string_view bytes)
{
    return uint32_t(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

PackFile::PackFile(const std::string& path)
{
    m_Bytes = MapFile(path);
    try {
        std::string_view left = m_Bytes;
        if (!left.starts_with(Mark))
            Fail(left.starts_with(AnyMark) ? "it belongs to another version of the game" : "this is no pack file");
        left.remove_prefix(Mark.size());
        struct Entry {
            std::string_view Name;
            uint64_t Size, CheckSum;
        };
        std::vector<Entry> entries;
        for (uint64_t count = Number(left); count > 0; --count) {
            const uint64_t nameSize = Number(left), size = Number(left), sum = Number(left);
            entries.push_back({Take(left, nameSize), size, sum});
        }
        const uint64_t sum = CheckSum(m_Bytes.substr(0, m_Bytes.size() - left.size()));
        if (Number(left) != sum) Fail("its list of files is damaged");
        for (const auto& [name, size, checkSum] : entries)
            m_Files.try_emplace(std::string(name), Take(left, size), uint32_t(checkSum));
    } catch (const std::exception& error) {
        UnmapFile(m_Bytes);
        Fail("{0} cannot be used: {1}. Install the game again.", path, error.what());
    }
}

PackFile::~PackFile() { UnmapFile(m_Bytes); }

std::optional<std::string_view> PackFile::Find(std::string_view name) const
{
    const auto found = m_Files.find(name);
    if (found == m_Files.end()) return {};
    const File& file = found->second;
    if (!file.IsChecked && CheckSum(file.Bytes) != file.CheckSum) Fail("the file is damaged");
    file.IsChecked = true;
    return file.Bytes;
}

std::vector<std::string> PackFile::List(std::string_view folder) const
{
    std::vector<std::string> names;
    const std::string begin = std::string(folder) + (folder.empty() || folder.ends_with('/') ? "" : "/");
    for (auto file = m_Files.lower_bound(begin); file != m_Files.end() && file->first.starts_with(begin); ++file)
        names.push_back(file->first);
    return names;
}

void PackFile::Write(const std::string& path, const std::string& folder, const std::vector<std::string>& names)
{
    namespace fs = std::filesystem;
    std::string list(Mark);
    const auto add = [&list](uint64_t number) { list.append(reinterpret_cast<const char*>(&number), sizeof number); };
    add(names.size());
    for (const std::string& name : names) {
        const MappedFile file(fs::path(folder) / name);
        add(name.size());
        add(file.Bytes.size());
        add(CheckSum(file.Bytes));
        list += name;
    }
    add(CheckSum(list));
    const std::string beside = path + ".new";
    std::ofstream out(beside, std::ios::binary);
    out << list;
    for (const std::string& name : names) out << MappedFile(fs::path(folder) / name).Bytes;
    out.flush();
    if (!out) Fail("{0} cannot be written", beside);
    fs::rename(beside, path);
}

}
