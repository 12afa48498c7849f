#pragma once
#include "game/ui/game_form.h"

namespace game {

// A form that fades in. All that must keep clear of a camera at the screen's upper edge lies in its "Root".
class UGuiForm : public GameForm {
protected:
    float FadeTime = 0.2f;  // seconds; 0: it is there at once
    void Opened() override; // a derived class calls it
    virtual void OnFadeComplete() {}
};

}
