#pragma once
#include "game/ui/game_form.h"

namespace game {

// Pauses the battle and its sounds while it is open.
class PauseForm : public GameForm {
public:
    static void CloseIfOpen(); // closes the pause form of any battle mode
    static void PauseGame(bool isPause);

private:
    void Bind() override;
    void OnOpened() override { PauseGame(true); }
};

}
