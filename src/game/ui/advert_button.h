#pragma once
#include "game/core/adverts.h"

namespace engine {
class Widget;
}

namespace game {

enum class AdvertState { Video, None, Ticket, NotOffered, Free };
// Shows on a button how the player can get its reward now: by a video, by an advert ticket, or free of charge. The
// button must contain an AdvertSign, AdvertCall or AdvertWords with the name "advert". If there is neither an advert
// nor a ticket, the button is disabled. Call this function again after each AdsLoadedRefreshEvent.
void ShowAdvertState(engine::Widget& button, bool isOffered, const AdvertTerms& terms = {});

}
