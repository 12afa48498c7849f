#include "game/save/saved_feature.h"

#include "engine/app/settings.h"
#include "engine/base/files.h"
#include "game/save/check_sum.h"
#include "game/save/records/progress_records.h"
#include "tests/engine/base/base_test.h"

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
    void CreateData() override { m_Saved[1001] = {1001, 10}; }
    void OnLoaded() override { ++Completed; }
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
    void Reach(int step)
    {
        m_Saved.CurrentGuideId = step;
        Save();
    }
    int Step() const { return m_Saved.CurrentGuideId; }
};

struct SavedFeatureTest : BaseTest {
    engine::TemporaryFolder Folder;
    SavedFeatureTest() { The<DBService>().SetFolder(Folder.Path); }
};

TEST_F(SavedFeatureTest, SecondStartLoadsSavedData)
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

// If the game rejects data that it can parse, it loads the previous file. If it rejects that file too, the game's own
// tables are at fault: the start fails and no file changes, because the same saves are right for whole tables. If the
// check sums are missing, the saves can be wrong: the valid entries of both are kept. The previous file does not
// change until the start has succeeded.
TEST_F(SavedFeatureTest, RejectedDataFallsBackToPreviousFile)
{
    struct StrictPurse : Purse {
        void OnLoaded() override
        {
            for (const auto& [id, item] : m_Saved) {
                if (item.num == 13) Fail("a {0} of these", 13);
            }
        }
    };
    Purse purse;
    purse.Init();
    purse.Add(1002, 5);
    purse.Add(1003, 7);
    purse.Add(1002, 8); // 13 of item 1002
    The<DBService>().KeepCopies(true);
    {
        StrictPurse next;
        next.Init();
        EXPECT_EQ(next.Count(1002) * 10 + next.Count(1003), 57);
        next.Add(1001, 1);
        EXPECT_EQ(The<DBService>().TakeDamaged(), (std::vector<DamagedModule>{{"Item", true}}));
        ItemSave copy;
        ReadModule(*The<DBService>().LoadPrevious("Item"), copy);
        EXPECT_EQ(copy.Get(1001).num, 10);
    }
    purse.Add(1004, 1);
    The<DBService>().KeepCopies(false);
    purse.Add(1004, 1); // the new and the previous file now have the count 13, which StrictPurse rejects
    const std::string newest = The<DBService>().Load("Item"), old = The<DBService>().LoadPrevious("Item").value();
    EXPECT_THROW(StrictPurse().Init(), std::runtime_error);
    EXPECT_EQ(The<DBService>().Load("Item") + The<DBService>().LoadPrevious("Item").value(), newest + old);
    EXPECT_TRUE(The<DBService>().TakeDamaged().empty());

    for (const std::string& text : {old, newest}) The<DBService>().Save("Item", RemoveCheckSum(text));
    StrictPurse next;
    next.Init();
    EXPECT_EQ(next.Count(1001) * 1000 + next.Count(1002) * 100 + next.Count(1003) * 10 + next.Count(1004), 10072);
    EXPECT_EQ(The<DBService>().TakeDamaged(), (std::vector<DamagedModule>{{"Item", false}}));
}

TEST_F(SavedFeatureTest, InvalidArchiveChangesNothing)
{
    Purse purse;
    Guide guide;
    purse.Init();
    guide.Init();
    purse.Add(1002, 5);
    guide.Reach(7);
    const std::vector<SavedBase*> all{&guide, &purse};
    const auto archive = CollectArchivedTexts(all);
    purse.Add(1002, 100);
    guide.Reach(8);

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
    EXPECT_FALSE(fs::exists(fs::path(Folder.Path).parent_path() / "elsewhere.txt"));
    EXPECT_EQ(purse.Count(1002), 5);
    Guide next;
    next.Init();
    EXPECT_EQ(next.Step(), 7);
}

