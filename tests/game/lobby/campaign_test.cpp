/*
 * Checks campaign progress, its saves, the lobby and the finish form. The Campaign tests work on a
 * bare chapter manager with four invented chapters, whereas the Lobby and Finish tests run a whole
 * TestGame and reach its managers through The. Where a test needs two games on related save files,
 * the first lives in an inner block, so it has ended before the second one starts. The Finish
 * tests open the finish form over an SDK channel that never reports the end of an advert, then
 * step the game's time to see what the form does while it waits.
 */
#include "engine/app/texts.h"
#include "engine/base/files.h"
#include "engine/base/random.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/finish/finish_data.h"
#include "game/battle/finish/finish_rewards.h"
#include "game/core/asset_names.h"
#include "game/core/dialogs.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/scene_events.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_events.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/lobby_forms.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/save/db_service.h"
#include "game/sdk/sdk_component.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

#include <filesystem>
#include <malloc.h>
#include <random>

using namespace game;
using engine::TemporaryFolder;
using engine::The;

namespace fs = std::filesystem;

namespace {

// Four chapters with different numbers of stages, in both difficulties.
struct Campaign : BaseTest {
    TemporaryFolder Saves{fs::exists("/dev/shm") ? "/dev/shm" : ""}; // in memory: the test writes 20,000 saves
    Campaign()
    {
        // The save folder is set before a test makes its ChapterManager, so that each pass of a
        // stage is saved there.
        The<DBService>().SetFolder(Saves.Path);
        PutRows<DRChapterBase>(4, [](DRChapterBase& row, int i) {
            row.Id = 1001 + i;
            row.Chapter = i + 1;
        });
        // The lengths add up to 10 stages, and two difficulties make the 20 rows requested below.
        constexpr int lengths[] = {3, 1, 4, 2};
        PutRows<DRChapterStage>(20, [&](DRChapterStage& row, int i) {
            // Two neighbouring rows are the same stage in both difficulties. For i = 9, number
            // starts at 4; taking away 3 and then 1 leaves number 0 in chapter index 2. The row
            // becomes chapter 3, stage 1, difficulty 2, with the Id 3012. The largest i, 19, ends
            // at chapter 4, stage 2, so the loop stays inside lengths.
            int number = i / 2, chapter = 0;
            while (number >= lengths[chapter]) number -= lengths[chapter++];
            row.Chapter = chapter + 1;
            row.StageNumber = number + 1;
            row.StageDifficulty = i % 2 + 1;
            row.StageRoute = 1;
            // The last stage of a chapter gets type 2. Chapter 2 has a single stage, which is
            // therefore both its first and its last.
            row.StageType = row.StageNumber == lengths[chapter] ? 2 : 1;
            row.Id = 1000 * row.Chapter + 10 * row.StageNumber + row.StageDifficulty;
        });
    }
};

}

// Whatever the order of stages, the player can pass all of both difficulties, and no stage is unlocked too early.
TEST_F(Campaign, AnyOrderOfStagesCanBeCompleted)
{
    ChapterManager chapters;
    chapters.Init();
    // Each seed starts again from this text, so that no progress carries over from the round
    // before.
    const std::string fresh = chapters.ModuleText();
    engine::Random dice;
    for (int seed = 0; seed < 1000; ++seed) {
        chapters.LoadText(fresh);
        dice.Seed(uint64_t(seed));
        // There are as many passes as rows, so a round that gets through has no room for a dead
        // end.
        for (int passed = 0; passed < 20; ++passed) {
            std::vector<int> open;
            for (const DRChapterStage* stage : GetDRChapterStageList()) {
                // State 1 is a stage that is unlocked but not yet passed; the saves in the next
                // test use 2 for passed ones.
                if (chapters.GetStageState(stage->Id) != 1) continue;
                // The first stage of a chapter is left out of this check, because it opens with
                // its chapter and not after a stage before it.
                EXPECT_TRUE(stage->StageNumber == 1 || chapters.CheckStageUnlockStatus(stage->Id).empty());
                open.push_back(stage->Id);
            }
            // The assertion also protects the next line, which would index an empty vector. The
            // seed and the count in the message are enough to repeat the failing order.
            ASSERT_FALSE(open.empty()) << "seed " << seed << ", after " << passed << " stages";
            chapters.StagePass(open[size_t(dice.Int(0, int(open.size())))]);
        }
        // No game runs here to deliver the queued events, so it is done by hand after each round;
        // otherwise those of all rounds would pile up.
        The<engine::Events>().Deliver();
    }
    // Chapter 4 has two stages, so 4021 is the last normal one, and 0 means that nothing follows.
    EXPECT_EQ(chapters.GetNextStageId(4021), 0);
}

