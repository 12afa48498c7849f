#pragma once
#include "engine/gui/widget.h"
#include "game/core/engine_names.h"
#include "game/core/question.h"

#include <functional>
#include <string>

namespace game {

constexpr int PageOrder = 100000; // above all groups of forms

enum class Cover { White, Black }; // the page as it is; or dark, between two halves of a story

// A cover's picture goes or comes: "_CutTo" from 0, where it is whole, to 0.8, where nothing is left of it. Real
// time.
void WipeCover(Scope& scope, engine::Widget& picture, float from, float to, float seconds,
               std::function<void()> done);

// What the cover shows: where the player is.
inline const Question<std::string()> CoverPicture{"CoverPicture", "Start/chapter_1"};

// Covers the screen while a scene is changed, and takes every touch meanwhile.
class LoadingPageComponent {
public:
    Loading ShowLoadingPage(Cover cover); // done when nothing is seen below it
    // Uncovers the scene in so many seconds, once its models are loaded. Not shown: done at once.
    Loading CloseLoadingPage(float seconds);
    void HideLoadingPage(); // at once
    bool IsShown() const { return m_Panel && m_Panel->IsVisible(); }

private:
    void UpdateText();
    void Uncover(const engine::Answer& closed, float seconds);

    Ref<engine::Widget> m_Panel;
    static constexpr float m_Interval = 1; // seconds for the bar to fill
    float m_Timer = 0;
    int m_NowIndex = 0;
    std::string loadingStr;
    Scope m_Dots, m_Wipe, m_Bar;
};

}
