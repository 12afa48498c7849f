#pragma once
#include "game/ui/game_form.h"

namespace game {

class RelicPokedexItemPopupPanel;

// Lists all relic types by quality, including those not found yet.
class RelicPokedexForm : public GameForm {
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    RelicPokedexItemPopupPanel* m_RelicInfoPopup = nullptr;
    bool m_PlaysOpening = false; // true: plays the opening animation of the first three groups
};

}
