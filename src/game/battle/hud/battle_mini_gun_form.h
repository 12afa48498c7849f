#pragma once
#include "game/ui/game_form.h"

namespace game {

// How the gun is turned, for a player who does not touch it.
class BattleMiniGunForm : public GameForm {
public:
    void ShowGuide(bool visible) { Root().SetPage(visible ? 1 : 0); }
};

}
