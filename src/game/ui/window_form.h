#pragma once
#include "game/ui/game_form.h"

namespace game {

// A popup window. It opens with a short animation, and a touch outside closes it.
class WindowForm : public GameForm {
protected:
    virtual void CloseBtn() { Close(); }
    void OnInit() override;
    void OnOpen(const std::any& data) override;
};

}
