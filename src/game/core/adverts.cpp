/*
 * Settles a request for an advert reward in one of three ways: no reward left, a ticket, or the
 * advert itself.
 */
#include "game/core/adverts.h"

namespace game {

void WatchAdvert(const std::string& placement, const std::function<bool()>& hasReward, AdvertCallback callback,
                 AdvertTerms terms)
{
    if (!hasReward()) return callback(Outcome::NotStarted);
    // The lambdas hold copies of `callback` and the terms, because a ticket form can call them
    // after this function has returned.
    const auto advert = [=] {
        if (!ShowAds(callback, placement, terms.Mode, terms.Difficulty)) callback(Outcome::NotStarted);
    };
    const auto reportOutcome = [callback](Outcome outcome) { return [=] { callback(outcome); }; };
    const bool hasTicket =
        terms.AcceptsTickets && GetAdsTicketNum() > 0 && !NeedsNoAdvert(terms.Mode, terms.Difficulty);
    if (!hasTicket ||
        !OpenTicketFormOrJustUse(advert, reportOutcome(Outcome::Done), reportOutcome(Outcome::NotStarted)))
        advert();
}

}
