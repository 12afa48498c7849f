#pragma once
#include "game/ui/game_form.h"

namespace game {

// A boss, an elite or a rush is coming. It plays once and goes; nobody can touch it.
class BossWarningForm : public GameForm {
public:
    static std::any Sample();

    static void PlayNormalEnemySound(); // one of two

private:
    void Opened() override;
};

struct BossShowFormData {
    std::function<void()> CallBack; // may be empty
    float CloseTime = 0;            // seconds of the game
};

// Keeps the place of a boss's own show: when its time is over, the battle form is back.
class BossShowForm : public GameForm {
private:
    void Opened() override;
    void OnPlayCallBack();
};

}
