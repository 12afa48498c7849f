/*
 * Tests how the packer decides what to pack again, with short notes in place of the game's
 * content. PackNote makes an asset from each note and may read a second note, while PackList makes
 * one asset from the names of all notes. The tests change sources, assets or the packer's code
 * between runs, and compare how many jobs ran and what they wrote or removed. The last test checks
 * the list of source files that the packer depends on.
 */
#include "engine/base/text.h"
#include "pack/packer.h"
#include "tests/pack/folder.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace pack;
using Texts = std::vector<std::string>;

namespace {

// Packs a note: its own text and, after "see NAME", the text of that note.
void PackNote(Job& job)
{
    const std::string text = job.Read(job.Source());
    // The job goes on and writes its asset after an error, but the packer must then keep the last
    // good one.
    if (text.starts_with("bad")) job.Error(job.Source(), 1, "word: it is bad");
    // Reading through the job makes the other note a dependency, so this note is packed again when
    // that one changes.
    const std::string seen = text.starts_with("see ") ? job.Read("notes/" + text.substr(4)) : "";
    // Cuts off "notes/", which has 6 characters: notes/a.txt becomes Notes/a.txt.
    job.Write("Notes/" + job.Source().substr(6), text + seen);
}
// Depends on which notes exist and not on their text, so it does not run when only a text changes.
void PackList(Job& job)
{
    std::string all;
    for (const std::string& file : job.List("notes", ".txt")) all += file + " ";
    job.Write("Notes/all", all);
}

struct FrameTest : testing::Test {
    // The last text names the beginnings of the source files that a rule depends on. The second
    // rule has none and depends on all files in Code.
    const Rule Rules[2] = {{"notes", ".txt", PackNote, "tools/pack/notes tools/pack/texts"}, {"notes", "", PackList}};
    TestFolder Content, Assets;
    SourceFile Code[2] = {{"tools/pack/notes.cpp", "1"}, {"tools/pack/list.cpp", "1"}};

    FrameTest()
    {
        Content.Write("notes/a.txt", "see b.txt");
        Content.Write("notes/b.txt", "hello");
        Content.Write("notes/c.txt", "cold");
    }
    PackResult PackAll() const { return Pack(Content.Path, Assets.Path, Rules, Code); }
    // Returns "none" for a missing asset, to tell it from an empty one.
    std::string Asset(const std::string& name) const
    {
        const auto files = Assets.Files();
        const auto found = files.find("Assets/GameMain/Notes/" + name);
        return found == files.end() ? "none" : found->second;
    }
};

}

TEST_F(FrameTest, PacksOnlyWhatHasChanged)
{
    // Three notes and the list.
    EXPECT_EQ(PackAll().Ran, 4);
    EXPECT_EQ(Asset("a.txt"), "see b.txthello");
    EXPECT_EQ(PackAll().Ran, 0);

    Content.Write("notes/b.txt", "bye");
    PackResult packed = PackAll();
    EXPECT_EQ(packed.Ran, 2); // packs b.txt, which has changed, and a.txt, which includes it
    EXPECT_EQ(packed.Written, 2);
    EXPECT_EQ(Asset("a.txt"), "see b.txtbye");

    // The sources are unchanged here. The packer must notice by itself that an asset is gone or
    // has other contents.
    std::filesystem::remove(Assets.Path / "Assets/GameMain/Notes/c.txt");
    EXPECT_EQ(PackAll().Ran, 1);
    EXPECT_EQ(Asset("c.txt"), "cold");
    Assets.Write("Assets/GameMain/Notes/c.txt", ""); // as after a power cut
    EXPECT_EQ(PackAll().Ran, 1);
    EXPECT_EQ(Asset("c.txt"), "cold");

    std::filesystem::remove(Content.Path / "notes/c.txt");
    packed = PackAll();
    EXPECT_EQ(packed.Ran, 1); // packs only Notes/all, the list of all notes
    EXPECT_EQ(packed.Removed, 1);
    EXPECT_EQ(Asset("c.txt"), "none");

    Code[1].Checksum = "2"; // simulates a change of the packer's file list.cpp that does not affect the result
    packed = PackAll();
    EXPECT_EQ(packed.Ran, 1); // packs only Notes/all again, because the other assets do not depend on list.cpp
    // The new result has the same bytes as the old one, so the file is left alone.
    EXPECT_EQ(packed.Written, 0);
    Code[0].Checksum = "2";
    // The notes a.txt and b.txt, and the list, which depends on all code.
    EXPECT_EQ(PackAll().Ran, 3);
}

