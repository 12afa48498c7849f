/*
 * Gives the object a trigger sphere and offers it to living heroes who touch it, until PickUp
 * accepts.
 */
#include "game/battle/population/pickup.h"

#include "engine/world/physics.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/queries.h"

namespace game {

void Pickup::OnInit()
{
    SceneEntity::OnInit();
    auto& reach = Object().Add<engine::SphereCollider>();
    reach.SetRadius(m_Reach);
    reach.SetTrigger(true);
}

void Pickup::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_IsTaken = false;
}

void Pickup::Touch(engine::Collider& other)
{
    if (m_IsTaken || IsBattleFinish()) return;
    RoleBase* hero = other.Object().FindInParents<RoleBase>();
    // After a refusal m_IsTaken stays false, so OnStay offers the object again.
    if (hero && !hero->IsDead()) m_IsTaken = PickUp(*hero);
}

}
