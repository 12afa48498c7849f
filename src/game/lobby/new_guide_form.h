#pragma once
#include "game/lobby/new_guide_manager.h"
#include "game/ui/game_form.h"

#include <any>

namespace game {

// One step of the guide over whatever page it is about: Daric says a word, a hand shows what to press. Where he
// insists, nothing else can be pressed; but never while that itself cannot be.
class NewGuideForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Update(float elapsed, float realElapsed) override;
    void Closed() override;

    void UpdateUI();
    void WatchTarget();
    void LeaveSettingsOpen();
    bool IsWithinReach(Widget& target);
    void UpdateGuidePosition(const Widget& target);
    void CompleteGuide();

    const VONewGuideInfo& Guide() const { return Need<NewGuideFormData>().GuideInfo; }
    bool IsHard() const;
    Widget& Window() const { return At("window"); }

    float m_Shown = 0; // seconds, real
    bool m_IsGuideComplete = false, m_HadTarget = false;
    Ref<Widget> m_Watched; // a click on it ends the step
    Scope m_Watching;
};

}
