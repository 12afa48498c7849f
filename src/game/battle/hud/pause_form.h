#pragma once
#include "game/ui/game_form.h"

namespace game {

// Stops the battle, and its sounds, for as long as it is open.
class PauseForm : public GameForm {
public:
    static bool CloseOpen(); // that of any mode: by a key, or the battle was decided behind it. False: there is none
    static void PauseGame(bool isPause);

private:
    void Bind() override;
    void Opened() override { PauseGame(true); }
};

}
