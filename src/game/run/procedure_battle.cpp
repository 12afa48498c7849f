#include "engine/app/forms.h"
#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "engine/app/values.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/death_queue.h"
#include "game/core/constants.h"
#include "game/core/date_time.h"
#include "game/core/enums/lobby.h"
#include "game/core/form_ids.h"
#include "game/core/launch_page.h"
#include "game/core/scene_change.h"
#include "game/core/scene_events.h"
#include "game/core/setting_keys.h"
#include "game/core/setting_manager.h"
#include "game/lobby/chapter_manager.h"
#include "game/run/procedures.h"
#include "game/save/red_tags.h"

namespace game {

namespace Key = Constant::ProcedureData;

namespace {
BattleModeEnum CurrentBattleMode()
{
    const std::string& name = The<engine::Values>().Need<std::string>(Key::CurrentBattleMode);
    const auto mode = FromName<BattleModeEnum>(name);
    if (!mode) engine::Fail("there is no battle mode \"{0}\"", name);
    return *mode;
}
}

void ProcedureChangeSceneMenuToBattle::OnEnter()
{
    ProcedureBase::OnEnter();
    The<SettingManager>().SetGameSoundActive(true);
    Do([this]() -> Routine {
        SceneChange change{.Cover = Cover::White, .FadeSounds = 1, .TellProgress = true};
        change.Close = {UIFormId::PlayerUpgradeTipsForm, UIFormId::NewGuideForm};
        change.Cleared = [] { // one page can have led to the next, and they all lie there still
            auto& forms = The<engine::Forms>();
            for (const engine::Form* page : forms.Opened()) {
                if (page->Group() == "Middle") forms.Close(page->Id());
            }
        };
        change.Load = Data().Need<std::string>(Key::NextSceneName);
        const int difficulty = The<ChapterManager>().m_SelectDiff; // the lobby forgets it when it closes
        std::vector<std::string> failures;
        co_await ChangeScene(change, failures);
        The<ChapterManager>().m_SelectDiff = difficulty;
        if (failures.empty())
            Change<ProcedureBattle>();
        else
            Fire(LeadBackToLobby{engine::Text("text_core_noscene")});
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
        if (event.Target) The<engine::Values>().Set(Key::FormSkipType, int(*event.Target));
        Change<ProcedureChangeSceneBattleToMenu>();
    });
    m_Scope.On<Rechallenge>([this] { Change<ProcedureChangeSceneMenuToBattle>(); });
    The<BoomDeathEffectManager>().Init();
    The<BattleManager>().InitBattle(CurrentBattleMode());
    The<BattleManager>().PlayBgMusic(true);
}

void ProcedureBattle::OnUpdate(float elapsed, float realElapsed)
{
    The<BattleManager>().Update(elapsed, realElapsed);
    The<BoomDeathEffectManager>().Update();
    SetInFight(!The<BattleManager>().IsBattleFinish());
}

// Remembered on the disk: whoever ends the program meanwhile is told at the next start. The tower goes on by itself.
void ProcedureBattle::SetInFight(bool isInFight)
{
    if (CurrentBattleMode() == BattleModeEnum::ROADOFTRIAL || std::exchange(m_IsInFight, isInFight) == isInFight)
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
    if (isShutdown) return;
    SetInFight(false);
    The<BattleManager>().ClearBattle();
    The<engine::Forms>().Close(UIFormId::BattleForm);
}

void ProcedureChangeSceneBattleToMenu::OnEnter()
{
    ProcedureBase::OnEnter();
    Do([this]() -> Routine {
        SceneChange change{
            .Cover = Cover::White, .Close = {UIFormId::FinishForm, UIFormId::NewGuideForm}, .Load = "MainUIAnimTest"};
        std::vector<std::string> failures;
        co_await ChangeScene(change, failures);
        if (!failures.empty()) co_return FailStart(failures);
        auto& chapters = The<ChapterManager>();
        chapters.InitSceneCtrl();
        while (!chapters.BattleLineLoadComplet()) co_await NextFrame{};
        co_await The<LoadingPageComponent>().CloseLoadingPage(0.4f);
        Change<ProcedureMenu>();
    });
}

void ProcedureChangeSceneBattleToMenu::OnLeave(bool isShutdown)
{
    if (isShutdown) return;
    auto& values = The<engine::Values>();
    const int skip = values.Get(Key::FormSkipType, -1);
    const auto page = [this](MenuPanelIndexEnum index) { Data().Set(Key::MenuBottomIndex, int(index)); };
    const bool isChapter = values.Get(Key::CurrentBattleMode, "CHAPTER") == "CHAPTER";
    if (skip == int(FormSkipTargetType::SkipRoleForm))
        page(MenuPanelIndexEnum::Role);
    else if (skip == int(FormSkipTargetType::SkipMenuReadyBattleForm))
        page(MenuPanelIndexEnum::MenuMain), values.Set(Key::FormSkipId, FormName(UIFormId::MenuReadyBattleForm));
    else if (skip == -1) // back to the page from which the battle began
        page(isChapter ? MenuPanelIndexEnum::MenuMain : MenuPanelIndexEnum::Adventure);
    values.Set(Key::FormSkipType, -1);
}

}
