#pragma once
#include "game/ui/game_form.h"

namespace game {

// Fades in when it opens and when a full-screen form above it closes. Its widget "Root" contains everything that the
// phone's front camera at the upper edge of the screen must not cover.
class UGuiForm : public GameForm {
protected:
    float FadeTime = 0.2f;    // duration of the fade in seconds; 0: fully visible at once
    void OnOpened() override; // derived classes that override it must call it
    void OnUpdate(float elapsed, float realElapsed) override;
    virtual void OnFadeComplete() {} // called after the fade at opening, not after later ones

private:
    void FadeIn(std::function<void()> done);
    int64_t m_LastFrame = 0;
};

}
