#pragma once
#include "engine/gui/widget.h"
#include "game/core/engine_names.h"

#include <functional>

namespace game {

// Masks that cover the lobby for a short time.
class MenueReadyMaskComponent {
public:
    // Covers the lobby with dots, calls `func` after `waitTime` seconds, and uncovers it again; `func` opens a page
    // behind the dots. Touches go through the mask. A call does nothing while the mask of an earlier call is visible.
    void ShowMask(float waitTime, std::function<void()> func);
    // Covers the screen and blocks all touches for at most `waitTime` real seconds; 0: removes the mask. If ShowMask
    // is called meanwhile, this mask disappears after the `waitTime` of that call.
    void ShowStaticMask(float waitTime = 1000);
    void LoadingSwitch(bool enable); // shows or hides a wheel in the corner; the game continues

private:
    static engine::Widget& Make(const char* item);

    Ref<engine::Widget> m_Mask, m_StaticMask, m_Wheel;
    Scope m_Scope, m_StaticScope;
};

}
