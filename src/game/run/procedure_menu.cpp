/*
 * Runs the lobby between battles. On entry it opens the main page, and when that page reports that
 * it is open, it shows what the last battle left in ChosenBattle: a page to visit, a mission or a
 * notice. Every request for a battle passes through PrepareEnter, which loads the scene
 * configuration and then sets m_EnterBattle, so that the next OnUpdate changes the procedure. A
 * player who has not yet won the first stage is sent straight into it.
 */
#include "engine/app/forms.h"
#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "engine/app/updates.h"
#include "engine/base/clock.h"
#include "game/core/asset_ids.h"
#include "game/core/chosen_battle.h"
#include "game/core/common_utility.h"
#include "game/core/constants.h"
#include "game/core/date_time.h"
#include "game/core/dialogs.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/input_manager.h"
#include "game/core/launch_page.h"
#include "game/core/queries.h"
#include "game/core/red_tags.h"
#include "game/core/scene_events.h"
#include "game/core/setting_keys.h"
#include "game/core/setting_manager.h"
#include "game/core/sounds.h"
#include "game/data/rows/progress.h"
#include "game/data/sceneconfig/scene_config_component.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/lobby_entry.h"
#include "game/lobby/new_guide_manager.h"
#include "game/lobby/ready_data.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/run/procedures.h"
#include "game/save/views/role_view.h"
#include "game/sdk/reports.h"
#include "game/sdk/sdk_component.h"

