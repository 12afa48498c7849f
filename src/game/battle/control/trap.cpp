/*
 * Springs a poison trap in two steps: PickUp turns the plant to the hero and starts the bow, and
 * one second later ReleasePoison leaves the residue with its cloud and hides the trap. The
 * residue's id comes from m_Data, which OnShow must have set.
 */
#include "game/battle/control/trap.h"

#include "engine/motion/animator.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/residue.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

namespace game {

constexpr GameEffectId PoisonTrapEffect = 10301;

void Trap::OnInit()
{
    Pickup::OnInit();
    m_Animator = Object().FindInChildren<engine::Animator>(engine::Inactive::Include);
}

void Trap::OnShow(engine::EntityData& data)
{
    Pickup::OnShow(data);
    m_Data = &dynamic_cast<TrapData&>(data);
    if (m_Animator) m_Animator->Play("Idle");
}

bool Trap::PickUp(RoleBase& hero)
{
    Object().LookAt(hero.Object().Position().Horizontal());
    if (m_Animator) m_Animator->Play("Bow");
    m_Scope.After(1, [this] { ReleasePoison(); });
    return true;
}

void Trap::ReleasePoison()
{
    const Vec3 position = Object().Position();
    ResidueBase::Create(m_Data->TrapResidueId, position, nullptr, Constant::Layer::PlayerLayerMask);
    auto cloud = engine::MakePooled<GameEffectData>(PoisonTrapEffect);
    cloud->Position = position;
    cloud->ResidualTime = GetDRResidue(m_Data->TrapResidueId).DurationTime;
    // The cloud's life is one second longer than the residue's duration: 5 seconds of residue give
    // ResidualTime 5 and LifeTime 6.
    cloud->LifeTime = cloud->ResidualTime + 1;
    The<EffectManager>().AddGameEffect(std::move(cloud));
    HideSelf();
}

}
