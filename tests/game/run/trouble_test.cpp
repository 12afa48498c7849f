/*
 * Disturbs the saves in several ways and checks that the player is informed and that no progress
 * is lost without need. Each test runs several games or steps on the same data folder, so what one
 * game leaves there is the starting point of the next. The blocks around the games matter: a game
 * must have ended before its files are damaged or the next game starts.
 */
#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/core/common_utility.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/scene_events.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/run/procedures.h"
#include "game/save/saved_module.h"
#include "tests/engine/base/obstacles.h"
#include "tests/test_game.h"

#include <fstream>

using namespace game;
using engine::The;
namespace fs = std::filesystem;

namespace {

// Adds the handling of the lobby's dialog to the test game.
struct Trouble : TestGame {
    using TestGame::TestGame;
    std::string DialogText() // returns the text of the lobby's dialog and closes the dialog
    {
        RunUntil([] { return The<engine::Forms>().Find(UIFormId::CommonConfirmTipsForm) != nullptr; }, 5);
        // The text is read before the button is pressed, because the dialog is gone afterwards.
        const std::string text = At("CommonConfirmTipsForm.window.content").Text();
        Press("CommonConfirmTipsForm.window.btnConfirm");
        return text;
    }
};

// Runs a game while `hinder` keeps it from writing, then removes the obstacle and expects the
// progress to reach the disk. The obstacle works as long as its object lives, so its lifetime
// decides when the saves are hindered.
template <class Obstacle>
void ExpectWarningAndRetry(const std::function<std::unique_ptr<Obstacle>(const std::string& folder)>& hinder)
{
    const engine::TemporaryFolder folder;
    int bills = 0;
    {
        // A first game without an obstacle, so that the hindered one belongs to a player who
        // already has saves.
        Trouble game({.DataFolder = folder.Path});
        The<ItemManager>().AddItem(ItemIdEnum::Bill, 100, "");
    }
    {
        // Must exist before the game starts, because the warning is expected right after the
        // start.
        auto obstacle = hinder(folder.Path);
        Trouble game({.DataFolder = folder.Path});
        EXPECT_EQ(game.DialogText(), engine::Text("text_save_unwritten"));
        // These 7 bills cannot be written yet. They exist only in memory until the obstacle is
        // gone, which makes them the progress that could be lost.
        The<ItemManager>().AddItem(ItemIdEnum::Bill, 7, "");
        bills = The<ItemManager>().GetItemNum(ItemIdEnum::Bill);
        Fire(EnterToBattle{BattleModeEnum::CHAPTER});
        game.RunTo<ProcedureBattle>();
        Fire(BackToMenu{});
        game.RunTo<ProcedureChangeSceneBattleToMenu>();
        game.RunTo<ProcedureMenu>();
        EXPECT_EQ(game.DialogText(), engine::Text("text_save_unwritten")) << "after each battle";
        obstacle = nullptr; // writing works again
        game.Run(0.1f);
        // A little more than the interval of one second, so at least one attempt falls into this
        // time.
        game.Run(1.1f); // saving is retried every second
        const engine::TemporaryFolder killed;
        // The copy is made while the game still runs, as if it were killed now. It shows that the
        // retry has written the file and not the orderly end of the game.
        game.CopySavesTo(killed.Path);
        game.TakeError("");
        DBService files;
        // Reads the copy directly, without starting a second game beside the running one.
        files.SetFolder(killed.Path);
        ItemSave bag;
        ReadModule(files.Load("Item"), bag);
        EXPECT_EQ(bag.Get(int(ItemIdEnum::Bill)).num, bills);
    }
    // The bills must also survive the way through a normal end and a new start.
    const Trouble game({.DataFolder = folder.Path});
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::Bill), bills);
}

}

TEST(Trouble, FullDiskIsReportedAndSavesAreRetried)
{
    ExpectWarningAndRetry<FullDisk>([](const std::string&) { return std::make_unique<FullDisk>(); });
}

TEST(Trouble, ReadOnlyFolderIsReportedAndSavesAreRetried)
{
    if (geteuid() != 0) GTEST_SKIP() << "only root can change its user";
    ExpectWarningAndRetry<LockedFolder>(
        [](const std::string& folder) { return std::make_unique<LockedFolder>(folder); });
}

// A folder that is not accessible for a moment must not be treated as that of a new player.
TEST(Trouble, UnreadableFolderIsNotOverwritten)
{
    if (geteuid() != 0) GTEST_SKIP() << "only root can change its user";
    const engine::TemporaryFolder folder;
    {
        Trouble game({.DataFolder = folder.Path});
        The<ItemManager>().AddItem(ItemIdEnum::Bill, 100, "");
        The<engine::Settings>().Set("mine", 7);
    }
    {
        const LockedFolder locked(folder.Path, false);
        // The game must give up with an exit code of 1 and name the folder in its log, instead of
        // creating new saves there.
        Trouble game({.DataFolder = folder.Path, .IsToLobby = false});
        for (int i = 0; i < 600 && game.App->Frame(1 / 60.f);) ++i;
        EXPECT_EQ(game.App->ExitCode(), 1);
        EXPECT_TRUE(std::any_of(game.LogLines.begin(), game.LogLines.end(),
                                [&](const std::string& line) { return line.find(folder.Path) != line.npos; }));
        game.TakeError("");
    }
    const Trouble game({.DataFolder = folder.Path});
    // Saves of a new player would have replaced both the 100 bills and the setting 7.
    EXPECT_GE(The<ItemManager>().GetItemNum(ItemIdEnum::Bill), 100);
    EXPECT_EQ(The<engine::Settings>().Get("mine", 0), 7);
}

