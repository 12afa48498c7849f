#pragma once
#include "game/core/feature.h"

#include <functional>

namespace game {

struct AdsTicketData { // functions for the ticket page, which calls exactly one of them, once
    std::function<void()> adsFunc, noAdsFunc, neither;
};

// Advert tickets are items that replace watching an advert. The game asks the player before it uses a ticket, unless
// the player's settings say "always".
class AdsTicketManager : public Feature {
public:
    void Init() override;
    int GetAdsTicketNum() const;
    bool UseAdsTicket(); // false: the player has no ticket
    void OpenTicketFormOrJustUse(AdsTicketData choices);
    void Buy(const AdsTicketData& choices); // uses a ticket and calls noAdsFunc; without a ticket calls `neither`
};

}
