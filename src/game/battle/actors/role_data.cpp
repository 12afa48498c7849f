/*
 * Builds a hero's battle data from shared role info and can overlay the state kept from an earlier
 * part of the battle.
 */
#include "game/battle/actors/role_data.h"

#include "game/battle/population/battle_role_group.h"
#include "game/data/rows/weapons.h"
#include "game/meta/heroes/role_formula.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

// The pointer is moved into the last member, because the base class and ComposeSkillData still
// read it before.
RoleData::RoleData(std::shared_ptr<const VONewRoleInfo> roleInfo)
    : TargetableObjectData(RoleFormula::GetRoleTotalAttributeInfo(*roleInfo), roleInfo->RoleId),
      ComposeSkillData(roleInfo->ComposeSkillData), VORoleInfo(std::move(roleInfo))
{}

RoleData::RoleData(std::shared_ptr<const VONewRoleInfo> roleInfo, const BattleRoleMemento& roleMemento)
    : RoleData(std::move(roleInfo))
{
    ComposeLevel = roleMemento.AttrStrengthLv;
    // Example: MaxHp 500 and CurHp 320 give 180.
    LostHp = roleMemento.MaxHp - roleMemento.CurHp;
}

float RoleData::GetWeaponRange() const { return VORoleInfo->WeaponInfo.WeaponFeature->Range; }

}
