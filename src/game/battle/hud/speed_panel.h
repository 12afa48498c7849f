#pragma once
#include "game/ui/view.h"

namespace game {

// Shows the battle's speed. Each click selects the next of 1, 1.5 and 2, also for later battles.
class BattleFormSpeedUpPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void OnOpened() override;
    void Update(float elapsed, float realElapsed) override;
    int m_SpeedUpState = 0; // index of the speed that the player selected last
    float m_ShownSpeed = 0;
};

}
