#pragma once
#include "engine/gui/widget.h"
#include "game/core/names.h"

#include <functional>

namespace game {

// Dots close over the lobby, and what was opened meanwhile comes out from under them. Touches go through.
class MenueReadyMaskComponent {
public:
    // `func` runs once all is covered and `waitTime` has passed. While a mask is under way the call is dropped.
    void ShowMask(float waitTime, std::function<void()> func);

private:
    Ref<engine::Widget> m_Mask;
    Scope m_Scope;
};

}
