#pragma once
#include "game/ui/game_form.h"

#include <any>

namespace game {

// A new level, and the feature that came with it. Its icon flies to its tab in the lobby. Heroes that the level
// brought are shown afterwards.
class PlayerUpgradeTipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Closed() override;
    void CloseBtn();
    Ref<Widget> m_MenuBtn; // unseen until its icon has arrived
};

}
