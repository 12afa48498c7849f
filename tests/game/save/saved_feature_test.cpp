#include "game/save/saved_feature.h"

#include "game/save/records/progress_records.h"
#include "tests/engine/base/beat.h"

#include <csignal>
#include <filesystem>
#include <fstream>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

using namespace engine;
using namespace game;

namespace {

namespace fs = std::filesystem;

struct Purse : SavedFeature<ItemSave> {
    Purse() : SavedFeature("Item") {}
    void Create() override { m_Saved[1001] = {1001, 10}; }
    void Complete() override { ++Completed; }
    void Add(int item, int count)
    {
        m_Saved[item].id = item;
        m_Saved[item].num += count;
        Save();
    }
    int Count(int item) const { return m_Saved.Find(item) ? m_Saved.Find(item)->num : 0; }
    int Completed = 0;
};
struct Guide : SavedFeature<NewGuideSave> {
    Guide() : SavedFeature("NewGuide") {}
    void Reach(int step) { m_Saved.CurrentGuideId = step, Save(); }
    int Step() const { return m_Saved.CurrentGuideId; }
};

struct SavedFeatureTest : BaseTest {
    fs::path Folder = fs::temp_directory_path() / ("features" + std::to_string(::getpid()));
    SavedFeatureTest()
    {
        fs::remove_all(Folder);
        The<DBService>().SetFolder(Folder.string());
    }
    ~SavedFeatureTest() override { fs::remove_all(Folder); }
};

TEST_F(SavedFeatureTest, BeginsOnceAndGoesOnAfterwards)
{
    Purse first;
    first.Init();
    EXPECT_EQ(first.Count(1001), 10);
    first.Add(1002, 5);
    Purse next;
    next.Init();
    EXPECT_EQ(next.Count(1001), 10);
    EXPECT_EQ(next.Count(1002), 5);
    EXPECT_EQ(next.Completed, 1);
}

TEST_F(SavedFeatureTest, ABrokenArchiveChangesNothing)
{
    Purse purse;
    Guide guide;
    purse.Init(), guide.Init();
    purse.Add(1002, 5), guide.Reach(7);
    const std::vector<SavedBase*> all{&guide, &purse};
    const auto archive = ArchiveTexts(all);
    purse.Add(1002, 100), guide.Reach(8);

    for (const char* broken : {"", "{\"1002\":", R"({"1002":{"id":"many"}})"}) {
        auto texts = archive;
        texts.Set("Item", broken);
        std::string reason;
        EXPECT_FALSE(RestoreArchive(all, texts, reason)) << broken;
        EXPECT_EQ(reason.substr(0, 5), "Item:");
    }
    EXPECT_EQ(guide.Step(), 8);
    EXPECT_EQ(purse.Count(1002), 105);

    std::string reason;
    auto texts = archive;
    texts.Set("../elsewhere", "x");
    EXPECT_TRUE(RestoreArchive(all, texts, reason)) << reason;
    EXPECT_FALSE(fs::exists(Folder.parent_path() / "elsewhere.txt"));
    EXPECT_EQ(purse.Count(1002), 5);
    Guide next;
    next.Init();
    EXPECT_EQ(next.Step(), 7);
}

TEST_F(SavedFeatureTest, AKilledGameHasTheOldStateOrTheNew)
{
    std::mt19937 random(7);
    int reached = 0;
    for (int round = 0; round < 200; ++round) {
        const pid_t game = fork();
        if (game == 0) {
            Purse purse;
            purse.Init();
            for (;;) purse.Add(1001, 1);
        }
        ::usleep(std::uniform_int_distribution(200, 6000)(random));
        ::kill(game, SIGKILL);
        ::waitpid(game, nullptr, 0);
        ItemSave saved;
        const bool isThere = LoadModule("Item", saved);
        ASSERT_TRUE(isThere || reached == 0) << "fresh after " << reached;
        if (!isThere) continue;
        ASSERT_GE(saved.Get(1001).num, reached);
        reached = saved.Get(1001).num;
    }
    EXPECT_GT(reached, 10); // it did save
    EXPECT_TRUE(The<DBService>().TakeDamaged().empty());
}

}
