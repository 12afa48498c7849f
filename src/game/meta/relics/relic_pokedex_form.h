#pragma once
#include "game/ui/game_form.h"

namespace game {

class RelicPokedexItemPopupPanel;

// Every kind of relic, found or not, by its quality.
class RelicPokedexForm : public GameForm {
    void Bind() override;
    void Opened() override;
    void Refresh() override;
    RelicPokedexItemPopupPanel* m_RelicInfoPopup = nullptr;
    bool m_AreComing = false; // the first three groups, when the page opens
};

}
