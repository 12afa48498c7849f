#include "game/core/adverts.h"

namespace game {

void WatchAdvert(const std::string& placement, const std::function<bool()>& isRewardLeft, AdvertAnswer answer,
                 AdvertTerms terms)
{
    if (!isRewardLeft()) return answer(Outcome::NotStarted);
    const auto advert = [=] {
        if (!ShowAds(answer, placement, terms.Mode, terms.Difficulty)) answer(Outcome::NotStarted);
    };
    const auto say = [answer](Outcome outcome) { return [=] { answer(outcome); }; };
    const bool hasTicket =
        terms.TakesTickets && GetAdsTicketNum() > 0 && !NeedsNoAdvert(terms.Mode, terms.Difficulty);
    if (!hasTicket || !OpenTicketFormOrJustUse(advert, say(Outcome::Done), say(Outcome::NotStarted))) advert();
}

}
