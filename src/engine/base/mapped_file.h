#pragma once
#include <string>
#include <string_view>

namespace engine {

// Maps a file into memory. Only the parts that are accessed are read from the disk. Throws if the file cannot be
// read.
std::string_view MapFile(const std::string& path);
void UnmapFile(std::string_view bytes);

struct MappedFile {
    explicit MappedFile(const std::string& path) : Bytes(MapFile(path)) {}
    MappedFile(const MappedFile&) = delete;
    ~MappedFile() { UnmapFile(Bytes); }
    const std::string_view Bytes;
};

}
