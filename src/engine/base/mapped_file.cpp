/*
 * Maps whole files read-only and hands them out as views. UnmapFile needs the same view again, not
 * a part of it, because munmap gets its address and size from there.
 */
#include "engine/base/mapped_file.h"

#include "engine/base/text.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

std::string_view MapFile(const std::string& path)
{
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) Fail("{0} cannot be read", path);
    struct stat about {};
    // Opening a directory for reading succeeds, so the type must be checked.
    const bool isFile = fstat(file, &about) == 0 && S_ISREG(about.st_mode);
    const auto size = size_t(about.st_size);
    void* memory = isFile && size > 0 ? mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
    // The mapping stays valid without the descriptor.
    close(file);
    if (isFile && size == 0) return {}; // an empty file cannot be mapped
    if (memory == MAP_FAILED) Fail("{0} cannot be read", path);
    return {static_cast<const char*>(memory), size};
}

void UnmapFile(std::string_view bytes)
{
    if (!bytes.empty()) munmap(const_cast<char*>(bytes.data()), bytes.size());
}

}
