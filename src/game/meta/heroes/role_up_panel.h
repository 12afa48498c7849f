#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/view.h"

namespace game {

// What the next step of a hero or of his weapon costs, and the button that takes it. Held down, it goes on.
class RoleUpPanel : public View {
public:
    using View::View;
    void Show(const VONewRoleInfo& role, bool isWeapon);
    void StopTouch() { StopHold(); }

private:
    void Bind() override;
    void Refresh() override;
    bool Up();              // true: it was taken, and another of its kind can follow
    void AskBreakThrough(); // what it will bring, and whether he is ready

    VONewRoleInfo m_Role;
    bool m_IsWeapon = false;
};

}
