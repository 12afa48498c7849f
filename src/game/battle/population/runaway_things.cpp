/*
 * Reports by event that a hero has touched the end of the road or an object on it, and hides what
 * was touched.
 */
#include "game/battle/population/runaway_things.h"

#include "engine/app/texts.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/population/battle_role_group.h"

namespace game {

bool BattleRunawayDestinationEntity::PickUp(RoleBase& hero)
{
    // An NPC cannot end the road; the trigger stays for the team.
    if (hero.GetRoleData().CreateType == RoleCreateType::Npc) return false;
    Fire(BattleRunawayReachDestinationResponseEvent{});
    HideSelf();
    return true;
}

bool BattleRunawayPickThing::PickUp(RoleBase&)
{
    Fire(BattleRunawayPickThingGetResponseEvent{GetSceneEntityData().TypeId});
    HideSelf();
    return true;
}

void TipWhenShown::OnEnable() { TipManger::ShowTip(engine::Text(m_Text), 5); }

}
