#pragma once
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/core/form_ids.h"
#include "game/lobby/chapter_map.h"
#include "tests/test_game.h"

// Starts battles with the lobby's buttons, and wins them at once.
struct CampaignGame : TestGame {
    using TestGame::TestGame;

    // also closes dialogues and hints
    bool SkipDialoguesUntil(const std::function<bool()>& condition, float seconds = 30)
    {
        return RunUntil(
            [&condition] {
                const bool isTalking = engine::The<engine::Forms>().Find(game::UIFormId::PlotForm) != nullptr;
                if (isTalking && !engine::The<engine::Gui>().IsNew(game::WidgetAt("PlotForm.bg")))
                    game::Press("PlotForm.bg");
                game::CloseInstructions();
                return condition();
            },
            seconds);
    }
    bool SkipDialoguesUntil(game::UIFormId form)
    {
        return SkipDialoguesUntil([form] { return engine::The<engine::Forms>().Find(form) != nullptr; });
    }
    bool ToBattle(game::UIFormId page = game::UIFormId::BattleForm) // starts the battle from the team page
    {
        Run(1);
        CloseEnemyTip();
        Press("MenuReadyBattleForm.BottomPanel.BattleBtn");
        return SkipDialoguesUntil(page);
    }
    bool ToStage() // starts the battle of the next stage from the lobby
    {
        Run(1);
        ClearLobby();
        if (!engine::The<game::ChapterMap>().CheckSceneChapterProgress()) {
            Press("MenuForm.main.beginBattle"); // this first press only moves the camera to the next chapter
            Run(3);
        }
        Press("MenuForm.main.beginBattle");
        return ToBattle();
    }
    bool WinStage()
    {
        if (!ToStage()) return false;
        Run(2);
        engine::The<game::BattleManager>().BattleFinish(game::BattleFinishResultEnum::MISSION_SUCESS);
        return SkipDialoguesUntil(game::UIFormId::FinishForm) && ToLobby();
    }
};
