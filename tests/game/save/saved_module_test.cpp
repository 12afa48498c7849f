/*
 * Checks how module texts are written to and read from a folder, and what survives damaged files,
 * full disks, locked folders and exchanged folders. The tests save through the shared DBService,
 * change the files behind its back, and load again with Load or LoadModule. A further SetFolder on
 * the same path plays the next start of the game. TakeDamaged then tells which modules had a
 * problem, with true if the previous file replaced the newest one. Tests that go on after provoked
 * write errors clear Errors first.
 */
#include "game/save/saved_module.h"

#include "engine/base/files.h"
#include "game/dev/sample_player.h"
#include "game/save/check_sum.h"
#include "game/save/records/activity_records.h"
#include "game/save/records/hero_records.h"
#include "game/save/records/mall_records.h"
#include "game/save/records/progress_records.h"
#include "tests/engine/base/base_test.h"
#include "tests/engine/base/obstacles.h"

#include <filesystem>
#include <fstream>

using namespace engine;
using namespace game;

namespace {

namespace fs = std::filesystem;

struct SaveTest : BaseTest {
    TemporaryFolder Temporary;
    // Must stay below Temporary, because members are initialized in the order of their declaration
    // and this one reads its path.
    const fs::path Folder = Temporary.Path;
    DBService& Service = The<DBService>();

    SaveTest() { Service.SetFolder(Temporary.Path); }

    // Replaces the file with exactly these bytes, past the service. Text that the service should
    // be able to decode must therefore go through GetXorBytes first. The stream is a temporary
    // object, so the file is closed when the statement ends.
    void Break(const std::string& file, const std::string& bytes)
    {
        std::ofstream(Folder / file, std::ios::binary) << bytes;
    }
    // Counts the direct entries of the folder, which includes subfolders but not their contents.
    int Files() const { return int(std::distance(fs::directory_iterator(Folder), fs::directory_iterator())); }