// Saves can appear during the run, for example because their drive is mounted late.
TEST(Trouble, SavesThatAppearDuringTheRunAreReported)
{
    const engine::TemporaryFolder folder;
    Trouble game({.DataFolder = folder.Path});
    std::filesystem::remove_all(folder.Path);
    // The file was not written by this run. The added bill makes the game want to save the same
    // module, and only then does the conflict show.
    engine::WriteFile(folder.Path + "/Item.txt", "theirs");
    The<ItemManager>().AddItem(ItemIdEnum::Bill, 1, "");
    EXPECT_EQ(game.DialogText(), engine::Text("text_save_foreign"));
    // The foreign file must keep its content, since it may hold the player's real progress.
    EXPECT_EQ(engine::ReadFile(folder.Path + "/Item.txt"), "theirs");
    game.TakeError("");
}

// If the program ends during a battle, the next start informs the player once.
TEST(Trouble, InterruptedBattleIsReportedOnce)
{
    const engine::TemporaryFolder folder;
    // Returns whether the player was informed about the interrupted battle.
    const auto start = [&](BattleFinishResultEnum end, bool fights = true) {
        engine::Scope events;
        bool isReported = false;
        // Subscribes through Prepare, because the message can be sent during the start, before the
        // constructor of the game returns.
        const auto listen = [&] {
            events.On<UIFlyTextEventArgs>(
                [&](const auto& text) { isReported |= text.Content == engine::Text("text_core_brokenfight"); });
        };
        Trouble game({.DataFolder = folder.Path, .Prepare = listen});
        game.Run(2);
        if (fights) {
            Fire(EnterToBattle{BattleModeEnum::CHAPTER});
            game.RunTo<ProcedureBattle>();
            game.Run(3);
            // With NONE the battle is not finished, and the game is destroyed in the middle of it,
            // which counts as an interruption.
            if (end != BattleFinishResultEnum::NONE) The<BattleManager>().BattleFinish(end);
            game.Run(0.1f);
        }
        // The scope is declared before the game and would outlive it, so the subscription is ended
        // while the game still exists.
        events.End();
        return isReported;
    };
    // The order of the four starts matters. The first breaks off a battle, the second reports it
    // and does not fight, the third has nothing left to report and loses a battle properly, and
    // the fourth must stay silent.
    EXPECT_FALSE(start(BattleFinishResultEnum::NONE));
    EXPECT_TRUE(start(BattleFinishResultEnum::NONE, false));
    EXPECT_FALSE(start(BattleFinishResultEnum::ROLE_ALL_DEAD)) << "reported only once";
    EXPECT_FALSE(start(BattleFinishResultEnum::NONE, false)) << "the last battle had ended";
}

// With damaged saves the game uses the copies; without copies it starts with new data.
TEST(Trouble, DamagedSavesAreReportedAndGameStarts)
{
    const engine::TemporaryFolder folder;
    for (const int stage : {1011, 1021}) { // saves twice, so that each file has a copy
        const Trouble game({.DataFolder = folder.Path});
        The<ChapterManager>().StagePass(stage);
    }
    const auto damage = [&](const char* ending) {
        int files = 0;
        for (const auto& file : fs::directory_iterator(folder.Path)) {
            const std::string name = file.path().filename().string();
            // ".txt" matches "Item.txt" but not its copy "Item.txt.old", so the copies can be
            // damaged separately. Files whose names do not begin with a capital letter are left
            // alone.
            if (name.ends_with(ending) && std::isupper(name[0])) {
                ++files;
                std::ofstream(file.path()) << "nothing";
            }
        }
        return files;
    };
    // Makes sure that the saves were really found and damaged; otherwise the dialog below would
    // prove nothing.
    EXPECT_GT(damage(".txt"), 15);
    {
        Trouble game({.DataFolder = folder.Path});
        EXPECT_EQ(game.DialogText(), engine::Text("text_save_copy"));
        // Only the first stage is checked, because the copies can be older than the last change
        // and may lack stage 1021.
        EXPECT_TRUE(The<ChapterManager>().IsStagePassed(1011));
        game.TakeError("");
    }
    // Expects that the dialog names the lost part and that the first stage is open, as it is for a
    // new player.
    const auto expectNewProgress = [&] {
        Trouble game({.DataFolder = folder.Path});
        EXPECT_NE(game.DialogText().find(engine::Text("text_save_part_Chapter")), std::string::npos);
        EXPECT_TRUE(The<ChapterManager>().IsStageUnlock(1011));
        game.TakeError("");
    };
    damage(".txt");
    damage(".old");
    expectNewProgress();
    // Now the files are missing instead of damaged. The other modules still have saves, so this
    // must be reported as a loss and not be taken for a new player.
    for (const char* file : {"/Chapter.txt", "/Chapter.txt.old"}) fs::remove(folder.Path + file);
    expectNewProgress();
}
