#pragma once
#include "game/core/dialogs.h"
#include "game/ui/game_form.h"

namespace game {

// The game's standard dialog, with one or two buttons.
class CommonConfirmTipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Refresh() override;
    void OnOpenComplete() override;
    void CloseAndCall(std::function<void()> action);
};

}
