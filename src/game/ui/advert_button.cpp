#include "game/ui/advert_button.h"

#include "engine/gui/widget.h"

namespace game {

void ShowAdvertWay(engine::Widget& button, bool isAsked, const AdvertTerms& terms)
{
    const AdvertWay way = !isAsked                                      ? AdvertWay::NotAsked
                          : NeedsNoAdvert(terms.Mode, terms.Difficulty) ? AdvertWay::Free
                          : terms.TakesTickets && GetAdsTicketNum() > 0 ? AdvertWay::Ticket
                          : HasAdvert()                                 ? AdvertWay::Video
                                                                        : AdvertWay::None;
    button.At("advert").SetPage(int(way));
    button.SetEnabled(way != AdvertWay::None);
}

}
