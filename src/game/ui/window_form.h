#pragma once
#include "game/ui/game_form.h"

namespace game {

// A popup: a touch beside its window closes it, and the window pops in.
class WindowForm : public GameForm {
protected:
    virtual void CloseBtn() { Close(); }
    void OnInit() override;
    void OnOpen(const std::any& data) override;
};

}
