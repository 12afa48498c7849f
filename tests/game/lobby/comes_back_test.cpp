/*
 * Takes pictures of what a returning player sees in the lobby in three situations: everything won,
 * no items left, and a later date. Each Old owns a save folder and the game running on it; Comes
 * starts or restarts that game, and Look photographs and closes the forms that opened by
 * themselves. The test compares nothing and is disabled, so it runs only on request.
 */
#include "engine/app/tables.h"
#include "game/data/rows/goods.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/dev/sample_player.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/items/item_manager.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {

// A player who has gone far comes into the lobby.
struct Old {
    TestGame& Comes(const char* date = "2024-05-01 10:00")
    {
        // The sample is written only while no game is held, so a second call keeps the progress
        // made since the first.
        if (!Game) WriteSamplePlayer("content/samples/player", m_Folder.Path);
        // The old game has to end before the new one starts on the same folder; assigning directly
        // would build the new one first.
        Game = nullptr;
        Game = std::make_unique<TestGame>(
            TestGameOptions{.Date = date, .DataFolder = m_Folder.Path, .IsToLobby = false, .HasPicture = true});
        Game->RunUntil(IsLobbyOpen, 60);
        return *Game;
    }
    void Look(const std::string& name) const // at what opened by itself, one after the other
    {
        Game->Run(1.5f);
        Game->Picture("back_" + name);
        // Closes one form per round until none is left over the lobby, giving back_won,
        // back_won_1, back_won_2 and so on.
        for (int i = 1; game::CloseFormOverLobby(); ++i) {
            Game->Run(1);
            Game->Picture(engine::Format("back_{0}_{1}", name, i));
        }
    }

    std::unique_ptr<TestGame> Game;

private:
    engine::TemporaryFolder m_Folder;
};

}

TEST(ComesBack, DISABLED_AsPictures)
{
    Old winner;
    winner.Comes();
    // All normal stages come before the hard ones, because a locked stage cannot be passed.
    for (const int difficulty : {1, 2}) {
        for (const DRChapterStage* stage : engine::Rows<DRChapterStage>().All()) {
            if (stage->StageDifficulty == difficulty) The<ChapterManager>().StagePass(stage->Id);
        }
    }
    winner.Comes();
    winner.Look("won");
    // Ends this game before the next player's game starts.
    winner.Game = nullptr;

    Old spender;
    spender.Comes();
    for (const DRItem* item : engine::Rows<DRItem>().All()) The<ItemManager>().RemoveItemHas(item->Id, "test");
    spender.Look("poor");
    for (const char* tab : {"role", "relic", "adventure", "shop"}) {
        spender.Game->Press(std::string("MenuForm.bottomCom.") + tab);
        spender.Game->Run(1.5f);
        spender.Game->Picture(std::string("back_poor_") + tab);
    }
    spender.Game->Press("MenuForm.bottomCom.role");
    spender.Game->Press("RoleForm.List.unlockedList.Role_1001");
    spender.Game->Run(1.5f);
    spender.Game->Picture("back_poor_daric");
    spender.Game = nullptr;

    Old traveller;
    traveller.Comes("2024-06-05 19:00");
    traveller.Look("month");
    traveller.Game->Press("MenuForm.main.offLine");
    traveller.Game->Run(2);
    traveller.Game->Picture("back_month_patrol");
}
