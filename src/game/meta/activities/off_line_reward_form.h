#pragma once
#include "game/ui/game_form.h"

namespace game {

// What the team earned while nobody played, and a quick patrol that earns two hours of it at once.
class OffLineRewardForm : public GameForm {
    void Bind() override;
    void Refresh() override;
    void RefreshTime();
    int m_Minutes = 0; // whose reward is shown
};

}
