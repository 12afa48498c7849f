/*
 * Starts the complete game under normal and disturbed conditions, and checks what the player is
 * shown and what the saves contain. Most disturbances are files in a temporary folder that is
 * given as content after build/assets, so that they replace the real assets. They must be written
 * before the game is constructed, and deleting them repairs the game. Other tests keep the data
 * folder between two games to see what was really saved.
 */
#include "game/run/game_entry.h"
#include "tests/game/data/put_rows.h"
#include "tests/pack/folder.h"
#include "tests/test_game.h"

#include "engine/app/entity.h"
#include "engine/app/texts.h"
#include "engine/base/assets.h"
#include "engine/base/files.h"
#include "engine/base/pack_file.h"
#include "engine/gui/gui.h"
#include "engine/gui/pictures.h"
#include "game/battle/control/battle_manager.h"
#include "game/core/asset_names.h"
#include "game/core/chosen_battle.h"
#include "game/core/common_utility.h"
#include "game/core/launch_page.h"
#include "game/core/loading_page.h"
#include "game/core/query.h"
#include "game/core/scene_events.h"
#include "game/core/setting_manager.h"
#include "game/core/sounds.h"
#include "game/data/rows/progress.h"
#include "game/dev/sample_player.h"
#include "game/dev/self_play.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"

#include <csignal>
#include <filesystem>
#include <poll.h>
#include <sys/inotify.h>
#include <sys/wait.h>

using namespace game;
using engine::The;
namespace fs = std::filesystem;

TEST(Start, LaunchPageIsShownForOneSecond)
{
    TestGame game({.IsToLobby = false});
    // Just before the second is over, the page must still be there.
    game.Run(0.9f);
    EXPECT_TRUE(The<LaunchPageComponent>().IsShown());
    EXPECT_TRUE(game.ToLobby(2));
}

// Copies the saves after each file that a first start writes. Every copy must lead to the same complete start.
TEST(Start, InterruptedFirstStartIsCompleted)
{
    // `temporary` is on a disk: writing there is slow enough to copy all saves after each written file.
    const engine::TemporaryFolder temporary("build"), copies;
    std::string whole;
    {
        // An undisturbed start supplies the texts that each copy must lead to. The block ends this
        // game before the process is forked.
        TestGame game;
        whole = The<ItemManager>().ModuleText() + The<NewRoleManager>().ModuleText();
    }
    const int watch = inotify_init();
    // Reports only files that are renamed into the folder, so a file counts when it is complete
    // and not while it is being written.
    inotify_add_watch(watch, temporary.Path.c_str(), IN_MOVED_TO);
    const pid_t first = fork();
    if (first == 0) {
        const TestGame game({.DataFolder = temporary.Path});
        // Leaves the child at once. A normal return would destroy the game, which could write
        // more, and would then run the remaining tests a second time in the child.
        _exit(0);
    }
    int cuts = 0;
    // With WNOHANG, waitpid returns 0 as long as the child runs, so the loop ends when the child
    // does.
    for (int state = 0; waitpid(first, &state, WNOHANG) == 0;) {
        pollfd news{watch, POLLIN, 0};
        // The short timeout lets the loop notice that the child has ended even if no more files
        // arrive.
        if (poll(&news, 1, 20) <= 0) continue;
        alignas(inotify_event) char events[4096];
        // The content of the events is not needed, but they must be read, or poll would report the
        // same ones again. One read can take several events, so there can be fewer copies than
        // files.
        EXPECT_GT(read(watch, events, sizeof events), 0);
        // The child must not write while its folder is copied. The signal takes effect at some
        // later moment, so waitpid waits until the child has stopped or ended.
        kill(first, SIGSTOP);
        waitpid(first, &state, WUNTRACED);
        fs::copy(temporary.Path, copies.Path + "/" + std::to_string(cuts++), fs::copy_options::recursive);
        // This check comes after the copy, so the final state of the folder is among the copies
        // too.
        if (!WIFSTOPPED(state)) break; // the process has ended
        kill(first, SIGCONT);
    }
    close(watch);
    // With only a few copies, the states between the written files would hardly be tested.
    EXPECT_GT(cuts, 10);
    for (int cut = 0; cut < cuts; ++cut) {
        SCOPED_TRACE(cut);
        // Each copy serves as the data folder of a new game, as if the first start had been cut
        // off at that point.
        const TestGame next({.DataFolder = copies.Path + "/" + std::to_string(cut)});
        EXPECT_EQ(The<ItemManager>().ModuleText() + The<NewRoleManager>().ModuleText(), whole);
        EXPECT_TRUE(The<ChapterManager>().IsStageUnlock(1011));
    }
}

