#include "tests/killed_at_rename.h"

#include <gtest/gtest.h>

#include <atomic>
#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
std::atomic<int> RenamesUntilKill = 0; // file renames until this program is killed; 0: never
}

// Replaces the system's function in this program. Each saved file is renamed to its final name with it.
extern "C" int rename(const char* from, const char* to) noexcept
{
    if (RenamesUntilKill > 0 && --RenamesUntilKill == 0) kill(getpid(), SIGKILL);
    return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

bool KilledAtRename(int renameNumber, const std::function<void()>& what)
{
    const pid_t program = fork();
    if (program == 0) {
        RenamesUntilKill = renameNumber;
        what();
        _exit(0);
    }
    int end = 0;
    waitpid(program, &end, 0);
    const bool isKilled = WIFSIGNALED(end) && WTERMSIG(end) == SIGKILL;
    EXPECT_TRUE(isKilled || end == 0) << "the process failed before it was killed";
    return isKilled;
}
