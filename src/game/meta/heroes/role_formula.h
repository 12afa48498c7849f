#pragma once
#include "game/save/views/attribute_view.h"

namespace game {

struct VONewRoleInfo;
struct VONewWeaponInfo;

// Calculates a hero's attributes for battles.
namespace RoleFormula {

// Returns the attributes that the hero's level gives, without stars and weapon.
VOAttributeInfo GetRoleBaseAttributeInfo(const VONewRoleInfo& role);
VOAttributeInfo GetWeaponAttributeInfo(const VONewWeaponInfo& weapon);
VOAttributeInfo GetRoleTotalAttributeInfo(const VONewRoleInfo& role); // includes stars and weapon

}

}
