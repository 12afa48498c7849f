#pragma once
#include "game/ui/view.h"

namespace game {

// 1, 1.5 or 2 times as fast; kept for the next battle.
class BattleFormSpeedUpPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override;
    void Apply(float multiple);
    int m_SpeedUpState = 0;
};

}
