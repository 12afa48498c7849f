/*
 * Passes contacts with a collider on to the executers found at the start. RangeTrigger compares
 * the tag of the other object with the name of its TriggerType, so OnStart must run before
 * contacts can match.
 */
#include "game/scene/scene_triggers.h"

namespace game {

void SceneObjectTrigger::OnStart()
{
    Object().Need<engine::Collider>().SetTrigger(true);
    for (SceneObjectExecuter* executer : Object().FindAllInChildren<SceneObjectExecuter>())
        m_Executers.push_back(executer);
}

void SceneObjectTrigger::CallExecuters(void (SceneObjectExecuter::*execute)())
{
    for (const auto& executer : m_Executers) {
        // The references are checked on each call, because an executer can be gone by then.
        if (executer) (executer.Get()->*execute)();
    }
}

void RangeTrigger::OnStart()
{
    SceneObjectTrigger::OnStart();
    m_TriggerTypeStr = engine::Name(engine::NameOf(m_TriggerType));
}

void RangeTrigger::OnEnter(engine::Collider& other)
{
    if (HasTriggerTag(other)) OnTriggerEnterExecute();
}

void RangeTrigger::OnStay(engine::Collider& other)
{
    if (HasTriggerTag(other)) OnTriggerUpdateExecute();
}

void RangeTrigger::OnExit(engine::Collider& other)
{
    // m_IsOnceTrigger holds back only the exit call; enter and stay are still passed on.
    if (HasTriggerTag(other) && !m_IsOnceTrigger) OnTriggerExitExecute();
}

}
