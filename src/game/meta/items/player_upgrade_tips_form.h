#pragma once
#include "game/ui/game_form.h"

#include <any>

namespace game {

// A new level, and the feature that came with it. Heroes that it brought are shown afterwards.
class PlayerUpgradeTipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    void Closed() override;
};

}
