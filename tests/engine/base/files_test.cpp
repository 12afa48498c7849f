#include "engine/base/files.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(FolderLock, ASecondLockFailsUntilTheFirstEnds)
{
    const TemporaryFolder folder;
    const std::string place = folder.Path + "/player"; // this folder does not exist yet
    {
        const FolderLock first(place);
        EXPECT_FALSE(first.IsTaken());
        EXPECT_TRUE(FolderLock(place).IsTaken());
        EXPECT_TRUE(FolderLock(place).IsTaken()); // still taken: the failed attempt did not release the first lock
    }
    EXPECT_FALSE(FolderLock(place).IsTaken());
}
