#pragma once
#include "game/core/dialogs.h"
#include "game/ui/game_form.h"

namespace game {

// The one dialog that asks.
class CommonConfirmTipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
    void OnOpenComplete() override;
    void Answer(std::function<void()> action);
};

}
