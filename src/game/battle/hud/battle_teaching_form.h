#pragma once
#include "game/ui/game_form.h"

namespace game {

// The button of a teaching page. It is locked for some seconds when the page is shown for the first time, so that the
// player reads it.
class BattleTeachingFormButton : public View {
public:
    using View::View;
    bool IsReady() const { return m_ShownSeconds == 0; }

private:
    void OnOpened() override;
    void Update(float elapsed, float realElapsed) override;
    double m_UnlockTime = 0; // value of Clock::WallTime() at which the button unlocks; 0: not shown yet
    int m_ShownSeconds = -1; // seconds left that the button shows
};

// A page that explains something before a battle: merging, skills, a battle mode, or a new monster.
class BattleTeachingForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void Update(float elapsed, float realElapsed) override;
    void OnBtnClick();
    void ShowMonsterTip(int monsterId);

    double m_UnlockTime = 0; // wall time at which the monster's page can be closed
};

}