namespace game {

// With the tutorial switched off this is false even for a new player, who then stays in the lobby
// like everyone else.
static bool IsBeforeFirstVictory() { return IsGuideOn() && !IsGuideComplete(NewGuideId::PASS_1_1); }

void ProcedureMenu::OnEnter()
{
    ProcedureBase::OnEnter();
    PlayMusic(LobbyMusic);
    The<RedTags>().OpenRedCheck();
    The<DateTimeComponent>().StartCheckManagerUpdate();
    auto& settings = The<SettingManager>();
    settings.MenuUseHeightRate_60();
    settings.MenuUseHeightQuality();
    The<InputManager>().DisableInput();
    // Still true if the lobby was last left for a battle. Without the reset, PrepareEnter would
    // refuse every request and OnUpdate would leave the lobby at once.
    m_EnterBattle = false;
    // Makes a load from an earlier stay in the lobby outdated: it carries an older number, so its
    // callback would find a mismatch and do nothing.
    ++m_PressCount;

    // The handlers must be in place before OpenUiForms, because a main page that opens within that
    // call would otherwise report it to nobody, and the steps after its opening would not run.
    m_Scope.On<EnterToBattle>([this](const EnterToBattle& event) { PrepareEnter(event.Mode); });
    m_Scope.On<engine::FormOpened>([this](const engine::FormOpened& event) {
        if (event.Id == int(UIFormId::MenuForm)) OnMenuFormOpened();
    });
    OpenUiForms();
    The<SDKComponent>().CheckRecover();
    // Before the first victory the notice is left to OnMenuFormOpened, which shows it in a dialog
    // with a choice.
    if (!The<ChosenBattle>().Notice.empty() && !IsBeforeFirstVictory())
        m_Scope.After(
            0.1f, [] { CommonUtility::FlyUIText(The<ChosenBattle>().Notice); }, engine::Time::Real);
}

void ProcedureMenu::OpenUiForms()
{
    auto& forms = The<engine::Forms>();
    for (const UIFormId form :
         {UIFormId::CloudAnimForm, UIFormId::TipsForm, UIFormId::PropCollectAnimForm, UIFormId::InfoTipForm}) {
        if (forms.Has(form)) forms.Open(form);
    }
    const Loading menu = forms.Open(UIFormId::MenuForm, The<ChosenBattle>().MenuBottomIndex);
    m_Scope.When(menu, [this](const Loading& opened) { // the game cannot continue without the lobby's main page
        if (opened.IsFailed()) FailStart({"MenuForm: " + opened.Reason()});
    });
}

// Opens the page of the hero that the player was advised to improve after a defeat. Does nothing if the tutorial has
// a step to show.
static void OpenAdvisedHero()
{
    // The advice is taken out before the tests, so it counts once, even if the tutorial then keeps
    // the page from opening.
    const int hero = std::exchange(The<ChosenBattle>().AdvisedHero, 0);
    if (hero == 0 || The<NewGuideManager>().FindCanGuideId() > 0) return;
    RoleEquipCultivateFormData page{.RoleId = hero};
    for (const VONewRoleInfo& role : The<NewRoleManager>().GetAllInTeamRoleInfoList())
        page.RoleList.push_back(role.RoleId);
    // The hero is not in the list yet if only the team for hard stages contains the hero.
    if (!Contains(page.RoleList, hero)) page.RoleList.push_back(hero);
    // Tells the page which part of the hero the advice was about.
    page.IsWeapon = The<ChosenBattle>().IsWeaponAdvised;
    page.IsStar = The<ChosenBattle>().IsStarAdvised;
    The<engine::Forms>().Open(UIFormId::RoleEquipCultivateForm, page);
}

// After a defeat, opens the team page for the same battle, with the heroes that can join.
static void OpenLostBattle()
{
    const BattleModeEnum mode = The<ChosenBattle>().CurrentBattleMode;
    if (mode == BattleModeEnum::CHAPTER)
        return void(The<engine::Forms>().Open(
            UIFormId::MenuReadyBattleForm,
            MenuReadyBattleFormData{mode, The<ChapterManager>().GetCurrentStageInfo(), true}));
    const auto stage = The<DailyMissionManager>().CurDailyMissionStageInfo();
    // Without a current stage there is nothing to prepare, so no page opens.
    if (!stage) return;
    const auto tower = The<TrialLandManager>().GetVOTrialLandInfo();
    // With 3 of 3 runs used, the tower's page opens, since a new run could not start; with 2 of 3,
    // the team page below opens.
    if (mode == BattleModeEnum::ROADOFTRIAL && tower.CurrentChallengeNumber >= tower.TotalChallengeNumber)
        return void(The<engine::Forms>().Open(UIFormId::TrialLandForm)); // no runs left today: open the tower's page
    The<engine::Forms>().Open(UIFormId::MenuReadyBattleForm,
                              MenuReadyBattleFormData{mode, VOStageInfo(*stage), true});
}

// Opens the page that the player chose on the result page.
void ProcedureMenu::OpenUIForm()
{
    // Comes before the test of FormSkipId, because advice can exist without a chosen page.
    OpenAdvisedHero();
    // Reset to Undefined on reading, so the same page does not open again after the next battle.
    const UIFormId form = std::exchange(The<ChosenBattle>().FormSkipId, UIFormId::Undefined);
    if (form == UIFormId::Undefined) return;
    // An entry registered for the slot after a battle has precedence and decides itself how it
    // opens. The team page needs data of the lost battle, hence its own case. Any other form opens
    // without data, and a form that the game does not have is skipped.
    if (const LobbyEntry* offer = The<LobbyEntries>().Find(LobbySlot::AfterBattle, form))
        offer->Open();
    else if (form == UIFormId::MenuReadyBattleForm)
        OpenLostBattle();
    else if (The<engine::Forms>().Has(form))
        The<engine::Forms>().Open(form);
}

// Opens the page of the daily mission again after one of its battles.
static void OpenMissionAgain()
{
    const int stage = The<ChosenBattle>().DailyStageId;
    // 0 means that no daily stage was chosen, and there is no row to look up for it.
    if (stage == 0) return;
    const int mission = GetDRDailyMissionStage(stage).DailyMissionId;
    auto& forms = The<engine::Forms>();
    // The tower has its own page; every other type shares the details page, which is told its
    // mission.
    if (GetDRDailyMissionBase(mission).Type != DailyMissionType::ROADOFTRIAL)
        forms.Open(UIFormId::DailyMissionDetailsForm, GetDailyMissionInfo(mission));
    else if (forms.Has(UIFormId::TrialLandForm))
        forms.Open(UIFormId::TrialLandForm);
}

void ProcedureMenu::OnMenuFormOpened()
{
    // Called only once the main page is open, so a start that fails earlier does not reach the
    // confirmation.
    The<engine::Updates>().ConfirmUpdate();
    // Opens the chosen page after the lobby's main page, so that it is on top and the tutorial can start.
    OpenUIForm();
    if (The<ChosenBattle>().MenuBottomIndex == MenuPanelIndexEnum::Adventure) OpenMissionAgain();
    if (CanResumeTower()) ShowReconnectTips();
    // Three cases follow. After the first victory, or without the tutorial, the lobby is simply
    // uncovered. Before it, an empty notice leads directly into the first battle, with the launch
    // page still up. A notice means that an attempt went wrong, and the player decides.
    if (!IsBeforeFirstVictory()) {
        ReportInterruptedBattle();
        return The<LaunchPageComponent>().HideLaunchPage();
    }
    const std::string& notice = The<ChosenBattle>().Notice;
    if (notice.empty()) return EnterFirstBattle();
    The<LaunchPageComponent>().HideLaunchPage(); // the first battle failed to load: ask the player before a new try
    Confirm({.ConfirmCallBack = [this] { EnterFirstBattle(); },
             .Title = engine::Text("text_settings_title_prompt"),
             .Content = notice,
             .CancelText = engine::Text("text_core_tomap"),
             .OkText = engine::Text("text_battle_3_tryagain"),
             .BackKeyAnswer = ConfirmTipsFormData::Cancel});
}

void ProcedureMenu::ReportInterruptedBattle()
{
    auto& settings = The<engine::Settings>();
    // ProcedureBattle sets this mark while a battle runs. It is removed and saved before the
    // message is shown, so one interrupted battle is reported once, even if the program ends again
    // right away.
    if (!settings.Has(Constant::Setting::IsInFight)) return;
    settings.Remove(Constant::Setting::IsInFight);
    settings.Save();
    m_Scope.After(
        1, [] { CommonUtility::FlyUIText(engine::Text("text_core_brokenfight")); }, engine::Time::Real);
}

// Starts the first battle of a new player at once. The launch page still covers the lobby.
void ProcedureMenu::EnterFirstBattle()
{
    // The stage must be set first, because the report in the next line reads it back from the
    // manager.
    The<ChapterManager>().SetCurrentStage(Const::StageId::CHAPTER_SIMPLE_1_1);
    Fire(EnterBattleReport{The<ChapterManager>().GetCurrentStageInfo()});
    PrepareEnter(BattleModeEnum::CHAPTER);
}

// Offers to continue a tower run that was interrupted when the program ended.
void ProcedureMenu::ShowReconnectTips()
{
    constexpr int stage = 500001;
    // The cancel callback refuses the run. The back key is answered with Later and not with
    // Cancel, so that closing the dialog this way does not count as a refusal.
    Confirm({.ConfirmCallBack =
                 [this] {
                     // The stage has to be chosen before PrepareEnter, which asks ChosenBattle for
                     // the stage of the mode. If the choice is not accepted, the player stays in
                     // the lobby.
                     if (ChooseDailyStage(DailyMissionManager::TrialLand, stage))
                         PrepareEnter(BattleModeEnum::ROADOFTRIAL);
                 },
             .CancelCallback = [] { The<TrialLandManager>().RefuseReConnect(); },
             .Title = engine::Text("text_settings_title_prompt"),
             .Content = engine::Text("text_trial_Continuefighting1", The<TrialLandManager>().GetCurrentLayer()) +
                        "\n\n" + engine::Text("text_trial_Continuefighting2"),
             .CancelText = engine::Text("text_trial_Cancel"),
             .OkText = engine::Text("text_trial_Sure"),
             .BackKeyAnswer = ConfirmTipsFormData::Later});
}

// Works in two steps: the checks and the mode are settled at once, the scene's name only when the
// configuration has loaded. The player can press another button in between, and then the last
// press wins. If two presses get the numbers 5 and 6, the load of the first finds 6 in
// m_PressCount and is dropped.
void ProcedureMenu::PrepareEnter(BattleModeEnum mode)
{
    // A battle is already settled and starts at the next update. A further request would change
    // the mode while NextSceneName still belongs to the first one.
    if (m_EnterBattle) return;
    const int stage = The<ChosenBattle>().StageIdOf(mode);
    // A stage id of 0 means that the mode has nothing to play now, and the row lookups below need
    // a real id.
    if (stage == 0) return CommonUtility::FlyUIText(engine::Text("text_core_modeclosed"));
    // A chapter stage names one configuration; a daily stage has a list, of which the first is
    // used.
    const int sceneConfigId = mode == BattleModeEnum::CHAPTER ? GetDRChapterStage(stage).SceneConfigId
                                                              : GetDRDailyMissionStage(stage).SceneConfigId.at(0);
    const int subType = mode == BattleModeEnum::STORY ? 1 : 0;
    The<InputManager>().SetInputMode(mode == BattleModeEnum::MINIGUN ? InputManager::Static : InputManager::Dynamic);
    The<ChosenBattle>().CurrentBattleMode = mode;

    const int pressCount = ++m_PressCount;
    const Loading loading = The<SceneConfigComponent>().LoadSceneConfig(sceneConfigId, mode, subType);
    m_Scope.When(loading, [this, pressCount, sceneConfigId, subType, mode](const Loading& loaded) {
        if (pressCount != m_PressCount) return; // the player has pressed another battle button since
        if (loaded.IsFailed()) {
            CommonUtility::FlyUIText(engine::Text("text_core_noscene"));
            // Before the first battle the launch page still covers the lobby, so without this call
            // the player would be stuck behind it after a failure.
            The<LaunchPageComponent>().HideLaunchPage();
            return;
        }
        The<ChosenBattle>().NextSceneName =
            The<SceneConfigComponent>().GetCommonInfo(sceneConfigId, mode, subType).sceneName;
        // Set only after the scene's name, because OnUpdate leaves for the battle as soon as it
        // sees this flag.
        m_EnterBattle = true;
    });
}

void ProcedureMenu::OnUpdate(float, float)
{
    if (m_EnterBattle) Change<ProcedureChangeSceneMenuToBattle>();
}

void ProcedureMenu::OnLeave(bool)
{
    // Cleared here and not when it is shown, because the timer in OnEnter and the dialog in
    // OnMenuFormOpened both read it during the stay.
    The<ChosenBattle>().Notice.clear();
    StopMusic();
    // Takes back the DisableInput of OnEnter.
    The<InputManager>().EnableInput();
}

}
