#include "game/core/adverts.h"

namespace game {

void WatchAdvert(const std::string& placement, AdvertAnswer answer, AdvertTerms terms)
{
    const auto advert = [=] {
        if (!ShowAds(answer, placement, terms.Mode, terms.Difficulty)) answer(Outcome::NotStarted);
    };
    const auto say = [answer](Outcome outcome) { return [=] { answer(outcome); }; };
    if (!terms.TakesTickets || GetAdsTicketNum() < 1 ||
        !OpenTicketFormOrJustUse(advert, say(Outcome::Done), say(Outcome::NotStarted)))
        advert();
}

}
