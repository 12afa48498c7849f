#include "game/ui/advert_button.h"

#include "engine/gui/widget.h"

namespace game {

void ShowAdvertState(engine::Widget& button, bool isAsked, const AdvertTerms& terms)
{
    const AdvertState state = !isAsked                                        ? AdvertState::NotAsked
                              : NeedsNoAdvert(terms.Mode, terms.Difficulty)   ? AdvertState::Free
                              : terms.AcceptsTickets && GetAdsTicketNum() > 0 ? AdvertState::Ticket
                              : HasAdvert()                                   ? AdvertState::Video
                                                                              : AdvertState::None;
    button.At("advert").SetPage(int(state));
    button.SetEnabled(state != AdvertState::None);
}

}