// Players have all content in one file. The pictures of all pages are loaded before the lobby opens.
TEST(Start, WorksWithPackedContent)
{
    const engine::TemporaryFolder temporary;
    const std::string file = temporary.Path + "/cinderhold.pack";
    engine::Assets loose;
    loose.Mount("build/assets");
    // The pack contains the files under their names relative to build/assets, just as they are
    // listed when the folder itself is mounted.
    engine::PackFile::Write(file, "build/assets", loose.List("Assets"));
    {
        // The pack is the only content here, so an asset that is not in it cannot be found
        // elsewhere.
        TestGame game({.Content = {file}, .IsToLobby = false});
        game.RunTo<ProcedureMenu>();
        std::vector<std::string> packages;
        engine::ReadJson(*The<engine::Assets>().Bytes(AssetUtility::GetFGUIPackageListAsset()), packages);
        // Without this check an empty list would pass, because the loop below would have nothing
        // to look at.
        EXPECT_GT(packages.size(), 30u);
        for (const std::string& package : packages)
            EXPECT_FALSE(The<engine::Gui>().Pictures().IsLoading(package)) << package;
        game.ToLobby();
    }
    // The block above has ended the game, so the pack is no longer in use when it is cut to half
    // its size.
    fs::resize_file(file, fs::file_size(file) / 2);
    try {
        const engine::App cut({.HasWindow = false, .Content = {file}});
        // Reached only if the constructor did not throw. The exception must name the file, so that
        // the player knows what is broken.
        ADD_FAILURE() << "the game started with a truncated file";
    } catch (const std::exception& error) { // main() shows the error in a system message
        EXPECT_NE(std::string(error.what()).find("cinderhold.pack"), std::string::npos) << error.what();
    }
}

// The error names each broken asset. After a repair the game starts.
TEST(Start, NamesDamagedAssets)
{
    const engine::TemporaryFolder temporary;
    const std::string& folder = temporary.Path;
    const std::string game = "Assets/GameMain/", tables = game + "Configs/DataTables/";
    // Said is the word that the log line about the failed start must contain.
    struct Case {
        std::string File, Bytes, Said;
    };
    const Case cases[] = {
        {tables + "Item.bytes", "\x7F\x01", "Item"},                                 // truncated table
        {tables + "Vip.bytes", "", "Vip"},                                           // table without rows
        {tables + "Localization.bytes", "\x02\x01", "Localization"},                 // truncated table
        {game + "Configs/DataTableListConfig.json", "{\"a\":\"Nobody\"}", "Nobody"}, // unknown class
        {game + "Configs/game.txt", "{}", "ROLE_MAX_STAR_PHASE"},                    // incomplete configuration
        {game + "Scenes/MainUIAnimTest.scene", "[", "MainUIAnimTest"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.File);
        // Removes the damage of the previous case, so that each run has exactly one broken asset.
        fs::remove_all(folder);
        engine::WriteFile(folder + "/" + c.File, c.Bytes);
        TestGame run({.Content = {"build/assets", folder}, .IsToLobby = false});
        // Runs at most 600 frames, which are 10 seconds at 60 frames per second. Frame returns
        // false when the program wants to end, and then the loop stops early.
        for (int i = 0; i < 600 && run.App->Frame(1 / 60.f);) ++i;
        EXPECT_EQ(run.App->ExitCode(), 1);
        EXPECT_TRUE(std::any_of(run.LogLines.begin(), run.LogLines.end(), [&](const std::string& line) {
            return line.starts_with("The game cannot start") && line.find(c.Said) != line.npos;
        }));
        run.TakeError("");
    }
    // The folder still contains the damaged scene of the last case. With the truncated item table
    // added, two assets are broken in the next run.
    engine::WriteFile(folder + "/" + cases[0].File, cases[0].Bytes);
    fs::remove(folder + "/" + cases[4].File);
    TestGame seen({.Content = {"build/assets", folder}, .IsToLobby = false, .HasPicture = true});
    // The failure page can only be examined with a window, so the rest is skipped on machines
    // without one.
    if (!seen.App->HasWindow()) GTEST_SKIP() << "no graphics driver";
    seen.Run(2);
    engine::Widget& page = The<engine::Gui>().Root().At("LaunchPage");
    EXPECT_EQ(page.PageIndex("state"), 1);
    EXPECT_NE(page.At("Failure.Reason").Text().find("Item"), std::string::npos);
    // The repair happens while the failure page is open. The button must therefore read the
    // content again, as the same program has to reach the lobby.
    fs::remove_all(folder);
    PressWidget(page.At("Failure.AgainBtn"));
    EXPECT_TRUE(seen.ToLobby());
    seen.TakeError("");
}

