#pragma once
#include "game/meta/heroes/role_up_panel.h"

namespace game {

// A hero's weapon: how it looks, what it adds to him, and its next step.
class RoleArmsPanel : public View {
public:
    using View::View;
    void Show(const VONewRoleInfo& role, const VONewRoleInfo* before); // numbers run up from those before
    void StopTouch() { m_Up->StopTouch(); }

private:
    void Bind() override;
    RoleUpPanel* m_Up = nullptr;
    VONewWeaponInfo m_Weapon;
    int m_RoleId = 0;
};

}
