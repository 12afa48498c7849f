#pragma once
#include "game/ui/game_form.h"

namespace game {

// Shows floating messages. The form opens with the lobby and stays open. While a message is visible, new ones are
// ignored. A message disappears when another page opens or closes.
class TipsForm : public GameForm {
public:
    static std::any Sample();
    bool ClearsTip() const override { return false; }

private:
    void Bind() override;
    void OnOpened() override;
    void Play(const std::string& content);

    double m_StartTime = 0; // real seconds since the run began, when the current message appeared
};

}
