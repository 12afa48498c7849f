#pragma once
#include "game/ui/game_form.h"

namespace game {

// Shows what the team earned since the player last collected it. A quick patrol grants the earnings of two hours at
// once.
class OffLineRewardForm : public GameForm {
    void Bind() override;
    void Refresh() override;
    void RefreshTime();
    int m_Minutes = 0; // minutes of earnings that the list shows
};

}
