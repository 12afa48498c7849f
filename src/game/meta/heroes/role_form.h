#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/game_form.h"

#include <vector>

namespace game {

// The player's heroes, behind the lobby's tab, and below them those who are missing. A touch leads to where they
// grow, or to where they are to be found.
class RoleForm : public GameForm {
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    void ShowRoles(const char* list, const std::vector<VONewRoleInfo>& roles, bool areOwned, float delay);
    int m_NowType = 0; // profession; 0: all
};

}
