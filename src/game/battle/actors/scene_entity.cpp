/*
 * Applies the data passed to Show to the scene object, and ties the entity's lifetime and time
 * stops to its sender.
 */
#include "game/battle/actors/scene_entity.h"

#include "engine/base/services.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/queries.h"
#include "game/core/constants.h"

namespace game {

void SceneEntity::OnShow(engine::EntityData& data)
{
    m_Data = &dynamic_cast<SceneEntityData&>(data);
    Object().SetName(m_Data->Name);
    // Starts from the scale stored by OnInit, so showing the entity repeatedly does not multiply
    // its size again.
    Object().SetLocalScale(m_BaseScale * m_Data->Scale);
    if (!m_Data->EndsWithSender || !m_Data->AttackObject) return;
    // The sender can outlast this entity, so the callback checks its reference first.
    m_Data->AttackObject->UntilDeath().AtEnd([self = engine::Ref<SceneEntity>(this)] {
        if (self) self->HideSelf();
    });
}

bool SceneEntity::IsTimeStopped() const
{
    const TargetableObject* sender = m_Data->AttackObject.Get();
    if (sender && !sender->IsDeaded()) return sender->IsBeStopTime();
    if (m_Data->TargetLayer & Constant::Layer::PlayerLayerMask) return IsTimeStopActive();
    return Entity::IsTimeStopped();
}

void SceneEntity::HideSelf() { engine::The<engine::Entities>().Hide(*this); }

}
