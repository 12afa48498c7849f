#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/view.h"

namespace game {

// Shows the price of a hero's or weapon's next upgrade, and its button. Holding the button repeats the upgrade.
class RoleUpPanel : public View {
public:
    using View::View;
    void Show(const VONewRoleInfo& role, bool isWeapon);
    void ShowStars(); // opens the tab for stars
    void StopTouch() { StopRepeating(); }

private:
    void Bind() override;
    void Refresh() override;
    bool Upgrade();             // true: upgraded, and the player can upgrade again
    void ConfirmBreakThrough(); // asks for confirmation: shows the benefits and price of the breakthrough

    VONewRoleInfo m_Role;
    bool m_IsWeapon = false;
};

}
