#pragma once
#include "game/ui/game_form.h"

namespace game {

// A boss, an elite or a rush is coming. It plays once and goes; nobody can touch it.
class BossWarningForm : public GameForm {
public:
    static std::any Sample();

private:
    void Opened() override;
};

}
