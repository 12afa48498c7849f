#pragma once
#include "game/ui/game_form.h"

namespace game {

// The button of a teaching page. It is locked for some seconds, so that the player reads the page.
class BattleTeachingFormButton : public View {
public:
    using View::View;
    bool IsReady() const { return m_CdTime == 0; }

private:
    void Opened() override;
    void Update(float elapsed, float realElapsed) override;
    float m_CdTime = 0; // real seconds until it unlocks
    int m_Shown = -1;
};

// A page that explains something before a battle: merging, skills, a battle mode, or a new monster.
class BattleTeachingForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Update(float elapsed, float realElapsed) override;
    void OnBtnClick();
    void ShowMonsterTip(int monsterId);

    float m_TipTime = 0; // seconds until the monster's page can be closed
};

}
