#pragma once
#include "game/ui/game_form.h"

namespace game {

class HeadsView;

// All that is shown over a running battle.
class BattleForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Update(float elapsed, float realElapsed) override;
    void Closed() override;

    void OpenPause();
    void ShowStick();
    static bool IsSpeedUp(); // at the speed of the player's VIP level
    void ShowTestArea(bool isShown);

    HeadsView* m_Heads = nullptr;
    Widget* m_Stick = nullptr;
    int m_MonsterNumber = -1;
};

}