    // A larger count only adds chapters, so the tests can tell an older save from a newer one.
    // Chapters(2) holds chapter 1001 with stage 1011 and chapter 1002 with stage 1021.
    static ChapterSave Chapters(int count)
    {
        ChapterSave save;
        for (int i = 1; i <= count; ++i)
            save.DBSimpleChapterInfoDict[1000 + i] = {1000 + i, i, {{1000 + 10 * i + 1, 2}}, true};
        return save;
    }
};

TEST_F(SaveTest, ModuleValuesAreJsonInsideStrings)
{
    EXPECT_EQ(ModuleText(MonsterManualSave{}),
              R"({"monsterInfo":"{\"IsUnlock\":false,\"ReceivedMonsterList\":[],\"ShowMonsterList\":[]}"})");
    // A bag of items is the exception: its entries are plain JSON objects and not strings.
    EXPECT_EQ(ModuleText(ItemSave{{1001, {1001, 5}}}), R"({"1001":{"id":1001,"num":5}})");
    EXPECT_EQ(ModuleText(ItemSave{}), "{}");
    NewGuideSave guide;
    guide.WillGuideId = 3;
    guide.CompleteGuideIdList = {1, 2};
    const std::string text = ModuleText(guide);
    EXPECT_EQ(
        text,
        R"({"WillGuideId":"3","CurrentGuideId":"0","CurrentGuideGroupId":"0","CompleteGuideIdList":"[1,2]","CompleteGuideGroupIdList":"[]"})");
    NewGuideSave back;
    ReadModule(text, back);
    EXPECT_EQ(ModuleText(back), text);
    PlayerSave player;
    // Quotes and backslashes are escaped twice, once in the inner JSON and once in the string
    // around it, so the name must survive both steps.
    player.PlayerInfo.playerNickName = "玩家 {\"7\"}, \\";
    PlayerSave again;
    ReadModule(ModuleText(player), again);
    EXPECT_EQ(again.PlayerInfo.playerNickName, player.PlayerInfo.playerNickName);
}

TEST_F(SaveTest, FilesAreObfuscatedAndPreviousVersionIsKept)
{
    EXPECT_FALSE(Service.HasModule("Chapter"));
    EXPECT_THROW(Service.Load("Chapter"), std::runtime_error);
    const std::string text = "玩家 and a text that is longer than the key of forty-six bytes";
    EXPECT_TRUE(Service.Save("Chapter", text));
    EXPECT_TRUE(Service.Save("Chapter", "second"));
    EXPECT_EQ(Service.Load("Chapter"), "second");
    EXPECT_EQ(Service.LoadPrevious("Chapter"), text);
    std::ifstream file(Folder / "Chapter.txt.old", std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    // Save must not change the length. The next check reads byte 46, so the test has to stop here
    // if the file is shorter.
    ASSERT_EQ(bytes.size(), text.size());
    // XOR of a stored byte with its plain byte gives the key byte. Positions 0 and 46 give the
    // same one because the key repeats after 46 bytes.
    EXPECT_EQ(bytes[0] ^ text[0], bytes[46] ^ text[46]);
    EXPECT_EQ(bytes.find("text"), std::string::npos);
    Service.ClearModule("Chapter");
    EXPECT_FALSE(Service.HasModule("Chapter"));
}

TEST_F(SaveTest, DamagedFileLosesOnlyLastChange)
{
    // The newest text is encoded before it is cut, so the first broken file is half of a real
    // save, while the other two are noise and an empty file.
    const std::string good = ModuleText(Chapters(2)), newest = GetXorBytes(ModuleText(Chapters(3)));
    for (const std::string& broken :
         {newest.substr(0, newest.size() / 2), std::string("\x01\x02 noise"), std::string()}) {
        // Two saves put the good text into both the file and its previous version, before the file
        // is broken.
        Service.Save("Chapter", good);
        Service.Save("Chapter", good);
        Break("Chapter.txt", broken);
        ChapterSave loaded;
        EXPECT_TRUE(LoadModule("Chapter", loaded));
        EXPECT_EQ(ModuleText(loaded), good);
        EXPECT_EQ(Service.TakeDamaged(), (std::vector<DamagedModule>{{"Chapter", true}}));
        Service.Save("Chapter", good); // the damaged file must not replace the good copy
        EXPECT_EQ(Service.LoadPrevious("Chapter"), good);
    }
    EXPECT_EQ(Files(), 2 + 3); // the damaged files are kept under other names

    // Now only the new and the previous file exist. The new one is complete, so the start must use
    // it without reporting damage.
    fs::rename(Folder / "Chapter.txt", Folder / "Chapter.txt.new"); // as if the game was killed between two renames
    Service.SetFolder(Folder.string());
    ChapterSave loaded;
    EXPECT_TRUE(LoadModule("Chapter", loaded));
    EXPECT_TRUE(Service.TakeDamaged().empty());
    fs::remove(Folder / "Chapter.txt"); // as if the player deleted the file
    EXPECT_TRUE(LoadModule("Chapter", loaded));
    EXPECT_EQ(Service.TakeDamaged(), (std::vector<DamagedModule>{{"Chapter", true}}));

    // Here the new file is incomplete and there is no other one. No save was ever finished, so
    // this counts as a new player and not as damage.
    Break("Player.txt.new", "half of the ver"); // as if the game was killed while it wrote the first file
    Service.SetFolder(Folder.string());
    PlayerSave player;
    EXPECT_FALSE(LoadModule("Player", player));
    EXPECT_TRUE(Service.TakeDamaged().empty());
}

TEST_F(SaveTest, UnreadableFileUsesPreviousVersion)
{
    const std::string good = ModuleText(Chapters(2));
    Service.Save("Chapter", good);
    Service.Save("Chapter", ModuleText(Chapters(3)));
    // Another user must be able to rename the unreadable file, which needs write permission for
    // the folder.
    fs::permissions(Folder, fs::perms::all);
    fs::permissions(Folder / "Chapter.txt", fs::perms::none);
    // Changes the user only for file access of this thread. Without root rights the call has no
    // effect, but then the missing permissions already stop the owner of the file.
    const int user = setfsuid(65534); // another user, because root can read every file
    ChapterSave loaded;
    EXPECT_TRUE(Service.HasModule("Chapter"));
    EXPECT_TRUE(LoadModule("Chapter", loaded));
    // Restores the user before the checks, which need access to the folder again.
    setfsuid(uid_t(user));
    EXPECT_EQ(ModuleText(loaded), good);
    EXPECT_EQ(Service.TakeDamaged(), (std::vector<DamagedModule>{{"Chapter", true}}));
    EXPECT_EQ(Files(), 2); // the unreadable file is kept under another name
}

TEST_F(SaveTest, OnlyInvalidEntriesAreLost)
{
    // Chapter 1002 has text in place of a number, and the second dictionary is a number. Each
    // fault may only cost its own part, so chapter 1001 remains.
    const std::string text =
        R"({"DBSimpleChapterInfoDict":"{\"1001\":{\"ChapterId\":1001},\"1002\":{\"ChapterId\":\"x\"}}","DBDifficultChapterInfoDict":"7"})";
    Break("Chapter.txt", GetXorBytes(text));
    ChapterSave loaded;
    EXPECT_TRUE(LoadModule("Chapter", loaded));
    EXPECT_EQ(loaded.DBSimpleChapterInfoDict.Count(), 1);
    EXPECT_EQ(loaded.DBSimpleChapterInfoDict.Get(1001).ChapterId, 1001);
    EXPECT_TRUE(loaded.DBDifficultChapterInfoDict.IsEmpty());

    Break("Player.txt", "nothing that could be read");
    PlayerSave player;
    EXPECT_FALSE(LoadModule("Player", player));
    // Both flags are false because Break wrote the files directly and there is no previous version
    // to fall back on.
    EXPECT_EQ(Service.TakeDamaged(), (std::vector<DamagedModule>{{"Chapter", false}, {"Player", false}}));
}

TEST_F(SaveTest, FolderNamedLikeSaveIsRenamed)
{
    Service.Save("Item", "first");
    Service.Save("Item", "second");
    for (const char* path : {"Item.txt", "Item.txt.old", "Item.txt.new"}) {
        fs::remove(Folder / path);
        // The inner folder matters: a rename cannot replace a folder that is not empty, so the
        // service has to move it out of the way.
        fs::create_directories(Folder / path / "mine");
        Service.SetFolder(Folder.string());
        // Two saves are needed to write both the file and the previous version again, whichever
        // name was taken.
        for (const char* text : {"third", "fourth"}) EXPECT_TRUE(Service.Save("Item", text)) << path;
        EXPECT_EQ(Service.Load("Item") + *Service.LoadPrevious("Item"), "fourththird");
    }
    // The three folders must still exist with their contents, only under other names.
    EXPECT_EQ(std::count_if(fs::directory_iterator(Folder), fs::directory_iterator(),
                            [](const auto& left) { return fs::exists(left.path() / "mine"); }),
              3);
}

// Truncates saves that have no backup. All entries that are complete before the cut must still be loaded.
TEST_F(SaveTest, TruncatedFileKeepsCompleteEntries)
{
    const std::string whole = ModuleText(Chapters(3)),
                      bag = ModuleText(ItemSave{{1001, {1001, 5}}, {1002, {1002, 6}}});
    // Tries every cut from a quarter of the text up to one missing byte.
    for (size_t size = whole.size() / 4; size < whole.size(); ++size) {
        Break("Chapter.txt", GetXorBytes(whole.substr(0, size)));
        ChapterSave loaded;
        LoadModule("Chapter", loaded);
        const auto& chapters = loaded.DBSimpleChapterInfoDict;
        // If the cut lies behind the start of "1002", chapter 1001 is complete, and the same holds
        // for "1003" and chapter 1002. A cut between the two thus demands at least one chapter.
        // More are allowed, because the chapter at the cut can be complete too.
        ASSERT_GE(chapters.Count(), int(size > whole.find("1002")) + int(size > whole.find("1003"))) << size;
        for (const auto& [id, chapter] : chapters) ASSERT_EQ(chapter.ChapterId, id) << size;
    }
    // Without its last 4 characters the text ends with "num" and no value, so item 1002 is lost
    // and item 1001 stays.
    Break("Item.txt", GetXorBytes(bag.substr(0, bag.size() - 4)));
    ItemSave items;
    EXPECT_TRUE(LoadModule("Item", items));
    EXPECT_EQ(ModuleText(items), ModuleText(ItemSave{{1001, {1001, 5}}}));
    Service.TakeDamaged();
}

// After any single wrong bit, the last saved data or the previous file is loaded.
TEST_F(SaveTest, DetectsSingleBitErrors)
{
    const auto texts = [](bool isBag, int number) {
        NewGuideSave guide;
        guide.WillGuideId = number;
        guide.CompleteGuideIdList = {1, number};
        return isBag ? ModuleText(ItemSave{{1001, {1001, number}}}) : ModuleText(guide);
    };
    for (const bool isBag : {false, true}) {
        const std::string module = isBag ? "Item" : "NewGuide", newest = texts(isBag, 3), old = texts(isBag, 2);
        const CheckSumKind kind = isBag ? CheckSumKind::Bag : CheckSumKind::Module;
        const std::string file = GetXorBytes(AddCheckSum(newest, kind));
        for (size_t bit = 0; bit < file.size() * 8; ++bit) {
            std::string broken = file;
            // Bit 13, for example, is bit 5 of byte 1. The flip hits the encoded file, including
            // the check sum in it.
            broken[bit / 8] ^= char(1 << bit % 8);
            // Both files are written again for each bit, because loading a damaged save can rename
            // files.
            Break(module + ".txt.old", GetXorBytes(AddCheckSum(old, kind)));
            Break(module + ".txt", broken);
            ItemSave bag;
            NewGuideSave guide;
            ASSERT_TRUE(isBag ? LoadModule(module, bag) : LoadModule(module, guide));
            Service.TakeDamaged();
            const std::string loaded = isBag ? ModuleText(bag) : ModuleText(guide);
            // The comparison leaves out the closing brace of the newest text, so a result with all
            // of its entries and something behind them passes too. Lost or changed entries do not.
            ASSERT_TRUE(loaded == old || loaded.starts_with(newest.substr(0, newest.size() - 1))) << bit << loaded;
        }
    }
    EXPECT_EQ(RemoveCheckSum(texts(true, 3)), texts(true, 3)); // files of older releases have no check sum
}

TEST_F(SaveTest, FailedWritesAreRetried)
{
    const std::string hero(100, 'h');
    Service.Save("Item", "paid not yet");
    Service.Save("NewRole", "nobody");
    {
        const FullDisk nearly(50); // 50 bytes: enough for "paid", but not for `hero`
        EXPECT_FALSE(Service.Save("NewRole", hero));
        // The 4 bytes of "paid" would fit, but this save must fail as well: while the hero is
        // waiting, the payment must not reach the disk alone.
        EXPECT_FALSE(Service.Save("Item", "paid"));
        Service.SaveSoon("Task", "counted");
        // Load returns what is on the disk and not the text that is still waiting.
        EXPECT_EQ(Service.Load("Item") + Service.Load("NewRole"), "paid not yetnobody");
        EXPECT_FALSE(Service.SaveUnsaved());
        EXPECT_FALSE(Service.HasModule("Task"));
    }
    // Four calls could not write, but only two errors may be reported.
    EXPECT_EQ(Errors.size(), 2u);
    Errors.clear();
    EXPECT_TRUE(Service.SaveUnsaved());
    EXPECT_EQ(Service.Load("Item") + Service.Load("NewRole") + Service.Load("Task"), "paid" + hero + "counted");
}

// Features continue while the folder is locked, and the saves are written later.
TEST_F(SaveTest, LockedFolderOnlyDelaysSaves)
{
    Service.Save("Item", "before");
    {
        const LockedFolder locked(Folder, false);
        EXPECT_FALSE(Service.Save("Item", "paid")); // fails now; the text is written later
        // A retry in the locked folder fails again and must keep the text for the next one.
        EXPECT_FALSE(Service.SaveUnsaved());
    }
    Errors.clear();
    EXPECT_TRUE(Service.SaveUnsaved());
    EXPECT_EQ(Service.Load("Item"), "paid");

    fs::create_directories(Folder / "Replace.list" / "somebody's"); // the journal's name is taken by a folder
    Service.SetFolder(Folder.string());
    EXPECT_TRUE(Service.Replace({{"Item", "new"}}));
    EXPECT_EQ(Service.Load("Item"), "new");
}

TEST_F(SaveTest, LateFailureDoesNotReplaceNewerText)
{
    {
        const FullDisk full;
        Service.SaveSoon("Task", std::string(20'000'000, 'o')); // keeps the saving thread busy for a while
        Service.Save("Item", "paid");
        // Arrives while the first text is probably still being written. When that write fails, its
        // text must not go back into the queue over this one.
        Service.SaveSoon("Task", "newer");
        EXPECT_FALSE(Service.HasModule("Task")); // not on the disk, because the saving thread could not write it
        EXPECT_FALSE(Service.SaveUnsaved());
    }
    Errors.clear();
    EXPECT_TRUE(Service.SaveUnsaved());
    EXPECT_TRUE(Service.Load("Task") == "newer"); // not EXPECT_EQ: it would print 20 MB
}

TEST_F(SaveTest, SaveSoonWritesNewestTextInBackground)
{
    for (int i = 0; i < 200; ++i) Service.SaveSoon("Mall", std::to_string(i));
    // Load directly after SaveSoon must already give the last of the 200 texts.
    EXPECT_EQ(Service.Load("Mall"), "199");
    Service.SaveSoon("Mall", "old");
    // The direct save is newer than the waiting text, so the saving thread must not write "old"
    // after it.
    Service.Save("Mall", "new");
    EXPECT_EQ(Service.Load("Mall"), "new");

    {
        const FullDisk full;
        Service.SaveSoon("Mall", "later");
        EXPECT_EQ(Service.Load("Mall"), "new");
        EXPECT_FALSE(Service.SaveUnsaved());
    }
    Errors.clear();
    EXPECT_TRUE(Service.SaveUnsaved());
    EXPECT_EQ(Service.Load("Mall"), "later");

    Service.SaveSoon("Task", "last");
    Service.SetFolder(Folder.string()); // first writes the waiting saves, as when the game exits
    EXPECT_EQ(Service.Load("Task"), "last");
}

TEST_F(SaveTest, ReplaceChangesAllFilesOrNone)
{
    Service.Save("Item", "{}");
    for (const char* taken : {"Task.txt.coming", "Task.txt"}) { // names that a folder has taken
        fs::create_directories(Folder / taken / "somebody's");
        // Item comes first in the list and could be written before Task fails. Its old text must
        // still be there, whether the name of the prepared file or the final name is taken.
        EXPECT_FALSE(Service.Replace({{"Item", "new"}, {"Task", "new"}})) << taken;
        EXPECT_EQ(Service.Load("Item"), "{}");
        fs::remove_all(Folder / taken);
    }
    EXPECT_TRUE(Service.Replace({{"Item", "new"}}));
    EXPECT_EQ(Service.Load("Item"), "new");
}

TEST_F(SaveTest, EmptyFolderNameWritesNoFiles)
{
    Service.Save("Item", "{}");
    const fs::path before = fs::current_path();
    // With an empty folder name, a careless path would be relative to the current folder. Making
    // the real save folder the current one would reveal such a write, because Item would change.
    fs::current_path(Folder);
    Service.SetFolder("");
    EXPECT_FALSE(Service.HasModule("Item"));
    // Without a folder, Replace and Save still report success, so the game can go on.
    EXPECT_TRUE(Service.Replace({{"Item", "new"}}));
    EXPECT_TRUE(Service.Save("Item", "new"));
    fs::current_path(before);
    Service.SetFolder(Folder.string());
    EXPECT_EQ(Service.Load("Item"), "{}");
    EXPECT_EQ(Files(), 1);
}

// The save path leads to another folder while the game runs, for example because a drive was mounted there.
TEST_F(SaveTest, SavesThatAppearDuringTheRunAreNotOverwritten)
{
    const auto replaceFolder = [this] {
        const fs::path old = Folder.string() + "-old";
        fs::rename(Folder, old); // renamed first, because the saving thread may still write into the folder
        fs::remove_all(old);
        fs::create_directory(Folder);
    };
    Service.Save("Item", "items");
    Service.Save("Task", "tasks");
    Service.SaveSoon("Mall", "mall");
    for (const bool isSoon : {false, true}) { // both Save and SaveSoon must fill an empty folder with all modules
        replaceFolder();
        // The cast gives both branches of the conditional the type void, which the language
        // requires here.
        isSoon ? Service.SaveSoon("Mall", "more") : void(Service.Save("Mall", "more"));
        EXPECT_TRUE(Service.SaveUnsaved());
        EXPECT_FALSE(Service.HasForeignSaves());
        EXPECT_EQ(Service.Load("Item") + Service.Load("Task") + Service.Load("Mall"), "itemstasksmore");
    }
    // This time the folder itself is missing, and SaveUnsaved has to create it again with the
    // known modules.
    fs::remove_all(Folder);
    EXPECT_TRUE(Service.SaveUnsaved());
    EXPECT_EQ(Service.Load("Item"), "items");

    const fs::path away = Folder.string() + "-away";
    fs::rename(Folder, away);
    // A plain file takes the place of the folder, so the save can neither write nor create the
    // folder. The text has to wait until the folder is back.
    std::ofstream(Folder) << "no folder";
    EXPECT_FALSE(Service.Save("Item", "later"));
    fs::remove(Folder);
    fs::rename(away, Folder); // the original folder is back
    EXPECT_TRUE(Service.SaveUnsaved());
    EXPECT_EQ(Service.Load("Item"), "later");

    replaceFolder();
    // A previous version alone is enough to mark the folder as somebody else's. From here each way
    // of saving must refuse to write, and the file count below stays 1.
    Break("Item.txt.old", "theirs");
    EXPECT_FALSE(Service.Save("Item", "new"));
    Service.SaveSoon("Task", "new");
    EXPECT_FALSE(Service.Replace({{"Item", "archive"}}));
    EXPECT_FALSE(Service.SaveUnsaved());
    EXPECT_TRUE(Service.HasForeignSaves());
    EXPECT_EQ(Files(), 1);
    EXPECT_FALSE(Errors.empty());
    Errors.clear();
    Service.SetFolder(Folder.string()); // the next start uses the new saves
    EXPECT_TRUE(Service.Save("Item", "newer"));
}

TEST_F(SaveTest, LinkToMissingDriveThrows)
{
    const fs::path drive = Folder / "drive", link = Folder / "link";
    fs::create_directory_symlink(drive, link);
    // The link leads nowhere, both as the save folder itself and as its parent. SetFolder must
    // throw and not create the target, or the saves would lie where the drive gets mounted later.
    for (const fs::path& player : {link, link / "player"})
        EXPECT_THROW(Service.SetFolder(player), std::runtime_error);
    EXPECT_FALSE(fs::exists(drive));
    fs::create_directory(drive); // as if the drive was mounted
    Service.SetFolder(link / "player");
    EXPECT_TRUE(Service.Save("Item", "items"));
    EXPECT_TRUE(fs::exists(drive / "player" / "Item.txt"));
}

TEST_F(SaveTest, NewRecordsHaveCorrectDefaults)
{
    // Some defaults read the calendar when a record is created, so the time must be set first. At
    // 10:00 on May 1, the next refresh is at 5:00 on May 2.
    The<Calendar>().Set(DateTime(2024, 5, 1, 10));
    EXPECT_EQ(DBTrialLandInfo{}.NextRefreshTime, DateTime(2024, 5, 2, 5));
    EXPECT_EQ(DBBattlePassInfo{}.FreeGiftReceive, DateTime(2024, 5, 1, 10));
    EXPECT_EQ(DBRelicGridInfo{}.Status, 2);
    EXPECT_EQ(DBRewardInfo({1, 2008, 5}).num, 5);
    MallSave mall;
    mall.OnLineGiftInfo.RemainingTime = TimeSpan::Minutes(90);
    EXPECT_NE(WriteJson(mall).find(R"("RemainingTime":"01:30:00")"), std::string::npos);
}

// Reads the sample once directly and once through the save files, and compares both as module
// texts, so the layout of the sample file does not matter. The path is relative, so the test must
// run in the folder that contains "content".
template <class Saved>
void ExpectSample(const std::string& module)
{
    std::ifstream file("content/samples/player/" + module + ".json");
    const std::string json{std::istreambuf_iterator<char>(file), {}};
    Saved saved;
    EXPECT_NO_THROW(ReadJson(json, saved, FieldCheck::Known)) << module;
    Saved loaded;
    EXPECT_TRUE(LoadModule(module, loaded)) << module;
    EXPECT_EQ(ModuleText(loaded), ModuleText(saved));
}

TEST_F(SaveTest, SamplePlayerCanBeLoaded)
{
    // Writes into the folder that the fixture has already set, so the calls below load these
    // files.
    WriteSamplePlayer("content/samples/player", Folder.string());
    ExpectSample<BattlePassSave>("BattlePass");
    ExpectSample<ChapterSave>("Chapter");
    ExpectSample<ChipSystemSave>("ChipSystem");
    ExpectSample<DailyMissionSave>("DailyMission");
    ExpectSample<ItemSave>("Item");
    ExpectSample<MallSave>("Mall");
    ExpectSample<MonsterManualSave>("MonsterManual");
    ExpectSample<NewGuideSave>("NewGuide");
    ExpectSample<NewRoleSave>("NewRole");
    ExpectSample<OffLineRewardSave>("OffLineReward");
    ExpectSample<PermanentAdFreeGiftSave>("PermanentAdFreeGift");
    ExpectSample<PlayerSave>("Player");
    ExpectSample<RecruitSave>("Recruit");
    ExpectSample<RelicSave>("Relic");
    ExpectSample<SigninSave>("Signin");
    ExpectSample<SurviveWaySave>("SurviveWay");
    ExpectSample<TaskSave>("Task");
    ExpectSample<TrialLandSave>("TrialLand");
    ExpectSample<VipSave>("Vip");
    // No module may have needed a repair or its previous file, which the comparisons alone would
    // not show.
    EXPECT_TRUE(Service.TakeDamaged().empty());
}

}
