#pragma once
#include <vector>

namespace game {

// What the page of a hero's growth is opened with.
struct RoleEquipCultivateFormData {
    int InterfaceSource = 0; // 2: a look only
    int RoleId = 0;
    std::vector<int> RoleList; // to turn the pages through
    bool IsWeapon = false;     // begins with his weapon
};

}