// Damaged tables can have unlocked a chapter too early, which is then the first one in the save.
TEST_F(Campaign, NewestStageFollowsTheTables)
{
    ChapterSave save;
    // Both orders are wrong on purpose: chapter 3 comes before chapters 1 and 2, and its open
    // stage 3021 comes before the passed stage 3011.
    save.DBSimpleChapterInfoDict[1003] = {1003, 3, {{3021, 1}, {3011, 2}}, true};
    save.DBSimpleChapterInfoDict[1001] = {1001, 1, {{1011, 2}, {1021, 2}, {1031, 2}}, true};
    save.DBSimpleChapterInfoDict[1002] = {1002, 2, {{2011, 2}}, true};
    ChapterManager chapters;
    chapters.LoadText(ModuleText(save));
    // The answer has to come from the order of the tables. Taking the last record of the save
    // would give 2011, a stage of chapter 2.
    EXPECT_EQ(chapters.GetUnlockedHighestStageId(1), 3021);
    EXPECT_EQ(chapters.GetPassHighestStageId(1), 3011);
}

// The first game writes good saves. Then the chapter file is cut, a map is replaced by broken JSON
// and an unknown item is in the save, and the second game must still reach a usable lobby.
TEST(Lobby, OpensWithDamagedSaves)
{
    const TemporaryFolder saves, overlay;
    TestGameOptions options{.DataFolder = saves.Path};
    {
        TestGame game(options);
        The<ChapterManager>().StagePass(1011);
        The<ChapterManager>().StagePass(1021);
        The<ItemManager>().LoadText(R"({"1002":{"id":1002,"num":7},"987654":{"id":987654,"num":3}})");
    }
    const fs::path chapter = fs::path(saves.Path) / "Chapter.txt";
    // Half of the file is left, so its text breaks off in the middle.
    fs::resize_file(chapter, fs::file_size(chapter) / 2);
    // The broken map has the same relative path as the real one, so that it takes its place once
    // the overlay folder is added to the content.
    const fs::path map = fs::path(overlay.Path) / AssetUtility::GetChapterMapAsset("ChapterMap_1_1");
    fs::create_directories(map.parent_path());
    ASSERT_TRUE(engine::WriteFile(map, "{\"name\":"));

    // Added only now, because the first game had to run with the real map.
    options.Content.push_back(overlay.Path);
    TestGame game(options);
    game.Run(1);
    const auto countLines = [&](const std::string& thing) {
        return std::count_if(game.LogLines.begin(), game.LogLines.end(),
                             [&](const std::string& line) { return line.find(thing) != line.npos; });
    };
    // Exactly one line is expected for each kind of damage: it must be reported, but not again
    // each time the data is read.
    EXPECT_EQ(countLines("987654"), 1);
    EXPECT_EQ(countLines("ChapterMap_1_1"), 1);
    EXPECT_EQ(countLines("Chapter.txt is damaged and was kept"), 1);
    EXPECT_TRUE(game.TakeError("ChapterMap_1_1"));
    game.TakeError("Chapter");
    EXPECT_TRUE(The<ChapterManager>().IsStagePassed(1011));
    // The unknown item stays in the text that will be saved, but the list that the game works with
    // holds only item 1002.
    EXPECT_NE(The<ItemManager>().ModuleText().find("987654"), std::string::npos);
    EXPECT_EQ(The<ItemManager>().GetAllItemInfo().size(), 1u);
    game.Press("CommonConfirmTipsForm.window.btnConfirm"); // closes the message about the damaged save
    game.Press("MenuForm.main.chapterBtn");
    game.Run(0.3f);
    EXPECT_EQ(game.At("ChapterSelectForm.chapterList").CellCount(), 3);
}

