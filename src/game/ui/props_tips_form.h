#pragma once
#include "game/ui/window_form.h"

#include <any>
#include <functional>

namespace game {

// Diamonds are short. It is opened with the way to more, a std::function<void()>.
class PropsTipsForm : public WindowForm {
public:
    static std::any Sample() { return std::function<void()>(); }

private:
    void Bind() override;
    void Refresh() override;
    void CloseBtn() override; // CancelBtn
    void OpenShop();
};

}
