#include "engine/base/assets.h"
#include "tests/pack/folder.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(PackFile, ContainsAllFilesAndRejectsTruncatedPacks)
{
    const TestFolder folder;
    folder.Write("Assets/a.txt", "hello");
    folder.Write("Assets/Deep/b.txt", "");
    folder.Write("Assets/Deep/c.txt", std::string(100000, 'x'));
    const std::string path = folder.Path / "all.pack";
    Assets loose, packed;
    loose.Mount(folder.Path);
    PackFile::Write(path, folder.Path, loose.List("Assets"));
    packed.Mount(path);
    EXPECT_EQ(packed.List("Assets"), loose.List("Assets"));
    EXPECT_EQ(packed.List("Assets/Deep").size(), 2u);
    for (const std::string& name : loose.List("Assets")) EXPECT_EQ(packed.Bytes(name), loose.Bytes(name)) << name;
    EXPECT_FALSE(packed.Has("Assets/d.txt"));

    const std::string bytes = folder.Read("all.pack");
    for (const size_t size : {0ul, 5ul, 20ul, 60ul, bytes.size() - 1}) {
        folder.Write("cut.pack", bytes.substr(0, size));
        EXPECT_THROW(PackFile(folder.Path / "cut.pack"), std::runtime_error) << size;
    }
}
