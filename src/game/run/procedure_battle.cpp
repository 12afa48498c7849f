/*
 * Takes the player from the lobby into a battle, runs the battle and brings the player back. The
 * first procedure changes the scene and passes on to ProcedureBattle, which updates the battle
 * until an event asks for the lobby or for a new try; the last one loads the lobby's scene and
 * passes on to ProcedureMenu. They share their data through ChosenBattle: the scene's name, the
 * mode and the page to show afterwards.
 */
#include "engine/app/forms.h"
#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/death_queue.h"
#include "game/core/chosen_battle.h"
#include "game/core/date_time.h"
#include "game/core/enums/lobby.h"
#include "game/core/form_ids.h"
#include "game/core/launch_page.h"
#include "game/core/red_tags.h"
#include "game/core/scene_change.h"
#include "game/core/scene_events.h"
#include "game/core/setting_keys.h"
#include "game/core/setting_manager.h"
#include "game/lobby/chapter_map.h"
#include "game/run/procedures.h"

namespace game {

static void ClosePages() // several can be open at once
{
    for (engine::Form* form : The<engine::Forms>().OpenedForms()) {
        if (form->Group() == "Middle" || form->Group() == "Top") form->Close();
    }
}

void ProcedureChangeSceneMenuToBattle::OnEnter()
{
    ProcedureBase::OnEnter();
    RunRoutine([this]() -> Routine {
        SceneChange change{.Cover = Cover::White, .SoundFadeTime = 1, .ReportsProgress = true};
        change.FormsToClose = {UIFormId::NewGuideForm};
        change.OnHidden = ClosePages;
        change.SceneName = The<ChosenBattle>().NextSceneName;
        const int difficulty = The<ChapterMap>().GetSelectDiff(); // read first, because closing the lobby resets it
        std::vector<std::string> failures;
        // The routine waits here until the scene change has ended. With any failure the battle is
        // not entered, and BattleAborted carries a text for the player instead.
        co_await ChangeScene(change, failures);
        The<ChapterMap>().SetSelectDiff(difficulty);
        ClosePages(); // a late answer from the store, or a page that has closed, may have opened another one
        if (failures.empty())
            Change<ProcedureBattle>();
        else
            Fire(BattleAborted{engine::Text("text_core_noscene")});
    });
}

void ProcedureChangeSceneMenuToBattle::OnLeave(bool) { The<LaunchPageComponent>().HideLaunchPage(); }

void ProcedureBattle::OnEnter()
{
    ProcedureBase::OnEnter();
    The<DateTimeComponent>().CloseCheckManagerUpdate();
    The<RedTags>().CloseRedCheck();
    auto& settings = The<SettingManager>();
    settings.BattleUseSetRate();
    settings.BattleUseSetQuality();
    m_Scope.On<BackToMenu>([this](const BackToMenu& event) {
        // The target is only stored here. OnLeave of the procedure that returns to the lobby takes
        // it out and turns it into a page.
        if (event.Target) The<ChosenBattle>().FormSkipType = event.Target;
        Change<ProcedureChangeSceneBattleToMenu>();
    });
    // A new try goes through the scene change again and uses the NextSceneName that was set for
    // this battle.
    m_Scope.On<Rechallenge>([this] { Change<ProcedureChangeSceneMenuToBattle>(); });
    The<BoomDeathEffectManager>().Init();
    The<BattleManager>().InitBattle(The<ChosenBattle>().CurrentBattleMode);
    The<BattleManager>().PlayBgMusic(true);
}

void ProcedureBattle::OnUpdate(float elapsed, float realElapsed)
{
    The<BattleManager>().Update(elapsed, realElapsed);
    The<BoomDeathEffectManager>().Update();
    // Called at every update, but SetInFight writes to the disk only when the state changes.
    SetInFight(!The<BattleManager>().IsBattleFinish());
}

// Stores on the disk that a battle is running. If the program ends before the battle does, the player is informed at
// the next start. Tower battles are excluded, because the lobby offers to continue an interrupted tower run.
void ProcedureBattle::SetInFight(bool isInFight)
{
    // std::exchange stores the new state and returns the old one. For the calls true, true, false
    // after a start with false, only the first and the last are saved. The mode is tested first,
    // so a tower battle does not even change m_IsInFight.
    if (The<ChosenBattle>().CurrentBattleMode == BattleModeEnum::ROADOFTRIAL ||
        std::exchange(m_IsInFight, isInFight) == isInFight)
        return;
    auto& settings = The<engine::Settings>();
    if (isInFight)
        settings.Set(Constant::Setting::IsInFight, true);
    else
        settings.Remove(Constant::Setting::IsInFight);
    settings.Save();
}

void ProcedureBattle::OnLeave(bool isShutdown)
{
    // A mark that is still set must stay on the disk when the program ends, because
    // ReportInterruptedBattle looks for it at the next start. Every other way out of the battle
    // removes it.
    if (isShutdown) return;
    SetInFight(false);
    The<BattleManager>().ClearBattle();
    The<engine::Forms>().Close(UIFormId::BattleForm);
}

void ProcedureChangeSceneBattleToMenu::OnEnter()
{
    ProcedureBase::OnEnter();
    RunRoutine([this]() -> Routine {
        SceneChange change{.Cover = Cover::White,
                           .FormsToClose = {UIFormId::FinishForm, UIFormId::NewGuideForm},
                           .SceneName = "MainUIAnimTest"};
        std::vector<std::string> failures;
        co_await ChangeScene(change, failures);
        // Without the lobby's scene there is no place to return to, so this ends in FailStart and
        // not in a message.
        if (!failures.empty()) co_return FailStart(failures);
        auto& map = The<ChapterMap>();
        // The map is built over several frames. The loading page is closed only after the map
        // reports that it is complete, so the player does not see it half built.
        map.InitSceneCtrl();
        while (!map.BattleLineLoadComplet()) co_await NextFrame{};
        co_await The<LoadingPageComponent>().CloseLoadingPage(0.4f);
        Change<ProcedureMenu>();
    });
}

// Translates the request from the battle into the values that ProcedureMenu reads when it opens
// its pages. The request is taken out, so it counts for one return only. For example,
// SkipMenuReadyBattleForm selects MenuMain and also leaves the team page in FormSkipId, while a
// chapter battle without a request only selects MenuMain.
void ProcedureChangeSceneBattleToMenu::OnLeave(bool isShutdown)
{
    if (isShutdown) return;
    auto& battle = The<ChosenBattle>();
    const auto target = std::exchange(battle.FormSkipType, {});
    if (!target) { // no other page was requested: return to the page where the battle was started
        battle.MenuBottomIndex = battle.CurrentBattleMode == BattleModeEnum::CHAPTER ? MenuPanelIndexEnum::MenuMain
                                                                                     : MenuPanelIndexEnum::Adventure;
    } else if (*target == FormSkipTargetType::SkipRoleForm) {
        battle.MenuBottomIndex = MenuPanelIndexEnum::Role;
    } else if (*target == FormSkipTargetType::SkipMenuReadyBattleForm) {
        battle.MenuBottomIndex = MenuPanelIndexEnum::MenuMain;
        battle.FormSkipId = UIFormId::MenuReadyBattleForm;
    }
}

}
