#pragma once
#include <string>

// Addresses of the pictures that are named after what they show.
namespace game::Pictures {

inline std::string Of(const char* before, int id, const char* after = "")
{
    return before + std::to_string(id) + after;
}

inline std::string RoleIcon(int roleId) { return Of("Icon_Role/icon_role_", roleId, "1"); }
inline std::string RoleImage(int roleId) { return Of("Icon_Role/img_role_", roleId, "1"); }
inline std::string RoleVertan(int roleId) { return Of("Vertan/vertan_role_", roleId, "1"); } // moves
inline std::string RoleFragment(int roleId) { return Of("Icon_Prop/icon_piece_role_", roleId); }
inline std::string WeaponFragment(int weaponId) { return Of("Icon_Prop/icon_piece_weapon_", weaponId, "1"); }
inline std::string Weapon(int weaponId, int star)
{
    return Of("Icon_Equip/icon_piece_weapon_", weaponId) + "_" + std::to_string(star);
}
inline std::string Monster(int monsterId) { return Of("Icon_Monster/icon_monster_", monsterId, "_01"); }
inline std::string Skill(int skillId) { return Of("Icon_Skill/icon_skill_", skillId); }
inline std::string Item(int itemId) { return Of("Icon_Prop/icon_item_", itemId); }
inline std::string Frame(int quality) { return Of("Icon_Common/bg_prop_", quality); }
inline std::string Star(int star) { return Of("Icon_Common/bg_xing_", star); }
inline std::string Profession(int profession) { return Of("CommonRes/c_icon_sx_", profession); }

}
