#pragma once
#include "game/ui/window_form.h"

#include <any>
#include <functional>

namespace game {

// Tells the player that there are not enough diamonds. The form's data is a std::function<void()> that leads to the
// shop.
class PropsTipsForm : public WindowForm {
public:
    static std::any Sample() { return std::function<void()>(); }

private:
    void Bind() override;
    void Refresh() override;
    void CloseBtn() override; // the cancel button also calls this
    void OpenShop();
};

}
