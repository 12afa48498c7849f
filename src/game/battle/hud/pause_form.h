#pragma once
#include "game/ui/game_form.h"

namespace game {

// Stops the battle, and its sounds, for as long as it is open.
class PauseForm : public GameForm {
public:
    static void CloseOpen(); // by a key, or the battle was decided behind it

private:
    void Bind() override;
    void Opened() override { PauseGame(true); }
    static void PauseGame(bool isPause);
};

}
