#pragma once
#include "game/core/enums/modes.h"
#include "game/core/question.h"

#include <functional>
#include <string>

// What features ask of adverts and film tickets; the platform's side answers.
namespace game {

struct AdsLoadedRefreshEvent { // a rewarded video can be offered now, or no more
    bool isLoaded = false;
};

// Each request is answered exactly once. Rewards and goods are given on Done only.
enum class Outcome { Done, Failed, NotStarted };
using AdvertAnswer = std::function<void(Outcome)>;

struct AdvertTerms {
    BattleModeEnum Mode = BattleModeEnum::CHAPTER;
    int Difficulty = -1;      // of the battle that it belongs to; some players need not watch any there
    bool TakesTickets = true; // a film ticket serves as well
};
// Lets the player watch an advert for what `placement` names, or spend a film ticket, which is Done. `isOfUse` is
// called first. False: there is nothing to earn any more, so neither is offered, and the answer is NotStarted.
void WatchAdvert(const std::string& placement, const std::function<bool()>& isOfUse, AdvertAnswer answer,
                 AdvertTerms terms = {});

inline const Question<bool()> HasNetwork{"HasNetwork", true}; // the phone knows; the desktop's stand-in needs none
// True: the player gets without an advert what others watch one for, and needs no ticket either.
inline const Question<bool(BattleModeEnum mode, int difficulty)> NeedsNoAdvert{"NeedsNoAdvert", false};
// A video is ready, or this player need not watch any. Tickets are counted apart.
inline const Question<bool()> HasAdvert{"HasAdvert", false};
// The advert alone; features call WatchAdvert. False: there is nobody to answer.
inline const Question<bool(AdvertAnswer answer, std::string placement, BattleModeEnum mode, int difficulty)> ShowAds{
    "ShowAds", false};

inline const Question<int()> GetAdsTicketNum{"GetAdsTicketNum", 0};
// Spends a ticket and calls `ticket`; or asks the player first, who may prefer `advert`, or `neither`. One of them is
// called, once. False: there is nobody to ask.
inline const Question<bool(std::function<void()> advert, std::function<void()> ticket, std::function<void()> neither)>
    OpenTicketFormOrJustUse{"OpenTicketFormOrJustUse", false};

}
