#pragma once
#include "game/ui/window_form.h"

#include <any>

namespace game {

// Shows an item's description and how many the player owns.
class PropInfoForm : public WindowForm {
public:
    static std::any Sample();

private:
    void OnOpened() override;
    void Refresh() override;
    void CloseBtn() override;
};

}
