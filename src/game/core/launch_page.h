#pragma once
#include "engine/gui/widget.h"
#include "game/core/engine_names.h"

#include <string>
#include <vector>

namespace game {

// Lies over everything from the start until the lobby, or the first battle, stands; at least a second.
class LaunchPageComponent {
public:
    void ShowLaunchPage();
    void HideLaunchPage();
    bool IsShown() const { return m_Panel && m_Panel->IsVisible(); }

    // The start cannot go on. With a window the player may begin anew or quit; without one the run ends with the
    // message and an exit code other than 0.
    void Fail(const std::vector<std::string>& reasons);

private:
    void TryHide();

    Ref<engine::Widget> m_Panel;
    static constexpr float m_Interval = 1; // seconds
    float m_Timer = 0;
    bool m_LoadOv = false, m_LoadOv2 = false; // the bar has run out; hiding was asked for
    Scope m_Scope;
};

}
