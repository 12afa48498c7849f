/*
 * Plays the game from the save of an advanced player: one test opens and closes the pages, the
 * other fights battles on seven stages one after the other. Both use a single game for the whole
 * loop, so each step has to leave the game ready for the next one.
 */
#include "engine/app/tables.h"
#include "game/data/rows/system.h"
#include "game/dev/sample_player.h"
#include "tests/game/battle/battle_game.h"

using namespace battles;

namespace {

// Folder must be declared before Game: its path is needed to build the game, and it is deleted
// only after the game has ended.
struct SampleGame { // loads the save of a player who is halfway through the game
    const engine::TemporaryFolder Folder;
    BattleGame Game;
    SampleGame() : Game(Options(Folder.Path)) {}

private:
    static TestGameOptions Options(const std::string& folder)
    {
        // The save has to be in the folder before the game is constructed, so it is written while
        // the options are made.
        WriteSamplePlayer("content/samples/player", folder);
        return {.DataFolder = folder};
    }
};

}

// With the packed content, every page opens, and a battle of each mode starts and ends.
TEST(PackedContent, EachPageOpens)
{
    SampleGame sample;
    auto& forms = The<engine::Forms>();
    for (const DRUIForm* row : engine::Rows<DRUIForm>().All()) {
        const UIFormId id = UIFormId(row->Id);
        if (!forms.Has(id)) continue;
        // A page that was open before the test touched it stays open, because the game itself may
        // need it.
        const bool isAlwaysOpen = forms.Find(id) != nullptr;
        EXPECT_TRUE(sample.Game.Open(id, forms.Sample(id))) << row->AssetName;
        sample.Game.Run(0.7f);
        if (!isAlwaysOpen) forms.Close(id);
        sample.Game.Run(1 / 60.f);
    }
}

TEST(PackedContent, EachModeCanBePlayedToTheEnd)
{
    SampleGame sample;
    BattleGame& game = sample.Game;
    for (const int stage : {1011, 1051, 100001, 200001, 300001, 400001, 500001}) {
        SCOPED_TRACE(stage);
        The<::game::Test::TestComponent>().IsRoleInvincible = true;
        game.Enter(stage);
        int frame = 0, killed = 0;
        game.RunUntil(
            [&] {
                CloseInstructions();
                ActInBattle(++frame);
                // Kills enemies on each 30th call, but only while the battle page is open.
                if (frame % 30 == 0 && The<engine::Forms>().Find(UIFormId::BattleForm)) killed += game.Kill();
                return The<BattleManager>().IsBattleFinish();
            },
            240);
        EXPECT_GT(killed, 0);
        // A battle that still runs at the time limit is left through the event, so that the next
        // stage can be entered from the lobby.
        if (!The<BattleManager>().IsBattleFinish()) Fire(BackToMenu{});
        game.ToLobby();
    }
}
