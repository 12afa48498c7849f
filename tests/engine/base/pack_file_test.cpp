/*
 * Packs a small folder and checks that the pack offers the same files as the loose folder, then
 * that cut or altered packs are refused. One intact pack is read into memory, and each damage test
 * writes a changed copy of it.
 */
#include "engine/base/assets.h"
#include "tests/pack/folder.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(PackFile, ContainsAllFilesAndNoticesDamage)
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
    // Takes the bytes by value, so each call flips one bit of an intact pack and damages do not
    // add up.
    const auto error = [&](std::string damaged, size_t at) -> std::string { // "": all files can be read
        damaged[at] ^= 1;
        folder.Write("bad.pack", damaged);
        try {
            Assets assets;
            assets.Mount(folder.Path / "bad.pack");
            for (const std::string& name : assets.List("Assets")) assets.Bytes(name);
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    };
    // The contents are the last 100000 + 0 + 5 bytes. "Deep" sorts before "a.txt", so c.txt comes
    // first and "hello" ends the pack.
    const size_t contents = bytes.size() - 100005;
    for (size_t at = 0; at < contents; ++at) ASSERT_NE(error(bytes, at), "") << at; // the list of files
    EXPECT_EQ(error(bytes, contents - 1 + 100000), "Assets/Deep/c.txt: the file is damaged");
    EXPECT_EQ(error(bytes, bytes.size() - 1), "Assets/a.txt: the file is damaged");
    // Flipping the lowest bit turns the "2" into a "3".
    EXPECT_NE(error(bytes, bytes.find("2\n")).find("another version"), std::string::npos);
}