TEST_F(FrameTest, PacksAgainWhatAnInterruptedRunHasWritten)
{
    PackAll();
    Content.Write("notes/a.txt", "changed");
    Content.Write("notes/c.txt", "changed");
    const std::filesystem::path inTheWay = Assets.Path / "Assets/GameMain/Notes/c.txt";
    std::filesystem::remove(inTheWay);
    // A folder in the place of the asset makes writing fail, which ends the run with an exception.
    // By then a.txt is written already.
    std::filesystem::create_directory(inTheWay);
    EXPECT_ANY_THROW(PackAll());
    EXPECT_EQ(Asset("a.txt"), "changed");

    std::filesystem::remove(inTheWay);
    // The sources are again as in the first, complete run, but the asset of a.txt is not. A packer
    // that compared only the sources with that run would leave the wrong asset.
    Content.Write("notes/a.txt", "see b.txt");
    Content.Write("notes/c.txt", "cold");
    PackAll();
    EXPECT_EQ(Asset("a.txt"), "see b.txthello");
    EXPECT_EQ(Asset("c.txt"), "cold");
}

TEST_F(FrameTest, ReportsAllErrorsAndKeepsTheLastGoodAssets)
{
    PackAll();
    // The note a.txt includes b.txt but adds no error, because PackNote checks only how a note's
    // own text begins.
    Content.Write("notes/b.txt", "bad b");
    Content.Write("notes/c.txt", "bad c");
    Content.Write("notes/d.txt", "see x.txt");
    const Texts mistakes{"notes/b.txt:1 word: it is bad", "notes/c.txt:1 word: it is bad",
                         "notes/x.txt the file is missing"};
    EXPECT_EQ(PackAll().Errors, mistakes);
    EXPECT_EQ(PackAll().Errors, mistakes); // errors are reported until they are corrected
    EXPECT_EQ(Asset("c.txt"), "cold");
    EXPECT_EQ(Asset("d.txt"), "none");

    Content.Write("notes/b.txt", "hello");
    Content.Write("notes/c.txt", "warm");
    // The note d.txt stays as it is. Adding the file that it misses is enough.
    Content.Write("notes/x.txt", "!");
    EXPECT_EQ(PackAll().Errors, Texts{});
    EXPECT_EQ(Asset("d.txt"), "see x.txt!");
}

TEST_F(FrameTest, TwoSourcesOfOneAssetAreReported)
{
    // Without ".txt" this file escapes the first rule and the list. Only the third rule takes it,
    // and makes the same asset as PackList.
    Content.Write("notes/all", "");
    const Rule rules[] = {{"notes", ".txt", PackNote}, {"notes", "", PackList}, {"notes", "all", PackNote}};
    // The second run changes nothing, but must report the error again.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Pack(Content.Path, Assets.Path, rules, Code).Errors,
                  Texts{"notes/all makes the asset Notes/all, but notes makes it too"});
    }
}

TEST(PackingSources, ContainAllHeadersThatThePackerIncludes)
{
    // The two paths added here are not in PackingSources: the packer only gets names from these files, and its list
    // "names" (see tools/pack/rules.cpp) already contains them.
    const std::string names = PackingSources + " src/engine/app/entity src/engine/app/forms";
    const auto beginnings = engine::Split(names, ' ');
    int seen = 0;
    for (const auto& entry : std::filesystem::directory_iterator("tools/pack")) {
        std::ifstream file(entry.path());
        for (std::string line; std::getline(file, line);) {
            if (!line.starts_with("#include \"engine/")) continue;
            // The text before the path has 10 characters and one quote follows it, so
            // "engine/base/text.h" becomes src/engine/base/text.h. The quote must end the line.
            const std::string header = "src/" + line.substr(10, line.size() - 11);
            const auto isIts = [&header](std::string_view begin) { return header.starts_with(begin); };
            EXPECT_TRUE(std::any_of(beginnings.begin(), beginnings.end(), isIts)) << entry.path() << " " << header;
            ++seen;
        }
    }
    // Makes sure that the loop has really found headers to check.
    EXPECT_GT(seen, 50);
}
