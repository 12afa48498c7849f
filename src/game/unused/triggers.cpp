/*
 * Two triggers that decide when the executers of a scene run. Both filter what touches their
 * collider, keep a record of it and call the base class once their condition holds.
 */
#include "game/unused/triggers.h"

#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/core/constants.h"
#include "game/scene/camera_moves.h"

#include <algorithm>

namespace game {

void AllTeamTrigger::OnEnter(engine::Collider& other)
{
    const auto* hero = other.Object().Get<RoleBase>();
    if (!hero || !IsTeamHero(other)) return;
    m_RolePassList.insert(hero->Id());
    // Tests only living heroes: if 3 is dead, entries of 1 and 2 are enough. The test runs on an
    // entry, so a death alone starts nothing.
    const auto& heroes = The<BattleManager>().BattleRoleGroup().GetAllAliveRoles();
    const auto hasPassed = [this](const RoleBase* one) { return m_RolePassList.contains(one->Id()); };
    if (std::all_of(heroes.begin(), heroes.end(), hasPassed)) OnTriggerEnterExecute();
}

void AllTeamTrigger::OnStay(engine::Collider& other)
{
    if (IsTeamHero(other)) OnTriggerUpdateExecute();
}

void AllTeamTrigger::OnExit(engine::Collider& other)
{
    if (IsTeamHero(other) && !m_IsOnceTrigger) OnTriggerExitExecute();
}

void BeHitTrigger::OnStart()
{
    SceneObjectTrigger::OnStart();
    if (m_BeHitTimes < 1) Log(engine::Level::Error, "受击触发器{0}=> 受击次数必须大于0！", Object().Name());
}

void BeHitTrigger::OnEnter(engine::Collider& other)
{
    if (other.Object().Layer() != engine::LayerNumber(Constant::Layer::Bullet)) return;
    // With m_BeHitTimes 2, bullets one and two return here and the third runs the executers.
    if (++m_CurBeHitTimes <= m_BeHitTimes) return;
    OnTriggerEnterExecute();
    // Without its collider the trigger gets no more hits, so it runs once.
    Object().Need<engine::Collider>().SetEnabled(false);
}

}
