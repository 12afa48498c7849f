#pragma once
#include "engine/gui/widget.h"
#include "game/core/engine_names.h"
#include "game/core/query.h"

#include <functional>
#include <string>

namespace game {

constexpr int LoadingPageOrder = 100000; // drawing order of the page: above all groups of forms

enum class Cover { White, Black }; // tint of the loading page; Black: a dark tint between two parts of a battle

// Shows or removes the picture of a cover step by step, in real time. `from` and `to`: 0: fully visible, 0.8:
// invisible.
void WipeCover(Scope& scope, engine::Widget& picture, float from, float to, float seconds,
               std::function<void()> done);

// Returns the name of the loading page's picture, which depends on the player's progress.
inline const Query<std::string()> CoverPicture{"CoverPicture", "Start/chapter_1"};

// Covers the screen while the scene changes, and blocks all touches.
class LoadingPageComponent {
public:
    Loading ShowLoadingPage(Cover cover); // finishes when the page covers the whole screen
    // Removes the cover within `seconds`, after the scene's models are loaded. If the screen is not covered, the
    // returned Loading is already done.
    Loading CloseLoadingPage(float seconds);
    void HideLoadingPage(); // removes the page at once, without animation
    bool IsShown() const { return m_Panel && m_Panel->IsVisible(); }

private:
    void UpdateText();
    void Uncover(const engine::LoadPromise& closed, float seconds);

    Ref<engine::Widget> m_Panel;
    static constexpr float m_Interval = 1; // seconds until the progress bar is full
    float m_Timer = 0;
    int m_NowIndex = 0;
    std::string loadingStr;
    Scope m_Dots, m_Wipe, m_Bar;
};

}
