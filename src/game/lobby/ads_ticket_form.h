#pragma once
#include "game/lobby/ads_ticket_manager.h"
#include "game/ui/game_form.h"

#include <any>

namespace game {

// Asks whether the player wants to watch an advert or to use a ticket that replaces it.
class AdsTicketForm : public GameForm {
public:
    static std::any Sample() { return AdsTicketData{}; }

private:
    void Bind() override;
    void OnOpened() override;
    void Refresh() override;
    void OnClosed() override;
    void Choose(bool isTicket);
    std::function<void()> m_Chosen; // the player's choice, called when the page has closed
};

}
