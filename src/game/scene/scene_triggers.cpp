#include "game/scene/scene_triggers.h"

#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/core/constants.h"
#include "game/scene/camera_moves.h"

#include <algorithm>

namespace game {

void SceneObjectTrigger::OnStart()
{
    Object().Need<engine::Collider>().SetTrigger(true);
    for (SceneObjectExecuter* executer : Object().AllBelow<SceneObjectExecuter>()) m_Executers.push_back(executer);
}

void SceneObjectTrigger::Each(void (SceneObjectExecuter::*execute)())
{
    for (const auto& executer : m_Executers) {
        if (executer) (executer.Get()->*execute)();
    }
}

// ---- All heroes

void AllTeamTrigger::OnEnter(engine::Collider& other)
{
    const auto* hero = other.Object().Get<RoleBase>();
    if (!hero || !IsPlayer(other)) return;
    m_RolePassList.insert(hero->Id());
    const auto& heroes = The<BattleManager>().BattleRoleGroup().GetAllAliveRoles();
    const auto hasPassed = [this](const RoleBase* one) { return m_RolePassList.contains(one->Id()); };
    if (std::all_of(heroes.begin(), heroes.end(), hasPassed)) OnTriggerEnterExecute();
}

void AllTeamTrigger::OnStay(engine::Collider& other)
{
    if (IsPlayer(other)) OnTriggerUpdateExecute();
}

void AllTeamTrigger::OnExit(engine::Collider& other)
{
    if (IsPlayer(other) && !m_IsOnceTrigger) OnTriggerExitExecute();
}

// ---- Anybody of a kind

void RangeTrigger::OnStart()
{
    SceneObjectTrigger::OnStart();
    m_TriggerTypeStr = engine::Name(engine::NameOf(m_TriggerType));
}

void RangeTrigger::OnEnter(engine::Collider& other)
{
    if (IsMeant(other)) OnTriggerEnterExecute();
}

void RangeTrigger::OnStay(engine::Collider& other)
{
    if (IsMeant(other)) OnTriggerUpdateExecute();
}

void RangeTrigger::OnExit(engine::Collider& other)
{
    if (IsMeant(other) && !m_IsOnceTrigger) OnTriggerExitExecute();
}

// ---- Shots

void BeHitTrigger::OnStart()
{
    SceneObjectTrigger::OnStart();
    if (m_BeHitTimes < 1) Log(engine::Level::Error, "受击触发器{0}=> 受击次数必须大于0！", Object().Name());
}

void BeHitTrigger::OnEnter(engine::Collider& other)
{
    if (other.Object().Layer() != engine::LayerNumber(Constant::Layer::Bullet)) return;
    if (++m_CurBeHitTimes <= m_BeHitTimes) return;
    OnTriggerEnterExecute();
    Object().Need<engine::Collider>().SetEnabled(false);
}

}
