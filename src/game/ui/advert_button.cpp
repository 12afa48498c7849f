/*
 * Chooses one state for a reward button, first match first, so a free reward hides the player's
 * tickets.
 */
#include "game/ui/advert_button.h"

#include "engine/gui/widget.h"

namespace game {

void ShowAdvertState(engine::Widget& button, bool isOffered, const AdvertTerms& terms)
{
    const AdvertState state = !isOffered                                      ? AdvertState::NotOffered
                              : NeedsNoAdvert(terms.Mode, terms.Difficulty)   ? AdvertState::Free
                              : terms.AcceptsTickets && GetAdsTicketNum() > 0 ? AdvertState::Ticket
                              : HasAdvert()                                   ? AdvertState::Video
                                                                              : AdvertState::None;
    // The enum value is the page number, so AdvertState must keep the order of the pages: Ticket
    // is page 2.
    button.At("advert").SetPage(int(state));
    // NotOffered also leaves the button enabled.
    button.SetEnabled(state != AdvertState::None);
}

}
