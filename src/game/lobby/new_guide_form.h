#pragma once
#include "game/lobby/new_guide_manager.h"
#include "game/ui/game_form.h"

#include <any>

namespace game {

// Shows one step of the guide above the page that it explains: a text from Daric, and a hand at the button to press.
// A hard step blocks all other buttons, but only while its own button can be pressed.
class NewGuideForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void Update(float elapsed, float realElapsed) override;
    void OnClosed() override;

    void UpdateUI();
    void WatchTarget();
    void ShowSettingsButton();
    bool CanTouch(Widget& target);
    void UpdateGuidePosition(const Widget& target);
    void CompleteGuide();

    const VONewGuideInfo& Guide() const { return Need<NewGuideFormData>().GuideInfo; }
    bool IsHard() const;
    Widget& Window() const { return At("window"); }

    float m_ShownSeconds = 0; // real seconds since the step appeared
    bool m_IsGuideComplete = false, m_HadTarget = false;
    Ref<Widget> m_WatchedButton; // the button whose click ends the step
    Scope m_WatchScope;
};

}
