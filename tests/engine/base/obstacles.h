#pragma once
#include <csignal>
#include <filesystem>
#include <sys/fsuid.h>
#include <sys/resource.h>

// Temporary obstacles to reading and writing files. The destructors remove them.

struct FullDisk { // this process cannot write files larger than `room` bytes
    explicit FullDisk(rlim_t room = 0)
    {
        getrlimit(RLIMIT_FSIZE, &Before);
        const rlimit some{room, Before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &some);
    }
    ~FullDisk()
    {
        setrlimit(RLIMIT_FSIZE, &Before);
        std::signal(SIGXFSZ, Signal);
    }
    rlimit Before{};
    void (*Signal)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

struct LockedFolder { // a folder without access; while this object exists, root has only the rights of `nobody`
    explicit LockedFolder(const std::filesystem::path& folder, bool isReadable = true) : m_Folder(folder)
    {
        using enum std::filesystem::perms;
        std::filesystem::permissions(
            folder, isReadable ? owner_all | group_read | group_exec | others_read | others_exec : owner_all);
        setfsuid(65534);
    }
    ~LockedFolder()
    {
        setfsuid(0);
        std::filesystem::permissions(m_Folder, std::filesystem::perms::all);
    }
    const std::filesystem::path m_Folder;
};
