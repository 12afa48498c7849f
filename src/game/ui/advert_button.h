#pragma once
#include "game/core/adverts.h"

namespace engine {
class Widget;
}

namespace game {

// Shows on a button what it takes now, in the AdvertSign, AdvertCall or AdvertWords named "advert" in it. Disables
// the button while there is neither an advert nor a ticket. Call it again after each AdsLoadedRefreshEvent.
enum class AdvertWay { Video, None, Ticket, NotAsked, Free };
void ShowAdvertWay(engine::Widget& button, bool isAsked, const AdvertTerms& terms = {});

}
