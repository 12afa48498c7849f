#pragma once
#include "game/ui/game_form.h"

namespace game {

// The heroes of the player, behind the lobby's tab. A touch leads to where they grow.
class RoleForm : public GameForm {
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    int m_NowType = 0; // profession; 0: all
};

}
