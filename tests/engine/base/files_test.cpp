#include "engine/base/files.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(FolderLock, ASecondLockFailsUntilTheFirstEnds)
{
    const TemporaryFolder folder;
    const std::string path = folder.Path + "/player"; // this folder does not exist yet
    {
        const FolderLock first(path);
        EXPECT_FALSE(first.IsLockedByOther());
        EXPECT_TRUE(FolderLock(path).IsLockedByOther());
        // still taken: the failed attempt did not release the first lock
        EXPECT_TRUE(FolderLock(path).IsLockedByOther());
    }
    EXPECT_FALSE(FolderLock(path).IsLockedByOther());
}