// Records of unknown stages, from newer versions or removed content, stay in the file and are ignored by the game.
TEST(Lobby, KeepsRecordsOfUnknownStages)
{
    const TemporaryFolder saves;
    const TestGameOptions options{.DataFolder = saves.Path};
    {
        TestGame game(options);
        ChapterSave chapters;
        // The first game's own records are read and extended, so the file has valid entries next
        // to the unknown ones.
        ReadModule(The<ChapterManager>().ModuleText(), chapters);
        // Stage 1999 and chapter 9009 both rank above the real progress by number. If they were
        // not ignored, the newest stage checked below would not be 1011.
        chapters.DBSimpleChapterInfoDict[1001].DBStageInfoList.push_back({1999, 2});
        chapters.DBSimpleChapterInfoDict[9009] = {9009, 9, {{9011, 1}}, true};
        NewRoleSave heroes;
        ReadModule(The<NewRoleManager>().ModuleText(), heroes);
        heroes.RoleInfoDict[4242] = {4242, 60, 3};
        heroes.CurrentTeamRoleIdList = {4242, 1001, 0, 0, 0};
        // Written past the managers, which do not know the added records and would otherwise save
        // their own state.
        The<DBService>().Save("Chapter", ModuleText(chapters));
        The<DBService>().Save("NewRole", ModuleText(heroes));
    }
    TestGame game(options);
    EXPECT_EQ(The<ChapterManager>().GetUnlockedHighestStageId(1), 1011);
    EXPECT_EQ(The<NewRoleManager>().GetUnlockRoleInfoCount(), 1);
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    // The unknown hero had the first slot and hero 1001 the second. Hero 1001 is now expected in
    // the first slot, with no gap before it.
    EXPECT_EQ(The<NewRoleManager>().GetTeam(0).HeroIdsBySlot(), (std::vector{1001, 0, 0, 0, 0}));
    The<ChapterManager>().StagePass(1011); // saves the modules Chapter and NewRole again
    EXPECT_EQ(The<ChapterManager>().GetUnlockedHighestStageId(1), 1021);
    // Read back after the managers have saved. A manager that dropped the unknown records while
    // loading would have removed them from the files by now.
    const std::string saved = The<DBService>().Load("Chapter") + The<DBService>().Load("NewRole");
    for (const char* id : {"1999", "9009", "4242"}) {
        EXPECT_NE(saved.find(id), std::string::npos) << id;
        EXPECT_EQ(std::count_if(game.LogLines.begin(), game.LogLines.end(),
                                [&](const std::string& line) { return line.find(id) != line.npos; }),
                  1)
            << id;
    }
}

TEST(Lobby, RefusalsShowTheReasonAndChangeNothing)
{
    TestGame game;
    // With room for one hero only, adding the unlocked hero 1007 to a team that already has hero
    // 1001 must be refused.
    Edit(GetDRChapterStage(1011)).BattleRoleLimited = 1;
    auto& heroes = The<NewRoleManager>();
    heroes.RewardRoleUnlock(1007, "test");
    // Returns the text of the visible tip, or "nothing" if there is none. The wait keeps an old
    // tip from being taken for the answer to the next press.
    const auto takeTip = [&] {
        const bool isShown = game.At("TipsForm.inexactEnunciation").IsVisible();
        const std::string text = isShown ? game.At("TipsForm.inexactEnunciation.content").Text() : "nothing";
        game.Run(3); // the tip fades out
        return text;
    };
    game.Press("MenuForm.bottomCom.relic");
    EXPECT_EQ(takeTip(), engine::Text("text_Unlock_copy", 3));

    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    game.Press("MenuReadyBattleForm.TeamPanel.RoleSelectList.Role_0"); // opens the list of heroes
    game.Press("MenuReadyBattleForm.RoleLibPanel.RoleLibList.Role_1007");
    EXPECT_EQ(takeTip(), engine::Text("text_chapter_2_prompt_reachlimit"));
    EXPECT_EQ(heroes.GetTeam(0).HeroIdsBySlot(), (std::vector{1001, 0, 0, 0, 0}));

    // Removing the only hero leaves an empty team, which is a different reason to refuse the
    // battle.
    heroes.RemoveFromTeam(1001, 0);
    game.Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
    EXPECT_EQ(takeTip(), engine::Text("text_chapter_1_prompt_notenough"));
    EXPECT_TRUE(game.App->Procedures().IsIn<ProcedureMenu>());
}

