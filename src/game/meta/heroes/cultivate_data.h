#pragma once
#include <vector>

namespace game {

// Data passed to Open for the hero's page.
struct RoleEquipCultivateFormData {
    int InterfaceSource = 0; // 0: the player can upgrade the hero; other values: view only
    int RoleId = 0;
    std::vector<int> RoleList; // heroes that the page can switch between
    bool IsWeapon = false;     // true: starts with the weapon tab
    bool IsStar = false;       // true: the page opens with the tab for stars
};

}
