#pragma once
#include "game/ui/game_form.h"

namespace game {

// The floating tip. It opens with the lobby and stays; a tip that shows is never replaced.
class TipsForm : public GameForm {
public:
    static std::any Sample();

private:
    void Bind() override;
    void Opened() override;
    bool ClearsTip() const override { return false; }
    void Play(const std::string& content);
};

}
