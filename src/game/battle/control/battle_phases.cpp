/*
 * Carries a battle from loading through entrance, dialogue, instructions, count-down and guide to
 * the fight, and loads the next part when a battle has several. A phase starts its work in OnEnter
 * or Show, waits for a flag, a gate or a routine, and then calls Continue, which asks the owning
 * battle for the successor; the order is therefore not fixed here. The phases share the clock and
 * the input: loading disables input, dialogues and instructions pause the clock, and the
 * count-down, guide and fight switch both on again. Callbacks and routines hang on m_Scope, so
 * that they end with it.
 */
#include "game/battle/control/battle_phases.h"

#include "engine/app/forms.h"
#include "engine/app/settings.h"
#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/draw/camera.h"
#include "engine/motion/animator.h"
#include "engine/motion/timeline.h"
#include "engine/motion/tween.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/hud/battle_form_data.h"
#include "game/battle/hud/battle_ready_form.h"
#include "game/battle/hud/pause_form.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/input_manager.h"
#include "game/core/loading_page.h"
#include "game/core/queries.h"
#include "game/core/scene_change.h"
#include "game/data/config/game_config.h"
#include "game/sdk/reports.h"

namespace game {

using engine::Clock;

// Never stores false, because other code checks only whether the key exists.
bool ClaimFirstTime(const std::string& key)
{
    auto& settings = The<engine::Settings>();
    // An empty key never counts as a first time, so callers that want "every time" must test for
    // it themselves, as BattlePhaseTeach does.
    if (key.empty() || settings.Has(key)) return false;
    settings.Set(key, true);
    settings.Save();
    return true;
}

void BattlePhaseBase::Continue()
{
    // typeid(*this) yields the derived phase, not BattlePhaseBase. The battle answers typeid(void)
    // when it names no particular successor; then the normal next state follows.
    const std::type_index next = Owner().PhaseAfter(typeid(*this));
    next == typeid(void) ? EnterNextState() : ChangeTo(next);
}

std::function<void()> BattlePhaseBase::WhileActive(std::function<void()> call)
{
    // The flag is shared because the returned function can be copied into a form and outlive this
    // phase. It is tested before `call` runs, so a late call does nothing.
    const auto isActive = std::make_shared<bool>(true);
    m_Scope.AtEnd([isActive] { *isActive = false; });
    return [isActive, call = std::move(call)] {
        if (*isActive) call();
    };
}

void BattlePhaseBase::OpenOrElse(UIFormId form, std::any data, std::function<void()> fallback)
{
    // The fallback may run before this function returns, or later if opening fails. Callers must
    // therefore set their flags and pause the clock before they call it.
    if (!The<engine::Forms>().Has(form)) return fallback();
    m_Scope.When(The<engine::Forms>().Open(form, std::move(data)), [fallback](const Loading& opened) {
        if (opened.IsFailed()) fallback();
    });
}

namespace {
// Shows or hides the rings below the heroes. Called to hide them in cutscenes and in the final picture.
void ShowFriendRings(const IBattleRoleGroup& team, bool isShown)
{
    for (RoleBase* hero : team.GetAllAliveRoles()) hero->ShowFriendRing(isShown);
}
}

void BattlePhaseBase::HideRings()
{
    for (RoleBase* hero : Owner().BattleRoleGroup().GetAllAliveRoles()) hero->ShowSelection(false, false);
    ShowFriendRings(Owner().BattleRoleGroup(), false);
}

void BattlePhaseBase::TurnWinners(bool isPosing)
{
    const auto* camera = engine::Camera::Main();
    if (!camera || !Owner().IsWon()) return;
    for (const RoleBase* hero : Owner().BattleRoleGroup().GetAllAliveRoles()) {
        // Without the height difference to the camera, heroes turn on the spot instead of leaning
        // back.
        const Vec3 offset = (camera->Object().Position() - hero->Object().Position()).Horizontal();
        // Real time, because the turn must also finish while the game clock is slowed or paused.
        engine::TurnTo(m_Scope, hero->GetRoleAngleGameObj(), engine::LookRotation(offset), 0.4f).RealTime();
        auto* animator = hero->GetRoleAngleGameObj().Get<engine::Animator>();
        if (isPosing && animator) animator->CrossFade("Show", 0.2f);
    }
}

// ---- Preload

void BattlePhasePreload::OnEnter()
{
    The<InputManager>().DisableInput();
    m_WaitTimer = 0;
    m_Gate.emplace("battle");
    Owner().Preload(*m_Gate);
}

void BattlePhasePreload::OnUpdate(float elapsed, float)
{
    constexpr float WaitTime = 1; // seconds to wait for models that heroes and enemies load themselves
    if (!m_Gate->IsOpen()) return;
    // Zero marks the first update after the gate opened, so the team is checked and hidden before
    // the waiting starts. The heroes stay inactive until CameraFollowMainRole.
    if (m_WaitTimer == 0) {
        if (Owner().BattleRoleGroup().GetAliveRoleCount() == 0)
            return Owner().AbortToLobby(engine::Text("text_battle_noheroes"));
        Owner().BattleRoleGroup().AllRoleActivate(false);
    }
    m_WaitTimer += elapsed;
    // With steps of 0.25 seconds the timer reads 1.0 after the fourth step, which still waits; the
    // fifth step reaches 1.25 and goes on.
    if (m_WaitTimer <= WaitTime) return;
    Owner().OnLoaded();
    Continue();
}

// ---- Entrance

void BattlePhaseEntrance::OnEnter()
{
    m_IsEntranceComplete = false;
    const engine::SceneObject* cutscenes = The<engine::World>().Find("TimeLine"); // parent of the cutscenes
    const engine::SceneObject* marker = cutscenes ? cutscenes->Find("Entrance") : nullptr;
    auto* cutscene = marker ? marker->Get<engine::Timeline>() : nullptr;
    const EntranceCutscene entrance = Owner().Entrance();
    // ClaimFirstTime must stay last: the key is used up only if a playable cutscene exists and is
    // not shown in every battle anyway.
    if (!cutscene || cutscene->Duration() <= 0 || !(entrance.IsAlways || ClaimFirstTime(entrance.Key))) {
        CameraFollowMainRole();
        m_Scope.When(The<LoadingPageComponent>().CloseLoadingPage(0.4f), [this] { m_IsEntranceComplete = true; });
        return;
    }
    Owner().Scene().CameraFollow(nullptr);
    ShowFriendRings(Owner().BattleRoleGroup(), false);
    cutscene->SetRealTime(true);
    cutscene->WhenStopped(m_Scope, [this, cutscene, entrance] {
        cutscene->Object().SetActive(false);
        ShowFriendRings(Owner().BattleRoleGroup(), true);
        CameraFollowMainRole();
        m_Scope.Run([this, entrance] { return AfterCutscene(entrance.DoesZoom); });
    });
    // Moved before it is activated, so that it is never visible at its old place.
    if (entrance.IsAroundTeam) cutscene->Object().SetPosition(Owner().Scene().MainRolePoint());
    cutscene->Object().SetActive(true);
    cutscene->Play();
    The<LoadingPageComponent>().CloseLoadingPage(0.4f);
}

void BattlePhaseEntrance::CameraFollowMainRole()
{
    Owner().BattleRoleGroup().AllRoleActivate(true);
    Owner().Scene().SetCameraProperty();
    Owner().Scene().CameraFollowMainRole();
}

Routine BattlePhaseEntrance::AfterCutscene(bool doesZoom)
{
    if (doesZoom) {
        Owner().Scene().ZoomCamera(m_Scope, 0, -5, engine::Ease::OutCubic);
        // Separates the instant change of -5 from the glide of 5, so that both do not start in the
        // same step.
        co_await RealSeconds{0.01f};
        Owner().Scene().ZoomCamera(m_Scope, 1, 5, engine::Ease::OutCubic);
        co_await RealSeconds{1};
    }
    m_IsEntranceComplete = true;
}

void BattlePhaseEntrance::OnUpdate(float, float)
{
    if (!m_IsEntranceComplete) return;
    Owner().OnEntered();
    Continue();
}

// ---- Dialogues, and the change between two parts of a battle

void BattlePhasePrePlot::Show(const Plot& plot)
{
    // Group 0 means that there is no dialogue: the clock keeps running and the next update moves
    // on.
    m_IsPlotComplete = plot.Group == 0;
    if (m_IsPlotComplete) return;
    // Not resumed in this phase; the instructions, count-down, guide and fight each call Resume.
    The<Clock>().Pause();
    const auto onRead = [this] {
        m_IsPlotComplete = true;
        Owner().OnPlotRead();
    };
    Owner().UI().ShowPlotGroup(m_Scope, plot.Group, onRead, plot.Speakers);
}

void BattlePhasePrePlot::OnUpdate(float, float)
{
    if (!m_IsPlotComplete) return;
    Owner().Scene().SetDefaultGuidePoint();
    Continue();
}

void BattlePhasePartChange::OnEnter()
{
    PauseForm::PauseGame(true); // so that no hero dies behind the loading page, and no weapon hums
    The<InputManager>().DisableInput();
    m_Scope.Run([this] { return LoadNextPart(); });
}

Routine BattlePhasePartChange::LoadNextPart()
{
    co_await NextFrame{};
    // Decided before the scene is replaced, because the final picture needs the heroes and enemies
    // of the current scene.
    Owner().CheckDefeat();
    if (Owner().IsBattleFinish()) {
        // Takes back the pause from OnEnter; heroes and camera still move in the final picture.
        PauseForm::PauseGame(false);
        co_return ChangeTo(typeid(BattlePhaseFinish));
    }
    co_await The<LoadingPageComponent>().ShowLoadingPage(Cover::Black);
    // PrepareNextPart runs before EndPart, while the finished part can still be read. Keep this
    // order.
    SceneChange change{.FormsToClose = {UIFormId::BattleForm}, .SceneName = Owner().PrepareNextPart()};
    Owner().EndPart();
    std::vector<std::string> failures;
    co_await ChangeScene(change, failures);
    // A single failure is enough to leave for the lobby; Continue would start the next phase
    // without its scene.
    if (!failures.empty()) co_return Owner().AbortToLobby(engine::Text("text_core_noscene"));
    Continue();
}

// ---- Instructions and count-down. If a form cannot open, the battle continues without it.

void BattlePhaseTeach::OnEnter()
{
    const Teaching teaching = Owner().GetTeaching();
    // The key is claimed only when there is something to show and a form to show it. With a key,
    // the first battle shows the instructions and later ones skip them; with an empty key they
    // appear each time.
    m_IsTeached = teaching.ShowMode == 0 || !The<engine::Forms>().Has(UIFormId::BattleTeachingForm) ||
                  (!teaching.Key.empty() && !ClaimFirstTime(teaching.Key));
    if (m_IsTeached) return;
    The<Clock>().Pause();
    // The same function serves the form and the fallback. WhileActive keeps a late call from
    // resuming a clock that another phase has paused.
    const auto onDone = WhileActive([this] {
        m_IsTeached = true;
        The<Clock>().Resume();
    });
    OpenOrElse(UIFormId::BattleTeachingForm, BattleTeachingFormData{teaching.ShowMode, onDone}, onDone);
}

void BattlePhaseTeach::OnUpdate(float, float)
{
    if (m_IsTeached) Continue();
}

void BattlePhaseReady::OnEnter()
{
    // Must come before OpenOrElse, whose fallback can set the flag to true at once.
    m_IsReadyComplete = false;
    const BattleReadyForm::CallBack onDone = WhileActive([this] {
        m_IsReadyComplete = true;
        The<Clock>().Resume();
        The<InputManager>().EnableInput();
        Owner().OnCountdownOver();
    });
    OpenOrElse(UIFormId::BattleReadyForm, onDone, onDone);
}

void BattlePhaseReady::OnUpdate(float, float)
{
    if (m_IsReadyComplete) Continue();
}

// ---- Guide for new players

void BattlePhaseGuide::OnEnter()
{
    m_HasGuide = IsGuideOn() && !IsGuideComplete(NewGuideId::PASS_1_1);
    if (!m_HasGuide) return;
    // The player has to move during this guide, so clock and input must be on before the fight
    // begins.
    The<Clock>().Resume();
    The<InputManager>().EnableInput();
    // If the first step was done earlier, nothing is fired here, and the next update starts
    // PASS_1_1 directly.
    if (IsGuideComplete(NewGuideId::SPECIAL_GUIDE_2)) return;
    Fire(ExecuteGuide{NewGuideId::SPECIAL_GUIDE_2});
    // Needed while NewGuideForm is not open.
    The<InputManager>().Stick().OnMoveStart(m_Scope, [] { Fire(CompleteGuide{NewGuideId::SPECIAL_GUIDE_2}); });
}

void BattlePhaseGuide::OnUpdate(float, float)
{
    if (m_HasGuide && !IsGuideComplete(NewGuideId::SPECIAL_GUIDE_2)) return;
    if (m_HasGuide) Fire(ExecuteGuide{NewGuideId::PASS_1_1}); // this guide lasts until the battle is won
    Continue();
}

// ---- The fight

void BattlePhaseBattle::OnEnter()
{
    // Needed even after the count-down phase, since the fight can also follow a phase that left
    // the clock paused.
    The<Clock>().Resume();
    The<InputManager>().EnableInput();
    Fire(BattleStartedResponseEventArgs{});
    const GameConfigInfo& config = GameConfig();
    const int activationCount = Owner().Rules().ActivationCount;
    // A count of 0 or less in the rules selects the configured default: 0 gives
    // BATTLE_ENEMY_ACTIVE_COUNT, 3 gives 3. The count is copied once and stays the same for the
    // whole phase.
    m_Scope.Every(config.BATTLE_ENEMY_ACTIVE_INTERVAL,
                  [this, count = activationCount > 0 ? activationCount : config.BATTLE_ENEMY_ACTIVE_COUNT] {
                      Owner().BattleEnemyManager().ActivationEnemy(count);
                  });
    Owner().Timer().StartPassTime();
    Fire(BattleStartReport{Owner().StageConfig()});
    // StartFight waits for the battle form, but OnUpdate does not wait for StartFight.
    m_Scope.When(Owner().UI().OpenBattleForm(Owner().StageConfig()), [this] { Owner().StartFight(); });
}

void BattlePhaseBattle::OnUpdate(float elapsed, float)
{
    // Tested before anything else, so no timer advances after the end. CheckDefeat comes before
    // Continue so that the result is settled when the next phase is chosen.
    if (Owner().IsFightOver()) {
        Owner().CheckDefeat();
        return Continue();
    }
    // The timer advances first, so OnTimerIntervalUpdate already sees the time of this step.
    Owner().Timer().Update(elapsed);
    Owner().CommonCD().Update(elapsed);
    Owner().UI().Update(elapsed);
    Owner().UpdateWalkingShare();
    Owner().OnTimerIntervalUpdate();
    Owner().SkipMissingEnemies(elapsed);
}

void BattlePhaseBattle::OnLeave(bool isShutdown)
{
    if (!isShutdown) Owner().TimeStop().End(); // otherwise the screen would stay grey in the next phases
    // Runs on shutdown too, unlike the line above, so EndFight must not rely on the time stop
    // having ended.
    Owner().EndFight();
}

}
