#pragma once
#include "game/core/feature.h"

#include <functional>

namespace game {

struct AdsTicketData { // with which the ticket's page is opened: one of them is called, once
    std::function<void()> adsFunc, noAdsFunc, neither;
};

// A film ticket, an item in the bag, brings what an advert would. The player is asked, unless his settings say that
// he always uses one.
class AdsTicketManager : public Feature {
public:
    void Init() override;
    int GetAdsTicketNum() const;
    bool UseAdsTicket(); // false: there is none
    void OpenTicketFormOrJustUse(AdsTicketData ways);
    void Buy(const AdsTicketData& ways); // what an advert would bring, for a ticket; without one: neither
};

}
