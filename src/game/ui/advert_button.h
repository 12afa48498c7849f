#pragma once

namespace engine {
class Widget;
}

namespace game {

// How a button for an advert looks, everywhere: the AdvertSign or the AdvertWords named "advert" in it tells what it takes
// now. Without an advert and a ticket it is shut. AdsLoadedRefreshEvent says when to call this anew.
enum class AdvertWay { Video, None, Ticket, NotAsked };
void ShowAdvertWay(engine::Widget& button, bool isAsked = true, bool takesTickets = true);

}
