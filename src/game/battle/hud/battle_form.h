#pragma once
#include "game/ui/game_form.h"

namespace game {

class HeadBarsView;

// The form that is visible during a battle: bars, numbers, buttons and warnings.
class BattleForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    void Update(float elapsed, float realElapsed) override;
    void OnClosed() override;

    void OpenPause();
    void ShowStick();
    static bool IsSpeedUp(); // true: the game runs at the higher speed that the player's VIP level unlocks
    void ShowTestArea(bool isShown);

    HeadBarsView* m_Heads = nullptr;
    Widget* m_Stick = nullptr;
    int m_MonsterNumber = -1;
};

}
