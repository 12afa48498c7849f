#pragma once
#include "game/ui/game_form.h"

namespace game {

// Shows floating messages. The form opens with the lobby and stays open. While a message is visible, new ones are
// ignored.
class TipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void OnOpened() override;
    bool ClearsTip() const override { return false; }
    void Play(const std::string& content);
};

}
