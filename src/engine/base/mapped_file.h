#pragma once
#include <string>
#include <string_view>

namespace engine {

// A file that lies in memory without being copied there: what nobody looks at is never read. An error when it cannot
// be read.
std::string_view MapFile(const std::string& path);
void UnmapFile(std::string_view bytes);

struct MappedFile {
    explicit MappedFile(const std::string& path) : Bytes(MapFile(path)) {}
    MappedFile(const MappedFile&) = delete;
    ~MappedFile() { UnmapFile(Bytes); }
    const std::string_view Bytes;
};

}
