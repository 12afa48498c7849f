#pragma once
#include "game/ui/game_form.h"

namespace game {

// The page over the supply box while the camera shows it. Watching an advert opens the box.
class AdsForm : public GameForm {
    void Bind() override;
    void OnOpened() override;
};

}