// Features adapt the saves to the tables. A start with an incomplete table must therefore end before that.
TEST(Start, MissingRowsChangeNoSave)
{
    const TestFolder saves;
    WriteSamplePlayer("content/samples/player", saves.Path);
    // The state before the first failed start. The four cases share this folder, so a change made
    // by one of them would be noticed in the later ones too.
    const auto before = saves.Files();
    const std::string configs = "Assets/GameMain/Configs/", tables = configs + "DataTables/";
    // Each entry holds the file to replace, its new content and a part of the expected log
    // message.
    for (const auto& [file, bytes, message] : std::initializer_list<std::array<std::string, 3>>{
             {tables + "PlayerLevel.bytes", "", "PlayerLevel has no rows"},
             {tables + "ChapterStage.bytes", "", "ChapterStage has no rows"},
             {tables + "Localization.bytes", "", "Localization has no texts"},
             {configs + "DataTableListConfig.json", R"({"Localization":"Localization"})", "AdsReward is missing"}}) {
        SCOPED_TRACE(message);
        const TestFolder folder;
        folder.Write(file, bytes);
        TestGame run({.DataFolder = saves.Path, .Content = {"build/assets", folder.Path}, .IsToLobby = false});
        for (int i = 0; i < 600 && run.App->Frame(1 / 60.f);) ++i;
        EXPECT_EQ(run.App->ExitCode(), 1);
        EXPECT_TRUE(std::any_of(run.LogLines.begin(), run.LogLines.end(),
                                [&](const std::string& line) { return line.find(message) != line.npos; }));
        auto after = saves.Files();
        // A failed start may write the settings, so these files are left out. They are removed
        // only from `after`, so the sample player must not contain any.
        std::erase_if(after, [](const auto& file) { return file.first.starts_with("Settings"); });
        EXPECT_TRUE(after == before); // not EXPECT_EQ: it would print all saves
    }
}

// Problems with optional configurations are only logged.
TEST(Start, DamagedOptionalConfigurationIsIgnored)
{
    const engine::TemporaryFolder folder;
    const std::string configs = folder.Path + "/Assets/GameMain/Configs/";
    for (const char* name : {"web", "test", "build", "platform"})
        engine::WriteFile(configs + name + ".txt", "{\"m_TestStage\" 1");
    TestGame game({.Content = {"build/assets", folder.Path}});
    // The file "web" is damaged as well, but no error about it is demanded here.
    for (const char* name : {"test", "build", "platform"}) EXPECT_TRUE(game.TakeError(name)) << name;
    game.TakeError("");
}

// A new player goes directly to the first battle. If its scene cannot be loaded, a dialog shows the reason and asks
// before it tries again.
TEST(Start, AsksNewPlayerIfFirstBattleCannotBeLoaded)
{
    const engine::TemporaryFolder folder;
    const std::string scene = folder.Path + "/Assets/GameMain/Scenes/Street_01.scene";
    engine::WriteFile(scene, "[");
    TestGame game({.Content = {"build/assets", folder.Path}, .IsGuided = true});
    const std::string dialog = "CommonConfirmTipsForm.";
    const auto isAsked = [] { return The<engine::Forms>().Find(UIFormId::CommonConfirmTipsForm) != nullptr; };
    ASSERT_TRUE(game.RunUntil(isAsked));
    EXPECT_EQ(game.At(dialog + "window.content").Text(), engine::Text("text_core_noscene"));
    // The dialog must still be open after this time, which shows that the game waits for an answer
    // and does not go on by itself.
    game.Run(20);
    EXPECT_TRUE(isAsked());
    // Without the damaged file the real scene from build/assets is found, so the retry after the
    // button can succeed.
    fs::remove(scene);
    game.Press(dialog + "window.btnConfirm");
    EXPECT_TRUE(game.RunTo<ProcedureBattle>());
    game.TakeError("");
}

