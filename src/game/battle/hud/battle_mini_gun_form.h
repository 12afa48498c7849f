#pragma once
#include "game/ui/game_form.h"

namespace game {

// Explains how to turn the gun. Shown when the player does not touch the gun.
class BattleMiniGunForm : public GameForm {
public:
    void ShowGuide(bool visible) { Root().SetPage(visible ? 1 : 0); }
};

}
