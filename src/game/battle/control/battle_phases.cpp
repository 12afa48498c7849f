#include "game/battle/control/battle_phases.h"

#include "engine/app/texts.h"
#include "engine/base/clock.h"
#include "engine/draw/camera.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_events.h"
#include "game/battle/control/battle_manager.h"
#include "game/core/input_manager.h"
#include "game/core/loading_page.h"
#include "game/core/sounds.h"
#include "game/data/config/game_config.h"
#include "game/sdk/reports.h"

namespace game {

using engine::Clock;

// ---- Preload

void BattlePhasePreload::OnEnter()
{
    The<InputManager>().DisableInput();
    m_WaitTimer = 0;
    m_Gate.emplace("battle");
    It().Preload(*m_Gate);
}

void BattlePhasePreload::OnUpdate(float elapsed, float)
{
    constexpr float WaitTime = 1; // for what they bring along
    if (!m_Gate->IsOpen()) return;
    if (m_WaitTimer == 0) {
        if (It().BattleRoleGroup().GetAliveRoleCount() == 0)
            return It().LeadBack(engine::Text("text_battle_noheroes"));
        It().BattleRoleGroup().AllRoleActivate(false);
    }
    m_WaitTimer += elapsed;
    if (m_WaitTimer <= WaitTime) return;
    It().Loaded();
    Next();
}

// ---- Entrance

void BattlePhaseEntrance::OnEnter()
{
    m_IsEntranceComplete = false;
    It().BattleRoleGroup().AllRoleActivate(true);
    It().Scene().SetCameraProperty();
    It().Scene().CameraFollowMainRole();
    m_Scope.When(The<LoadingPageComponent>().CloseLoadingPage(0.4f), [this] { m_IsEntranceComplete = true; });
}

void BattlePhaseEntrance::OnUpdate(float, float)
{
    if (m_IsEntranceComplete) Next();
}

// ---- Opening plot

void BattlePhasePrePlot::OnEnter()
{
    const int group = It().StageConfig().StartPlotGroupID;
    m_IsPlotComplete = group == 0;
    if (m_IsPlotComplete) return;
    The<Clock>().Pause();
    It().UI().ShowPlotGroup(m_Scope, group, [this] { m_IsPlotComplete = true; });
}

void BattlePhasePrePlot::OnUpdate(float, float)
{
    if (!m_IsPlotComplete) return;
    It().Scene().SetDefaultGuidePoint();
    Next();
}

// ---- The fight

void BattlePhaseBattle::OnEnter()
{
    The<Clock>().Resume();
    The<InputManager>().EnableInput();
    Fire(BattleStartedResponseEventArgs{});
    const GameConfigInfo& config = GameConfig();
    m_Scope.Every(config.BATTLE_ENEMY_ACTIVE_INTERVAL, [this, count = config.BATTLE_ENEMY_ACTIVE_COUNT] {
        It().BattleEnemyManager().ActivationEnemy(count);
    });
    It().Timer().StartPassTime();
    Fire(BattleStartReport{It().StageConfig()});
    m_Scope.When(It().UI().OpenBattleForm(It().StageConfig()), [this] { It().StartFight(); });
}

void BattlePhaseBattle::OnUpdate(float elapsed, float)
{
    if (It().IsBattleFinish()) return Next();
    It().Timer().Update(elapsed);
    It().CommonCD().Update(elapsed);
    It().UI().Update(elapsed);
    It().OnTimerIntervalUpdate();
}

// ---- The end

void BattlePhaseFinish::OnEnter()
{
    The<BattleManager>().PlayBgMusic(false);
    It().BattleEnemyManager().StopTakingIn();
    It().UI().ShowBattleForm(false);
    if (RoleBase* leader = The<BattleManager>().GetMainRole()) leader->ShowSelection(false, false); // nobody steers
    if (It().BattleFinishResult() == BattleFinishResultEnum::GIVE_UP) return OpenFinishForm();
    m_Scope.Run([this] { return ZoomCamera(); });
}

Routine BattlePhaseFinish::ZoomCamera()
{
    constexpr float Near = 5, Far = -18;
    constexpr int BossStage = 2;
    The<Clock>().SetSpeed(1);
    co_await RealSeconds{0.01f};
    Scope slow(m_Scope);
    The<Clock>().Slow(slow, 0.5f);
    It().Scene().ZoomCamera(m_Scope, 1, Near, engine::Ease::OutCubic);
    co_await RealSeconds{1};
    TurnWinners(true);
    It().Scene().ZoomCamera(m_Scope, 1, Far, engine::Ease::OutCubic);
    co_await RealSeconds{1};
    slow.End();
    co_await RealSeconds{It().StageConfig().StageType == BossStage ? 4.f : 2.f};
    Finish();
}

// Who has won looks at the player.
void BattlePhaseFinish::TurnWinners(bool isPosing)
{
    const auto* camera = engine::Camera::Main();
    if (!camera || It().BattleFinishResult() != BattleFinishResultEnum::MISSION_SUCESS) return;
    for (const RoleBase* hero : It().BattleRoleGroup().GetAllAliveRoles()) {
        const Vec3 way = (camera->Object().Position() - hero->Object().Position()).Level();
        engine::TurnTo(m_Scope, hero->GetRoleAngleGameObj(), engine::LookRotation(way), 0.4f);
        auto* animator = hero->GetRoleAngleGameObj().Get<engine::Animator>();
        if (isPosing && animator) animator->CrossFade("Show", 0.2f);
    }
}

void BattlePhaseFinish::Finish()
{
    The<InputManager>().DisableInput();
    TurnWinners(false); // he may have been steered since
    const int group = It().StageConfig().EndPlotGroupID;
    if (It().BattleFinishResult() == BattleFinishResultEnum::MISSION_SUCESS && group != 0)
        It().UI().ShowPlotGroup(m_Scope, group, [this] { OpenFinishForm(); });
    else
        OpenFinishForm();
}

void BattlePhaseFinish::OpenFinishForm()
{
    if (It().BattleFinishResult() != BattleFinishResultEnum::GIVE_UP) It().RecordResult();
    It().UI().OpenFinishForm(It().BattleFinishResult(), It().StageConfig());
}

}