// A start that fails must not leave the page stuck: the same button is pressed again after the
// table is repaired, without opening the page anew.
TEST(Lobby, TeamPageWorksAfterAFailedStart)
{
    TestGame game;
    auto& stage = Edit(GetDRChapterStage(1011));
    // No scene has the id 999, so loading fails. The real id is kept to be put back.
    const int scene = std::exchange(stage.SceneConfigId, 999);
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    game.Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
    game.Run(0.5f);
    EXPECT_TRUE(game.TakeError("999"));
    stage.SceneConfigId = scene;
    game.Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
    game.RunTo<ProcedureBattle>();
}

TEST(Lobby, WaitingMaskClosesDuringAPause)
{
    TestGame game;
    // The mask's time limit of 2 seconds must count real time, because game time stands still
    // here. It is still up after 1 second and gone after 2.5.
    The<engine::Clock>().Pause();
    ShowWaitingMask(true, MaskType::WAITAD, 2);
    game.Run(1);
    EXPECT_EQ(game.At("MaskForm").PageIndex(), 1);
    game.Run(1.5f);
    EXPECT_EQ(game.At("MaskForm").PageIndex(), 0);
    The<engine::Clock>().Resume();
}

TEST(Lobby, TenBattlesLeaveNoObjectsBehind)
{
    TestGame game;
    // uordblks counts the bytes in use in the heap, and hblkhd those of large blocks that malloc
    // maps separately, so both are needed for the total.
    const auto usedMemory = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    size_t second = 0;
    for (int round = 1; round <= 10; ++round) {
        Fire(EnterToBattle{BattleModeEnum::CHAPTER});
        ASSERT_TRUE(game.RunTo<ProcedureBattle>());
        game.Run(10);
        Fire(BackToMenu{});
        game.LeaveBattle();
        ASSERT_TRUE(game.ToLobby());
        game.Run(1);
        // The collected log grows with each battle and would be counted as lost memory.
        game.LogLines.clear();
        // Measured after the second round, when whatever is loaded once and then kept is already
        // included.
        if (round == 2) second = usedMemory();
    }
    // The eight later battles together may add less than 2,000,000 bytes, which is 250,000 for
    // each.
    EXPECT_LT(usedMemory(), second + 2'000'000);
}

namespace {

std::string Progress() // the saved items, player data, stages and heroes in one text
{
    return The<ItemManager>().ModuleText() + The<PlayerManager>().ModuleText() + The<ChapterManager>().ModuleText() +
           The<NewRoleManager>().ModuleText();
}

struct Silent : SdkChannel { // offers adverts but never reports their end
    SdkValue Call(const std::string& method, const std::vector<SdkValue>&) override
    {
        return method == "videoIsReady" ? SdkValue(true) : SdkValue();
    }
};

}

