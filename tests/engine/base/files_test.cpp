#include "engine/base/files.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(FolderLock, OneAtATime)
{
    const TemporaryFolder folder;
    const std::string place = folder.Path + "/player"; // still to be made
    {
        const FolderLock first(place);
        EXPECT_FALSE(first.IsTaken());
        EXPECT_TRUE(FolderLock(place).IsTaken());
        EXPECT_TRUE(FolderLock(place).IsTaken()); // who was refused took nothing
    }
    EXPECT_FALSE(FolderLock(place).IsTaken());
}