// If a stage cannot be loaded, the lobby opens again, and another stage can be started.
TEST(Start, MissingSceneReturnsToLobby)
{
    const engine::TemporaryFolder temporary;
    const std::string& folder = temporary.Path;
    // Two kinds of damage: first a scene file, which is noticed during the change to the battle,
    // then a scene configuration, which is noticed while the lobby is still open.
    engine::WriteFile(folder + "/Assets/GameMain/Scenes/Street_01.scene", "[");
    engine::WriteFile(folder + "/Assets/GameMain/Configs/SceneConfig/ChapterMode/SceneConfig_102.asset", "[");
    TestGame game({.Content = {"build/assets", folder}});
    std::vector<std::string> tips;
    engine::Scope events;
    events.On<UIFlyTextEventArgs>([&](const UIFlyTextEventArgs& tip) {
        // Only active texts are counted, because the test compares the exact number of messages.
        if (tip.FlyActive) tips.push_back(tip.Content);
    });
    Fire(EnterToBattle{BattleModeEnum::CHAPTER}); // the stage's scene file is damaged
    game.RunTo<ProcedureChangeSceneMenuToBattle>();
    ASSERT_TRUE(game.ToLobby());
    game.Run(0.5f);
    // Comparing the whole list also proves that the message came only once.
    EXPECT_EQ(tips, std::vector{engine::Text("text_core_noscene")});

    The<ChapterManager>().SetCurrentStage(1031); // the scene configuration of this stage is damaged
    Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    game.Run(0.5f);
    // The change of scene must not even begin, unlike in the first case, where the game had to
    // come back to the lobby.
    EXPECT_TRUE(game.App->Procedures().IsIn<ProcedureMenu>());
    EXPECT_EQ(tips.size(), 2u);
    // The same stage must start after the repair without a restart, so a failed attempt must not
    // be remembered.
    fs::remove_all(folder);
    Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    EXPECT_TRUE(game.RunTo<ProcedureBattle>());
    game.TakeError("");
}

// A daily mission loads the scene named in its table row.
TEST(Start, DailyStageLoadsItsScene)
{
    const engine::TemporaryFolder temporary;
    const std::string& folder = temporary.Path;
    // The only link between configuration 501 and the scene name that is checked at the end.
    engine::WriteFile(folder + "/Assets/GameMain/Configs/SceneConfig/StoryMode/SceneConfig_501.asset",
                      R"({"commonInfo": {"sceneName": "Street_01"}, "CarShowPointNameList": ["Car"]})");
    // Loads the real tables before the test's rows.
    TestGame game({.Content = {"build/assets", folder}, .IsToLobby = false});
    // The rows form a chain: stage 200101 belongs to mission 10004, which has the type STORY, and
    // its configuration 501 names the scene Street_01. The rows must be in place before the lobby
    // opens.
    PutRows<DRDailyMissionStage>(1, [](DRDailyMissionStage& row, int) {
        row.Id = 200101;
        row.DailyMissionId = 10004;
        row.SceneConfigId = {501};
    });
    PutRows<DRDailyMissionBase>(1, [](DRDailyMissionBase& row, int) {
        row.Id = 10004;
        row.Type = DailyMissionType::STORY;
    });
    game.ToLobby();
    Fire(EnterToBattle{BattleModeEnum::STORY});
    game.Run(0.5f);
    EXPECT_TRUE(game.App->Procedures().IsIn<ProcedureMenu>()); // still in the lobby: no stage was chosen

    EnterStage(200101);
    game.RunTo<ProcedureChangeSceneMenuToBattle>();
    // The change of scene has begun but the battle has not, so the chosen stage and scene can be
    // checked without playing.
    EXPECT_EQ(The<ChosenBattle>().CurrentBattleStageId(), 200101);
    EXPECT_EQ(The<ChosenBattle>().NextSceneName, "Street_01");
}

