#pragma once
#include "game/save/views/attribute_view.h"

namespace game {

struct VONewRoleInfo;
struct VONewWeaponInfo;

// What a hero's growth amounts to in a fight.
namespace RoleFormula {

VOAttributeInfo GetRoleBaseAttributeInfo(const VONewRoleInfo& role); // of its level
VOAttributeInfo GetWeaponAttributeInfo(const VONewWeaponInfo& weapon);
VOAttributeInfo GetRoleTotalAttributeInfo(const VONewRoleInfo& role); // with its stars and its weapon

}

}
