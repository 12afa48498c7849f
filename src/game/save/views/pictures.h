/*
 * Builds picture paths by joining a fixed prefix, a number and an optional suffix, and hands back
 * the text held by engine::Name. The one-line helpers differ only in the strings they pass to
 * Address; Weapon formats its own pattern because it needs two numbers. Nothing here checks that
 * the id or the picture exists, so a wrong id still gives a well-formed path.
 */
#pragma once
#include "engine/base/name.h"
#include "engine/base/text.h"

// Addresses of pictures whose names contain an id. Each address is created once and is valid until the game exits.
namespace game::Pictures {

inline const std::string& Address(const char* prefix, int id, const char* suffix = "")
{
    return engine::Name(engine::FormatWithoutCopy("{0}{1}{2}", prefix, id, suffix)).Text();
}

// The suffix follows the id with no separator: hero 12 gives "Icon_Role/icon_role_121".
inline const std::string& RoleIcon(int roleId) { return Address("Icon_Role/icon_role_", roleId, "1"); }
inline const std::string& RoleImage(int roleId) { return Address("Icon_Role/img_role_", roleId, "1"); }
// Animated picture of the hero.
inline const std::string& RoleVertan(int roleId) { return Address("Vertan/vertan_role_", roleId, "1"); }
inline const std::string& RoleFragment(int roleId) { return Address("Icon_Prop/icon_piece_role_", roleId); }
inline const std::string& WeaponFragment(int weaponId)
{
    return Address("Icon_Prop/icon_piece_weapon_", weaponId, "1");
}
// Each star has its own picture: weapon 12 with 3 stars gives "Icon_Equip/icon_piece_weapon_12_3".
inline const std::string& Weapon(int weaponId, int star)
{
    return engine::Name(engine::FormatWithoutCopy("Icon_Equip/icon_piece_weapon_{0}_{1}", weaponId, star)).Text();
}
inline const std::string& Monster(int monsterId) { return Address("Icon_Monster/icon_monster_", monsterId, "_01"); }
inline const std::string& Skill(int skillId) { return Address("Icon_Skill/icon_skill_", skillId); }
inline const std::string& Chip(int icon) { return Address("Icon_Skill/chip_", icon); }
inline const std::string& Item(int itemId) { return Address("Icon_Prop/icon_item_", itemId); }
inline const std::string& Frame(int quality) { return Address("Icon_Common/bg_prop_", quality); }
inline const std::string& Star(int star) { return Address("Icon_Common/bg_xing_", star); }
inline const std::string& Profession(int profession) { return Address("CommonRes/c_icon_sx_", profession); }

}
