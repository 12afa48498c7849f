#pragma once
#include "game/ui/game_form.h"

namespace game {

// Pauses the battle and shows a countdown, then calls the function that was passed to Open.
class BattleReadyForm : public GameForm {
public:
    using CallBack = std::function<void()>;
    static std::any Sample() { return CallBack(); }

private:
    void Bind() override;
    void OnOpened() override;
    void Recovery();
};

}
