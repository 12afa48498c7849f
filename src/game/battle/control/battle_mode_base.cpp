#include "game/battle/control/battle_mode_base.h"

#include "engine/app/texts.h"
#include "engine/world/world.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/hud/pause_form.h"
#include "game/battle/population/role_events.h"
#include "game/battle/shown_events.h"
#include "game/core/procedures.h"
#include "game/core/test_component.h"

namespace game {

BattleModeBase::BattleModeBase(BattleModeEnum battleMode)
    : m_BattleEnemyManager(std::make_unique<BattleEnemyManagerBase>()), m_BattleMode(battleMode)
{}

void BattleModeBase::Init()
{
    m_IsEnded = false;
    m_UI.Init(m_Scope);
    m_Report.Init(m_Scope);
    m_Scope.On<BattleRoleAllDeadResponseEventArgs>([this] { OnRoleAllDead(); });
    m_Scope.On<BattleRoleChangeMainResponseEventArgs>([this] {
        The<BattleManager>().SetMainRoleBTreeValue();
        m_Scene.CameraFollowMainRole();
    });
    m_Scope.On<CameraFollowBossEventArgs>([this](const auto& event) {
        if (event.Boss) m_Scene.CameraFollow(event.Boss.Get());
    });
}

void BattleModeBase::InitLogic()
{
    m_BattleRoleGroup.Init({});
    m_BattleEnemyManager->Init();
}

void BattleModeBase::StartPhases()
{
    m_Phases.emplace(*this, m_Scope);
    m_Phases->SetRescue([](const std::string& message) { LeadBackToLobby(message); });
    m_Phases
        ->Start<BattlePhasePreload, BattlePhaseEntrance, BattlePhasePrePlot, BattlePhaseBattle, BattlePhaseFinish>();
}

void BattleModeBase::End()
{
    m_IsEnded = true;
    m_Scope.End();
}

bool BattleModeBase::BattleFinish(BattleFinishResultEnum finishResult)
{
    const bool isEndless = m_StageConfig.StageId == The<Test::TestComponent>().TEST_STAGE_ID;
    if (isEndless && finishResult != BattleFinishResultEnum::GIVE_UP) return false;
    if (!m_Verdict.Finish(finishResult)) return false;
    m_BattleEnemyManager->NotifyKillEnemyCount();
    if (finishResult != BattleFinishResultEnum::GIVE_UP) PauseForm::CloseOpen();
    OnFinish();
    return true;
}

void BattleModeBase::LeadBack(const std::string& reason)
{
    if (m_IsEnded || m_Verdict.IsOver()) return;
    m_Verdict.Finish(BattleFinishResultEnum::MISSION_FAILURE);
    Log(engine::Level::Warning, "the battle cannot go on: {0}", reason);
    LeadBackToLobby(reason);
}

}
