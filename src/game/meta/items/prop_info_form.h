#pragma once
#include "game/ui/window_form.h"

#include <any>

namespace game {

// What an item is, and how many the player has.
class PropInfoForm : public WindowForm {
public:
    static std::any Sample();

private:
    void Opened() override;
    void Refresh() override;
    void CloseBtn() override;
};

}