// Rewards have to be on disk as soon as the battle is over, and not only when the finish form
// shows them.
TEST(Finish, RewardsSurviveACrashBeforeThePageOpens)
{
    const TemporaryFolder killed;
    std::string won;
    {
        TestGame game;
        // EnterToBattle carries only the mode, so the stage has to be chosen first.
        The<ChapterManager>().SetCurrentStage(1011);
        Fire(EnterToBattle{BattleModeEnum::CHAPTER});
        game.RunTo<ProcedureBattle>();
        // Stop before the finish form opens, as if the game was killed then.
        game.RunUntil([] { return The<BattleManager>().IsBattleFinish(); }, 300);
        game.Run(0.1f);
        won = Progress();
        // Copied while the game still runs, so that nothing it saves while closing can get into
        // the copy.
        game.CopySavesTo(killed.Path);
    }
    TestGame game({.DataFolder = killed.Path});
    // Compares the loaded state with what the killed game had in memory at the time of the copy.
    EXPECT_EQ(Progress(), won);
    EXPECT_GE(The<ItemManager>().GetItemNum(ItemIdEnum::Bill), 120);
    EXPECT_EQ(The<ChapterManager>().GetUnlockedHighestStageId(1), 1021);
}

TEST(Finish, OpensAfterAnInterstitialThatNeverReports)
{
    TestGame game;
    The<SDKComponent>().InitSDK({}, std::make_unique<Silent>());
    Edit(GetDRChapterStage(1011)).Interstitialswitch = 1;
    game.Open(UIFormId::FinishForm,
              FinishFormData{BattleFinishResultEnum::MISSION_SUCESS, The<ChapterManager>().GetVOStageInfo(1011)});
    // Declared before the scope, so that it outlives the handler that counts in it.
    int left = 0;
    engine::Scope events;
    events.On<BackToMenu>([&](const auto&) { ++left; });
    // After 4 seconds the form still waits for the advert; after 9 it must have given up and show
    // its button.
    game.Run(4);
    EXPECT_FALSE(game.At("FinishForm.ContinueBtn").IsShown());
    game.Run(5);
    game.Press("FinishForm.ContinueBtn");
    EXPECT_EQ(left, 1);
}

// A form lying on top plays the part of the advert. The experience must not count up to +40 unseen
// beneath it, even after 12 seconds, which is longer than the wait in the test before.
TEST(Finish, OpensAfterTheAdvertHasClosed)
{
    TestGame game;
    The<SDKComponent>().InitSDK({}, std::make_unique<Silent>());
    Edit(GetDRChapterStage(1011)).Interstitialswitch = 1;
    game.Open(UIFormId::FinishForm,
              FinishFormData{BattleFinishResultEnum::MISSION_SUCESS, The<ChapterManager>().GetVOStageInfo(1011)});
    engine::Form* advert = game.Open(UIFormId::CommonConfirmTipsForm, ConfirmTipsFormData{});
    game.Run(12);
    EXPECT_NE(game.At("FinishForm.ExpPanel.ExpAddText").Text(), "+40");
    advert->Close();
    game.Run(8);
    EXPECT_EQ(game.At("FinishForm.ExpPanel.ExpAddText").Text(), "+40");
}

TEST(Finish, LostBattleShowsItsReasonBeforeTheAdvert)
{
    struct Adverts : Silent {
        int& Shown;
        explicit Adverts(int& shown) : Shown(shown) {}
        SdkValue Call(const std::string& method, const std::vector<SdkValue>& arguments) override
        {
            // The comparison adds 1 for an interstitial and 0 for other methods.
            Shown += method == "showInterstitialAd";
            return Silent::Call(method, arguments);
        }
    };
    TestGame game;
    int shown = 0;
    The<SDKComponent>().InitSDK({}, std::make_unique<Adverts>(shown));
    Edit(GetDRChapterStage(1011)).Interstitialswitch = 1;
    const VOStageInfo stage = The<ChapterManager>().GetVOStageInfo(1011);
    const auto lost = std::make_shared<FinishedBattle>(
        FinishedBattle{stage, BattleModeEnum::CHAPTER, BattleFinishResultEnum::ROLE_ALL_DEAD});
    lost->WhyLost = "The reason";
    game.Open(UIFormId::FinishForm, FinishFormData{lost->Result, stage, lost});
    // The reason has the screen to itself for the first 2 seconds, and the advert is requested
    // once within the next 2.
    game.Run(2);
    EXPECT_TRUE(game.At("FinishForm.WhyLost").IsShown());
    EXPECT_EQ(shown, 0);
    game.Run(2);
    EXPECT_EQ(shown, 1);
}