TEST_F(SavedFeatureTest, KilledGameKeepsAllSavedData)
{
    std::mt19937 random(7);
    int reached = 0;
    for (int round = 0; round < 200; ++round) {
        int pipeEnds[2];
        ASSERT_EQ(::pipe(pipeEnds), 0);
        const pid_t game = fork();
        if (game == 0) {
            Purse purse;
            purse.Init();
            for (;;) {
                purse.Add(1001, 1);
                const int count = purse.Count(1001);
                if (::write(pipeEnds[1], &count, sizeof count) != sizeof count) ::_exit(1);
            }
        }
        ::close(pipeEnds[1]);
        int saved = 0; // the last item count that the forked process has reported as saved
        EXPECT_EQ(::read(pipeEnds[0], &saved, sizeof saved), ssize_t(sizeof saved));
        ::usleep(std::uniform_int_distribution(0, 3000)(random));
        ::kill(game, SIGKILL);
        ::waitpid(game, nullptr, 0);
        for (int next; ::read(pipeEnds[0], &next, sizeof next) == sizeof next;) saved = next;
        ::close(pipeEnds[0]);

        The<DBService>().SetFolder(Folder.Path); // loads the saves again, like the next start of the game
        ItemSave loaded;
        ASSERT_TRUE(LoadModule("Item", loaded)) << "new data after " << saved;
        const int count = loaded.Get(1001).num;
        ASSERT_TRUE(count == saved || count == saved + 1) << count << " after " << saved;
        ASSERT_GT(count, reached);
        reached = count;
    }
    EXPECT_TRUE(The<DBService>().TakeDamaged().empty());
}

// If the game is killed while it restores a player, the records and the settings still belong to the same player.
TEST_F(SavedFeatureTest, KilledRestoreNeverMixesTwoPlayers)
{
    const engine::TemporaryFolder quick(fs::exists("/dev/shm") ? "/dev/shm" : "");
    The<DBService>().SetFolder(quick.Path);
    Purse purse;
    Guide guide;
    purse.Init();
    guide.Init();
    const std::vector<SavedBase*> all{&guide, &purse};
    ArchivedTexts players[2], settings[2];
    for (int i = 0; i < 2; ++i) {
        purse.Add(1002, 1);
        guide.Reach(purse.Count(1002));
        players[i] = CollectArchivedTexts(all);
        settings[i].Set("player", std::to_string(purse.Count(1002)));
    }
    std::mt19937 random(7);
    int seen[3] = {};
    for (int round = 0; round < 200; ++round) {
        int pipeEnds[2];
        ASSERT_EQ(::pipe(pipeEnds), 0);
        const pid_t game = fork();
        if (game == 0) {
            for (int i = round;; ++i) {
                std::string reason;
                if (!RestoreArchive(all, players[i % 2], reason, settings[i % 2])) ::_exit(1);
                if (i == round && ::write(pipeEnds[1], &i, sizeof i) != sizeof i) ::_exit(1);
            }
        }
        ::close(pipeEnds[1]);
        // Wait until the child process has restored a player: on a busy machine, it could be killed before that.
        int first = 0;
        EXPECT_EQ(::read(pipeEnds[0], &first, sizeof first), ssize_t(sizeof first));
        ::close(pipeEnds[0]);
        ::usleep(std::uniform_int_distribution(0, 3000)(random));
        ::kill(game, SIGKILL);
        int status = 0;
        ::waitpid(game, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));

        The<Settings>().SetFolder(quick.Path); // loads the settings again, like the next start of the game
        The<DBService>().SetFolder(quick.Path);
        Purse newPurse;
        Guide newGuide;
        newPurse.Init();
        newGuide.Init();
        ASSERT_EQ(newPurse.Count(1002), newGuide.Step()) << "round " << round;
        ASSERT_EQ(The<Settings>().Get("player", 2), newGuide.Step()) << "round " << round;
        ++seen[newGuide.Step()];
    }
    EXPECT_TRUE(seen[1] > 0 && seen[2] > 0);
    EXPECT_TRUE(The<DBService>().TakeDamaged().empty());
}

}
