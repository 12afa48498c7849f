#include "game/save/saved_module.h"

#include "engine/base/files.h"
#include "game/dev/sample_player.h"
#include "game/save/records/activity_records.h"
#include "game/save/records/hero_records.h"
#include "game/save/records/mall_records.h"
#include "game/save/records/progress_records.h"
#include "tests/engine/base/beat.h"

#include <filesystem>
#include <fstream>
#include <sys/fsuid.h>

using namespace engine;
using namespace game;

namespace {

namespace fs = std::filesystem;

struct SaveTest : BaseTest {
    TemporaryFolder Temporary;
    const fs::path Folder = Temporary.Path;
    DBService& Service = The<DBService>();

    SaveTest() { Service.SetFolder(Temporary.Path); }

    void Break(const std::string& file, const std::string& bytes)
    {
        std::ofstream(Folder / file, std::ios::binary) << bytes;
    }
    int Files() const { return int(std::distance(fs::directory_iterator(Folder), fs::directory_iterator())); }

    static ChapterSave Chapters(int count)
    {
        ChapterSave save;
        for (int i = 1; i <= count; ++i)
            save.DBSimpleChapterInfoDict[1000 + i] = {1000 + i, i, {{1000 + 10 * i + 1, 2}}, true};
        return save;
    }
};

TEST_F(SaveTest, ModulesHoldTextInText)
{
    EXPECT_EQ(ModuleText(MonsterManualSave{}),
              R"({"monsterInfo":"{\"IsUnlock\":false,\"ReceivedMonsterList\":[],\"ShowMonsterList\":[]}"})");
    EXPECT_EQ(ModuleText(ItemSave{{1001, {1001, 5}}}), R"({"1001":{"id":1001,"num":5}})");
    EXPECT_EQ(ModuleText(ItemSave{}), "{}");
    NewGuideSave guide;
    guide.WillGuideId = 3, guide.CompleteGuideIdList = {1, 2};
    const std::string text = ModuleText(guide);
    EXPECT_EQ(
        text,
        R"({"WillGuideId":"3","CurrentGuideId":"0","CurrentGuideGroupId":"0","CompleteGuideIdList":"[1,2]","CompleteGuideGroupIdList":"[]"})");
    NewGuideSave back;
    ReadModule(text, back);
    EXPECT_EQ(ModuleText(back), text);
    PlayerSave player;
    player.PlayerInfo.playerNickName = "玩家 {\"7\"}, \\";
    PlayerSave again;
    ReadModule(ModuleText(player), again);
    EXPECT_EQ(again.PlayerInfo.playerNickName, player.PlayerInfo.playerNickName);
}

TEST_F(SaveTest, FilesAreScrambledAndTheLastGoodOneStays)
{
    EXPECT_FALSE(Service.HasModule("Chapter"));
    EXPECT_THROW(Service.Load("Chapter"), std::runtime_error);
    const std::string text = "玩家 and a text that is longer than the key of forty-six bytes";
    EXPECT_TRUE(Service.Save("Chapter", text));
    EXPECT_TRUE(Service.Save("Chapter", "second"));
    EXPECT_EQ(Service.Load("Chapter"), "second");
    EXPECT_EQ(Service.LoadOld("Chapter"), text);
    std::ifstream file(Folder / "Chapter.txt.old", std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    ASSERT_EQ(bytes.size(), text.size());
    EXPECT_EQ(bytes[0] ^ text[0], bytes[46] ^ text[46]);
    EXPECT_EQ(bytes.find("text"), std::string::npos);
    Service.ClearModule("Chapter");
    EXPECT_FALSE(Service.HasModule("Chapter"));
}

TEST_F(SaveTest, ADamagedFileCostsNothingButTheLastChange)
{
    const std::string good = ModuleText(Chapters(2)), newest = GetXorBytes(ModuleText(Chapters(3)));
    for (const std::string& broken :
         {newest.substr(0, newest.size() / 2), std::string("\x01\x02 noise"), std::string()}) {
        Service.Save("Chapter", good);
        Service.Save("Chapter", good);
        Break("Chapter.txt", broken);
        ChapterSave loaded;
        EXPECT_TRUE(LoadModule("Chapter", loaded));
        EXPECT_EQ(ModuleText(loaded), good);
        EXPECT_EQ(Service.TakeDamaged(), (std::vector<DamagedModule>{{"Chapter", true}}));
        Service.Save("Chapter", good); // the good copy is not lost to the damaged one
        EXPECT_EQ(Service.LoadOld("Chapter"), good);
    }
    EXPECT_EQ(Files(), 2 + 3); // the damaged ones are still there

    fs::rename(Folder / "Chapter.txt", Folder / "Chapter.txt.new"); // killed between the renames
    Service.SetFolder(Folder.string());
    ChapterSave loaded;
    EXPECT_TRUE(LoadModule("Chapter", loaded));
    EXPECT_TRUE(Service.TakeDamaged().empty());
    fs::remove(Folder / "Chapter.txt"); // somebody took it away
    EXPECT_TRUE(LoadModule("Chapter", loaded));
    EXPECT_EQ(Service.TakeDamaged(), (std::vector<DamagedModule>{{"Chapter", true}}));

    Break("Player.txt.new", "half of the ver"); // killed while the first file was written
    Service.SetFolder(Folder.string());
    PlayerSave player;
    EXPECT_FALSE(LoadModule("Player", player));
    EXPECT_TRUE(Service.TakeDamaged().empty());
}

TEST_F(SaveTest, AFileThatMayNotBeReadIsNotTakenForAMissingOne)
{
    const std::string good = ModuleText(Chapters(2));
    Service.Save("Chapter", good);
    Service.Save("Chapter", ModuleText(Chapters(3)));
    fs::permissions(Folder, fs::perms::all);
    fs::permissions(Folder / "Chapter.txt", fs::perms::none);
    const int user = setfsuid(65534); // root may read everything
    ChapterSave loaded;
    EXPECT_TRUE(Service.HasModule("Chapter"));
    EXPECT_TRUE(LoadModule("Chapter", loaded));
    setfsuid(uid_t(user));
    EXPECT_EQ(ModuleText(loaded), good);
    EXPECT_EQ(Service.TakeDamaged(), (std::vector<DamagedModule>{{"Chapter", true}}));
    EXPECT_EQ(Files(), 2); // it is still there, under another name
}

TEST_F(SaveTest, OnlyTheEntryThatDoesNotFitIsLost)
{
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
    EXPECT_EQ(Service.TakeDamaged(), (std::vector<DamagedModule>{{"Chapter", false}, {"Player", false}}));
}

TEST_F(SaveTest, WhatCannotBeWrittenIsKeptAndTriedAgain)
{
    Service.Save("Item", "{}");
    fs::create_directory(Folder / "Item.txt.new"); // in the way, also for root
    EXPECT_FALSE(Service.Save("Item", R"({"1":{"id":1,"num":2}})"));
    EXPECT_FALSE(Service.Save("Item", R"({"1":{"id":1,"num":3}})"));
    EXPECT_EQ(Service.Load("Item"), "{}");
    EXPECT_FALSE(Service.SaveWaiting());
    EXPECT_EQ(Errors.size(), 1u);
    Errors.clear();
    fs::remove(Folder / "Item.txt.new");
    EXPECT_TRUE(Service.SaveWaiting());
    EXPECT_EQ(Service.Load("Item"), R"({"1":{"id":1,"num":3}})");
}

// The thread's last text is there for whoever asks next, and at the end of the run; a failure is kept like any other.
TEST_F(SaveTest, WhatOnlyCountsIsWrittenMeanwhile)
{
    for (int i = 0; i < 200; ++i) Service.SaveSoon("Mall", std::to_string(i));
    EXPECT_EQ(Service.Load("Mall"), "199");
    Service.SaveSoon("Mall", "old");
    Service.Save("Mall", "new");
    EXPECT_EQ(Service.Load("Mall"), "new");

    fs::create_directory(Folder / "Mall.txt.new");
    Service.SaveSoon("Mall", "later");
    EXPECT_EQ(Service.Load("Mall"), "new");
    EXPECT_FALSE(Service.SaveWaiting());
    Errors.clear();
    fs::remove(Folder / "Mall.txt.new");
    EXPECT_TRUE(Service.SaveWaiting());
    EXPECT_EQ(Service.Load("Mall"), "later");

    Service.SaveSoon("Task", "last");
    Service.SetFolder(Folder.string()); // as at the end
    EXPECT_EQ(Service.Load("Task"), "last");
}

TEST_F(SaveTest, AReplacementIsWholeOrNothing)
{
    Service.Save("Item", "{}");
    fs::create_directory(Folder / "Task.txt.coming");
    EXPECT_FALSE(Service.Replace({{"Item", "new"}, {"Task", "new"}}));
    EXPECT_EQ(Service.Load("Item"), "{}");
    EXPECT_TRUE(Service.Replace({{"Item", "new"}}));
    EXPECT_EQ(Service.Load("Item"), "new");
}

TEST_F(SaveTest, ARunWithoutAFolderLeavesTheFilesAroundItAlone)
{
    Service.Save("Item", "{}");
    const fs::path before = fs::current_path();
    fs::current_path(Folder);
    Service.SetFolder("");
    EXPECT_FALSE(Service.HasModule("Item"));
    EXPECT_TRUE(Service.Replace({{"Item", "new"}}));
    EXPECT_TRUE(Service.Save("Item", "new"));
    fs::current_path(before);
    Service.SetFolder(Folder.string());
    EXPECT_EQ(Service.Load("Item"), "{}");
    EXPECT_EQ(Files(), 1);
}

TEST_F(SaveTest, NewRecordsBeginAsTheyShould)
{
    The<Calendar>().Set(DateTime(2024, 5, 1, 10));
    EXPECT_EQ(DBTrialLandInfo{}.NextRefreshTime, DateTime(2024, 5, 2, 5));
    EXPECT_EQ(DBBattlePassInfo{}.FreeGiftReceive, DateTime(2024, 5, 1, 10));
    EXPECT_EQ(DBRelicGridInfo{}.Status, 2);
    EXPECT_EQ(DBRewardInfo({1, 2008, 5}).num, 5);
    MallSave mall;
    mall.OnLineGiftInfo.RemainingTime = TimeSpan::Minutes(90);
    EXPECT_NE(WriteJson(mall).find(R"("RemainingTime":"01:30:00")"), std::string::npos);
}

template <class Saved>
void ExpectSample(const std::string& module)
{
    std::ifstream file("content/samples/player/" + module + ".json");
    const std::string json{std::istreambuf_iterator<char>(file), {}};
    Saved saved;
    EXPECT_NO_THROW(ReadJson(json, saved, Names::Known)) << module;
    Saved loaded;
    EXPECT_TRUE(LoadModule(module, loaded)) << module;
    EXPECT_EQ(ModuleText(loaded), ModuleText(saved));
}

TEST_F(SaveTest, TheSamplePlayerCanBeLoaded)
{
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
    EXPECT_TRUE(Service.TakeDamaged().empty());
}

}
