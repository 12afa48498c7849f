#pragma once
#include "game/ui/game_form.h"

namespace game {

// Dots come after a text, one by one, and go again.
class UITextLoadingEffect : public View {
public:
    using View::View;
    std::string m_FixedString = "LOADING.", tweenString = "..";
    float Intervals = 1; // seconds

private:
    void Opened() override;
    void Update(float elapsed, float realElapsed) override;
    float m_PassTime = 0;
    size_t m_NowIndex = 0;
};

struct LoadingFormData {
    std::function<void()> OpenCompleteCallback; // nothing is seen below it now
};

struct CloseLoadingForm {
    float Seconds; // that the wipe takes
};

// The page between two scenes as a form, for whoever wants to cover others. CloseLoadingForm takes it away.
class LoadingForm : public GameForm {
public:
    static std::any Sample() { return LoadingFormData{}; }

private:
    void Bind() override;
    void Opened() override;
    Scope m_Wipe;
};

}
