#pragma once
#include "game/save/views/role_view.h"
#include "game/ui/game_form.h"

#include <vector>

namespace game {

// The hero page of the lobby: lists the owned heroes and below them the missing ones. A click opens the hero's page.
class RoleForm : public GameForm {
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void ShowRoles(const char* list, const std::vector<VONewRoleInfo>& roles, bool areOwned, float delay);
    int m_NowType = 0; // profession of the listed heroes; 0: all heroes
};

}
