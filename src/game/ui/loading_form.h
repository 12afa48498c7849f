#pragma once
#include "game/ui/game_form.h"

namespace game {

// Adds dots to a text one by one, then removes them and starts again.
class UITextLoadingEffect : public View {
public:
    using View::View;
    std::string m_FixedString = "LOADING.", tweenString = "..";
    float Intervals = 1; // seconds between two dots

private:
    void OnOpened() override;
    void Update(float elapsed, float realElapsed) override;
    float m_PassTime = 0;
    size_t m_NowIndex = 0;
};

struct LoadingFormData {
    std::function<void()> OpenCompleteCallback; // called when the form covers everything below it
};

struct CloseLoadingForm {
    float Seconds; // duration of the form's closing animation
};

// The page between two scenes as a form, for features that want to cover other forms. The event CloseLoadingForm
// removes it.
class LoadingForm : public GameForm {
public:
    static std::any Sample() { return LoadingFormData{}; }

private:
    void Bind() override;
    void OnOpened() override;
    Scope m_Wipe;
};

}
