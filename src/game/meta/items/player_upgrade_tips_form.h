#pragma once
#include "game/ui/game_form.h"

#include <any>

namespace game {

// Announces a new player level and the feature that it unlocks. The feature's icon flies to its button in the lobby.
// Then the page shows heroes that the level granted.
class PlayerUpgradeTipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void OnClosed() override;
    void CloseBtn();
    Ref<Widget> m_MenuBtn; // lobby button of the new feature; transparent until the feature's icon has flown to it
};

}
