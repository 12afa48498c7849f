#pragma once
#include "game/ui/game_form.h"

namespace game {

// Counts down over the halted battle, then gives it back to the mode that opened it with a call.
class BattleReadyForm : public GameForm {
public:
    using CallBack = std::function<void()>;
    static std::any Sample() { return CallBack(); }

private:
    void Bind() override;
    void Opened() override;
    void Recovery();
};

}
