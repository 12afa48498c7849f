#pragma once
#include "game/ui/game_form.h"

namespace game {

// Over the supply box, when the camera looks at it: an advert opens it.
class AdsForm : public GameForm {
    void Bind() override;
    void Opened() override;
};

}
