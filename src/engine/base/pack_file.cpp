/*
 * Reads and writes packs of files. Write puts a list with sizes and check sums before the
 * contents. The constructor maps such a file, cuts the list piece by piece from the front of a
 * view, and notes where each content lies without reading it. Find then checks a content against
 * its sum when it is first requested. All views point into the mapping, which the destructor ends.
 */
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
constexpr std::string_view Signature = "cinderhold pack 2\n";
constexpr std::string_view SignaturePrefix = "cinderhold pack "; // beginning of the signature in all versions

uint64_t TakeNumber(std::string_view& remaining)
{
    uint64_t number;
    // Copied with memcpy because names of any length come before the numbers, which therefore may
    // be unaligned. The byte order is that of the machine, as in Write.
    if (remaining.size() < sizeof number) Fail("unexpected end");
    std::memcpy(&number, remaining.data(), sizeof number);
    remaining.remove_prefix(sizeof number);
    return number;
}

std::string_view TakeBytes(std::string_view& remaining, uint64_t size)
{
    // Without this check substr would silently return fewer bytes.
    if (remaining.size() < size) Fail("unexpected end");
    const std::string_view taken = remaining.substr(0, size);
    remaining.remove_prefix(size);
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
    // The destructor does not run if a constructor throws, so the mapping must be ended here.
    try {
        std::string_view remaining = m_Bytes;
        if (!remaining.starts_with(Signature))
            Fail(remaining.starts_with(SignaturePrefix) ? "it belongs to another version of the game"
                                                        : "this is no pack file");
        remaining.remove_prefix(Signature.size());
        struct Entry {
            std::string_view Name;
            uint64_t Size, CheckSum;
        };
        std::vector<Entry> entries;
        for (uint64_t count = TakeNumber(remaining); count > 0; --count) {
            const uint64_t nameSize = TakeNumber(remaining), size = TakeNumber(remaining),
                           sum = TakeNumber(remaining);
            entries.push_back({TakeBytes(remaining, nameSize), size, sum});
        }
        // The list is what has been taken so far. With one file named a.txt it has 18 + 8 + 24 + 5
        // = 55 bytes; its sum follows in bytes 55 to 62, and the contents begin at 63. Compute
        // this before TakeNumber shortens the rest.
        const uint64_t sum = CheckSum(m_Bytes.substr(0, m_Bytes.size() - remaining.size()));
        if (TakeNumber(remaining) != sum) Fail("its list of files is damaged");
        // The list has no offsets: contents lie in its order without gaps. If a name occurs twice,
        // the first entry stays, but the bytes of the second are still taken, so that later files
        // are found correctly.
        for (const auto& [name, size, checkSum] : entries)
            m_Files.try_emplace(std::string(name), TakeBytes(remaining, size), uint32_t(checkSum));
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
    // Threads may check the same file at once; they get the same result, so no lock is needed. The
    // flag stays false for a damaged file, so later calls fail too.
    if (!file.IsChecked && CheckSum(file.Bytes) != file.CheckSum) Fail("the file is damaged");
    file.IsChecked = true;
    return file.Bytes;
}

std::vector<std::string> PackFile::List(std::string_view folder) const
{
    std::vector<std::string> names;
    const std::string begin = std::string(folder) + (folder.empty() || folder.ends_with('/') ? "" : "/");
    // Names with the same beginning are neighbours in the sorted map. The added slash keeps the
    // folder ui from matching uisound/a; an empty folder matches all names.
    for (auto file = m_Files.lower_bound(begin); file != m_Files.end() && file->first.starts_with(begin); ++file)
        names.push_back(file->first);
    return names;
}

void PackFile::Write(const std::string& path, const std::string& folder, const std::vector<std::string>& names)
{
    namespace fs = std::filesystem;
    std::string list(Signature);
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
    const std::string newPath = path + ".new";
    std::ofstream out(newPath, std::ios::binary);
    out << list;
    // Each file is mapped again, one at a time, in the order of the list. The files must not
    // change after the first loop, or sizes and sums would be wrong.
    for (const std::string& name : names) out << MappedFile(fs::path(folder) / name).Bytes;
    // Writes out what is still buffered, so that the check below also notices a failure there.
    out.flush();
    if (!out) Fail("{0} cannot be written", newPath);
    fs::rename(newPath, path);
}

}
