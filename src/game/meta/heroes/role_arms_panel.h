#pragma once
#include "game/meta/heroes/role_up_panel.h"

namespace game {

// Shows a hero's weapon, its attributes and the next upgrade.
class RoleArmsPanel : public View {
public:
    using View::View;
    // `before`: the hero before the upgrade, from whose values the numbers count up; null: no animation.
    void Show(const VONewRoleInfo& role, const VONewRoleInfo* before);
    void ShowStars() { m_UpgradePanel->ShowStars(); }
    void StopTouch() { m_UpgradePanel->StopTouch(); }

private:
    void Bind() override;
    RoleUpPanel* m_UpgradePanel = nullptr;
    VONewWeaponInfo m_Weapon;
    int m_RoleId = 0;
};

}
