/*
 * Runs the whole game from the launch page to the lobby, then six times into a battle and back,
 * and checks that these rounds leave nothing behind.
 */
#include "tests/test_game.h"

#include "engine/app/entity.h"
#include "game/battle/control/battle_manager.h"
#include "game/core/loading_page.h"

using namespace game;
using engine::The;

TEST(Start, LaunchPageStaysASecondThenTheLobby)
{
    TestGame game({.IsToLobby = false});
    game.Run(0.9f);
    EXPECT_TRUE(The<LaunchPageComponent>().IsShown());
    EXPECT_TRUE(game.ToLobby(2));
}

TEST(Start, LobbyBattleLobbyLeavesNothingBehind)
{
    TestGame game;
    int subscriptions = 0, timers = 0, routines = 0;
    for (int round = 0; round < 6; ++round) {
        game.Press("MenuForm.battleBtn");
        game.RunTo<ProcedureChangeSceneMenuToBattle>();
        EXPECT_TRUE(The<LoadingPageComponent>().IsShown());
        game.RunTo<ProcedureBattle>();
        game.RunUntil([] { return The<BattleManager>().IsBattleFinish(); }, 600);
        game.RunTo<ProcedureChangeSceneBattleToMenu>();
        EXPECT_TRUE(The<LoadingPageComponent>().IsShown());
        // The counts below are only comparable in the lobby, so the test stops if it is not
        // reached.
        ASSERT_TRUE(game.ToLobby());
        game.Run(0.5f);
        const int now[] = {engine::Events::Subscriptions(), The<engine::Timers>().Count(),
                           The<engine::Routines>().Count(), The<engine::Entities>().Count()};
        // The first two rounds may still add things that stay. From the third on, each count must
        // equal that of the round before, so even one leftover per battle fails.
        if (round > 1) {
            EXPECT_EQ(now[0], subscriptions);
            EXPECT_EQ(now[1], timers);
            EXPECT_EQ(now[2], routines);
        }
        EXPECT_EQ(now[3], 0);
        game.TakeError("MeshRenderer");
        subscriptions = now[0], timers = now[1], routines = now[2];
    }
}
