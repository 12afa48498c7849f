#pragma once
#include "game/ui/game_form.h"

namespace game {

// A banner that announces a boss, an elite or a rush of zombies. It closes by itself and does not react to touches.
class BossWarningForm : public GameForm {
public:
    static std::any Sample();

    static void PlayNormalEnemySound(); // plays one of two zombie groans at random

private:
    void OnOpened() override;
};

struct BossShowFormData {
    std::function<void()> CallBack; // called when the form closes; may be empty
    float CloseTime = 0;            // game time in seconds until the form closes
};

// An empty form that is open during a boss's entrance. Then it closes and shows the battle form again.
class BossShowForm : public GameForm {
private:
    void OnOpened() override;
    void OnPlayCallBack();
};

}
