#pragma once
#include "engine/gui/widget.h"
#include "game/core/engine_names.h"

#include <string>
#include <vector>

namespace game {

// Covers the screen from program start until the lobby or the first battle is ready, for at least one second.
class LaunchPageComponent {
public:
    void ShowLaunchPage();
    void HideLaunchPage();
    bool IsShown() const { return m_Panel && m_Panel->IsVisible(); }

    // Reports that the game cannot start. With a window, the player can try again or quit. Without a window, the
    // program prints the message and ends with an exit code other than 0.
    void Fail(const std::vector<std::string>& reasons);

private:
    void TryHide();

    Ref<engine::Widget> m_Panel;
    static constexpr float m_Interval = 1; // seconds until the progress bar is full
    float m_Timer = 0;
    bool m_LoadOv = false, m_LoadOv2 = false; // progress bar is full; HideLaunchPage was called
    Scope m_Scope;
};

}
