/*
 * Takes a table of battle modes through the same cycle in one game: ready page, start of the
 * battle, finish form after a defeat and after a victory, return to the lobby. The heroes are
 * unlocked once before the loop, and items gained in one mode are still there in the next, so
 * rewards are checked by comparing the inventory before and after a form opens. The finish form is
 * opened directly with the wanted result, so a battle only has to start, not to be fought out.
 */
#include "game/battle/finish/finish_data.h"
#include "game/core/form_ids.h"
#include "game/core/query.h"
#include "game/core/scene_events.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/dev/tower_choices.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/ready_data.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/save/views/daily_mission_view.h"
#include "tests/game/battle/battle_game.h"

using namespace game;
using engine::The;

namespace {

struct Mode {
    BattleModeEnum Battle;
    int Mission, Stage;
    bool ShowsTeamTips;
    int Lost, Won; // pages of the finish form; 0: won and doubled, 1: won, 2: lost, 4: lost with a reward
};

}

// The pages before and after a battle: the teams, the rewards of a defeat and a victory, and whether an advert
// doubles them. `./run pages modes` draws these pages.
TEST(Modes, ShowTeamsAndRewards)
{
    using enum BattleModeEnum;
    // In the last row, for example, a defeat must show page 4, which grants items and offers to
    // double them, while a victory must show page 1, which grants items without that offer.
    const Mode modes[] = {{CHAPTER, 0, 1031, false, 2, 0},      {SPIDER, 10002, 100002, true, 2, 0},
                          {STORY, 10004, 200002, false, 2, 0},  {MINIGUN, 10001, 300001, false, 2, 1},
                          {RUNAWAY, 10003, 400002, true, 2, 0}, {ROADOFTRIAL, 10005, 500001, true, 4, 1}};
    battles::BattleGame game;
    auto& heroes = The<NewRoleManager>();
    for (const int hero : {1004, 1007, 1005, 1008}) heroes.RewardRoleUnlock(hero, "test");
    heroes.AddToTeam(1008, 1);
    heroes.AddToTeam(1007, 2);
    for (const Mode& mode : modes) {
        SCOPED_TRACE(int(mode.Battle));
        // Chapter stages and daily mission stages come from different sources. Both become a
        // VOStageInfo here, so the two forms below take either kind.
        const VOStageInfo stage = mode.Battle == CHAPTER
                                      ? The<ChapterManager>().GetVOStageInfo(mode.Stage)
                                      : VOStageInfo(VODailyMissionStageInfo(GetDRDailyMissionStage(mode.Stage), 1));
        game.Open(UIFormId::MenuReadyBattleForm, MenuReadyBattleFormData{mode.Battle, stage});
        game.Run(0.6f);
        if (The<engine::Forms>().Find(UIFormId::BattleTeachingForm)) game.CloseEnemyTip();
        EXPECT_EQ(game.At("MenuReadyBattleForm.TeamPanel.TipsText").IsVisible(), mode.ShowsTeamTips);
        // The comparison yields a bool that counts as a page number: page 1 for STORY, page 0 for
        // the other modes.
        EXPECT_EQ(game.At("MenuReadyBattleForm.MyTeamTitlePanel").PageIndex("TeamTitleCtrl"), mode.Battle == STORY);
        The<engine::Forms>().Close(UIFormId::MenuReadyBattleForm);

        game.Enter(mode.Stage);
        // This condition also acts: each poll closes instructions, makes a pending tower choice
        // and presses the plot's background. Without that, such a form could hold up the battle
        // until the time limit.
        const auto isFighting = [] {
            CloseInstructions();
            if (The<engine::Forms>().Find(UIFormId::TrialLandBuffSelectForm) ||
                The<engine::Forms>().Find(UIFormId::TrialLandMonsterSelectForm))
                ChooseInTower();
            const engine::Form* plot = The<engine::Forms>().Find(UIFormId::PlotForm);
            if (plot && CanPress(plot->RootWidget()->At("bg"))) PressWidget(plot->RootWidget()->At("bg"));
            const auto isOpen = [](UIFormId form) { return The<engine::Forms>().Find(form) != nullptr; };
            return isOpen(UIFormId::BattleForm) || isOpen(UIFormId::BattleMiniGunForm) ||
                   isOpen(UIFormId::BattleStoryForm);
        };
        ASSERT_TRUE(game.RunUntil(isFighting, 60));
        game.Run(3);
        for (const auto result : {BattleFinishResultEnum::ROLE_ALL_DEAD, BattleFinishResultEnum::MISSION_SUCESS}) {
            const bool isWon = result == BattleFinishResultEnum::MISSION_SUCESS;
            // Taken anew for each result, so items granted for the defeat don't count as the
            // reward of the victory.
            const auto before = The<ItemManager>().ModuleText();
            game.Open(UIFormId::FinishForm, FinishFormData{result, stage});
            game.Run(isWon ? 4 : 1.5f);
            const int page = isWon ? mode.Won : mode.Lost;
            EXPECT_EQ(game.At("FinishForm").PageIndex("BattleResultCtrl"), page);
            EXPECT_EQ(The<ItemManager>().ModuleText() != before, page != 2);
            EXPECT_EQ(game.At("FinishForm.DoubleRewardBtn").IsShown(), page == 0 || page == 4);
            // The defeat's form makes room for the victory's form. The latter stays open for
            // ToLobby.
            if (!isWon) The<engine::Forms>().Close(UIFormId::FinishForm);
            game.Run(0.2f);
        }
        ASSERT_TRUE(game.ToLobby());
    }
}