TEST(Start, SettingsAreSavedAndLanguageChangeRestarts)
{
    const engine::TemporaryFolder temporary;
    const std::string& folder = temporary.Path;
    {
        TestGame game({.DataFolder = folder});
        auto& settings = The<SettingManager>();
        settings.SetSoundActive(false);
        settings.SetFrameRateMode(2);
        settings.SetQualityLevel(1);
        settings.SetBattleSpeedMultiple(1.5f);
        EXPECT_EQ(engine::Text("text_settings_prompt_OK"), "OK");
        // The new language is checked only after the restart below, which builds the texts and
        // pages again.
        settings.SetLanguage(engine::Language::ChineseSimplified);
        GameEntry::Shutdown(ShutdownType::Restart);
        // Gives the restart a frame to begin. Otherwise ToLobby could find the lobby of the old
        // run still open.
        game.Run(1 / 60.f);
        ASSERT_TRUE(game.ToLobby());
        EXPECT_EQ(engine::Text("text_settings_prompt_OK"), "好");
        // Switching the sound off mutes the effects and the sounds of the pages, while the music
        // has a setting of its own.
        EXPECT_TRUE(IsMuted("ZombieSound") && IsMuted("UISound") && !IsMuted("Music"));
        EXPECT_EQ(game.App->FrameRate(), 60);
    }
    // The first game has ended, so these values can only come from the files in the folder.
    TestGame again({.DataFolder = folder});
    auto& settings = The<SettingManager>();
    // Checks two values at once: mode 2 and quality 1 give 2 * 10 + 1 = 21. The speed of 1.5 must
    // be restored as well.
    EXPECT_EQ(settings.GetFrameRateMode() * 10 + settings.GetQualityLevel(), 21);
    EXPECT_EQ(settings.GetBattleSpeedMultiple(), 1.5f);
    for (const float none : {0.f, -1.f, std::nanf(""), 7.f}) { // invalid speeds: the setting must be reset
        settings.SetBattleSpeedMultiple(none);
        EXPECT_EQ(settings.GetBattleSpeedMultiple(), 1);
    }
    settings.SetLanguage(engine::Language::Korean); // the game has no Korean texts
    EXPECT_EQ(settings.GetLanguage(), engine::Language::ChineseTraditional);
}

TEST(Start, RepeatedBattlesLeakNothing)
{
    TestGame game;
    // The counts of the previous round. They are replaced after each round, so even a growth by
    // one per battle is noticed.
    int subscriptions = 0, timers = 0, routines = 0;
    for (int round = 0; round < 6; ++round) {
        // The stage is set again in each round, because a finished battle may have changed the
        // current one. The rounds must be alike for their counts to be comparable.
        The<ChapterManager>().SetCurrentStage(1011);
        Fire(EnterToBattle{BattleModeEnum::CHAPTER});
        game.RunTo<ProcedureChangeSceneMenuToBattle>();
        EXPECT_TRUE(The<LoadingPageComponent>().IsShown());
        game.RunTo<ProcedureBattle>();
        game.RunUntil([] { return The<BattleManager>().IsBattleFinish(); }, 600);
        game.LeaveBattle();
        EXPECT_TRUE(The<LoadingPageComponent>().IsShown());
        ASSERT_TRUE(game.ToLobby());
        game.Run(0.5f);
        // The message about a completed task may still be open in the lobby. Its handlers and
        // timers would be counted, so the test waits until it has closed.
        game.RunUntil([] { return !The<engine::Forms>().Find(UIFormId::TaskCompleteTipForm); }, 30);
        const int now[] = {engine::Events::HandlerCount(), The<engine::Timers>().Count(),
                           The<engine::Routines>().Count(), The<engine::Entities>().Count()};
        // The first two rounds may create things that stay for the whole run. The first comparison
        // is therefore made in round 2, with the counts of round 1.
        if (round > 1) {
            EXPECT_EQ(now[0], subscriptions);
            EXPECT_EQ(now[1], timers);
            EXPECT_EQ(now[2], routines);
        }
        // Entities belong to a battle, so unlike the other counts this one must be zero in the
        // lobby after each round.
        EXPECT_EQ(now[3], 0);
        subscriptions = now[0];
        timers = now[1];
        routines = now[2];
    }
}
