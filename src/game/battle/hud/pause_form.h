#pragma once
#include "game/ui/game_form.h"

namespace game {

// Pauses the battle and its sounds while it is open.
class PauseForm : public GameForm {
public:
    static bool CloseIfOpen(); // closes the pause form of any battle mode; false: no such form is open
    static void PauseGame(bool isPause);

private:
    void Bind() override;
    void Opened() override { PauseGame(true); }
};

}
