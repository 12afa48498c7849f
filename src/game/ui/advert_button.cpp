#include "game/ui/advert_button.h"

#include "engine/gui/widget.h"
#include "game/core/adverts.h"

namespace game {

void ShowAdvertWay(engine::Widget& button, bool isAsked, bool takesTickets)
{
    const AdvertWay way = !isAsked                                  ? AdvertWay::NotAsked
                          : takesTickets && GetAdsTicketNum() > 0 ? AdvertWay::Ticket
                          : HasAdvert()                             ? AdvertWay::Video
                                                                    : AdvertWay::None;
    button.At("advert").SetPage(int(way));
    button.SetEnabled(way != AdvertWay::None);
}

}
