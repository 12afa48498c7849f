#include "engine/base/pack_file.h"

#include "engine/base/mapped_file.h"
#include "engine/base/text.h"

#include <cstring>
#include <filesystem>
#include <fstream>

namespace engine {

namespace {

// Format: this mark; the number of files; for each file the size of its name, the size of its content, and its name;
// then the contents of all files.
constexpr std::string_view Mark = "cinderhold pack 1\n";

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

PackFile::PackFile(const std::string& path)
{
    m_Bytes = MapFile(path);
    try {
        std::string_view left = m_Bytes;
        if (!left.starts_with(Mark)) Fail("this is no pack file");
        left.remove_prefix(Mark.size());
        std::vector<std::pair<std::string_view, uint64_t>> files;
        for (uint64_t count = Number(left); count > 0; --count) {
            const uint64_t nameSize = Number(left), size = Number(left);
            files.emplace_back(Take(left, nameSize), size);
        }
        for (const auto& [name, size] : files) m_Files.emplace(name, Take(left, size));
    } catch (const std::exception& error) {
        UnmapFile(m_Bytes);
        Fail("{0} is damaged: {1}. Install the game again.", path, error.what());
    }
}

PackFile::~PackFile() { UnmapFile(m_Bytes); }

std::optional<std::string_view> PackFile::Find(std::string_view name) const
{
    const auto found = m_Files.find(name);
    if (found == m_Files.end()) return {};
    return found->second;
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
    const std::string beside = path + ".new";
    std::ofstream out(beside, std::ios::binary);
    const auto number = [&](uint64_t value) { out.write(reinterpret_cast<const char*>(&value), sizeof value); };
    out << Mark;
    number(names.size());
    for (const std::string& name : names) {
        number(name.size());
        number(fs::file_size(fs::path(folder) / name));
        out << name;
    }
    for (const std::string& name : names) {
        if (fs::file_size(fs::path(folder) / name) > 0)
            out << std::ifstream(fs::path(folder) / name, std::ios::binary).rdbuf();
    }
    out.flush();
    if (!out) Fail("{0} cannot be written", beside);
    fs::rename(beside, path);
}

}
