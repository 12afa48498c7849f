#pragma once
#include "engine/gui/widget.h"
#include "game/core/engine_names.h"

#include <functional>

namespace game {

// What lies over the lobby for a moment.
class MenueReadyMaskComponent {
public:
    // Dots close over the lobby, and what was opened meanwhile comes out from under them. Touches go through. `func`
    // runs once all is covered and `waitTime` has passed. While a mask is under way the call is dropped.
    void ShowMask(float waitTime, std::function<void()> func);
    // Covers everything and takes all touches: for so many real seconds at most, 0 takes it away. Both masks share
    // one wait: whoever starts the other one says how long this one still lasts.
    void ShowStaticMask(float waitTime = 1000);
    void LoadingSwitch(bool enable); // a wheel in the corner, under which all goes on

private:
    static engine::Widget& Make(const char* item);

    Ref<engine::Widget> m_Mask, m_StaticMask, m_Wheel;
    Scope m_Scope, m_StaticScope;
};

}
