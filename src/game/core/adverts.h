#pragma once
#include "game/core/enums/modes.h"
#include "game/core/question.h"

#include <functional>
#include <string>

// Functions for adverts and advert tickets. The SDK part of the game implements them.
namespace game {

struct AdsLoadedRefreshEvent { // a rewarded video has become available or unavailable
    bool isLoaded = false;
};

// The result of an advert, reported exactly once per request. Players get rewards and goods only for Done.
enum class Outcome { Done, Failed, NotStarted };
using AdvertAnswer = std::function<void(Outcome)>;

struct AdvertTerms {
    BattleModeEnum Mode = BattleModeEnum::CHAPTER;
    int Difficulty = -1;      // difficulty of the battle that the advert belongs to; privileges can depend on it
    bool TakesTickets = true; // true: the player can use a ticket instead of the advert
};
// Lets the player watch an advert for the reward `placement`, or use an advert ticket, which also counts as Done.
// Calls `isRewardLeft` first. If it returns false, there is no reward left: no advert is offered, and the answer is
// NotStarted.
void WatchAdvert(const std::string& placement, const std::function<bool()>& isRewardLeft, AdvertAnswer answer,
                 AdvertTerms terms = {});

// True: the device has a network connection. Always true on desktops, where adverts need no network.
inline const Question<bool()> HasNetwork{"HasNetwork", true};
// True: the player has a privilege that gives the rewards of adverts without an advert or ticket.
inline const Question<bool(BattleModeEnum mode, int difficulty)> NeedsNoAdvert{"NeedsNoAdvert", false};
// True: a video is loaded, or this player needs no adverts. Advert tickets are not considered.
inline const Question<bool()> HasAdvert{"HasAdvert", false};
// Shows an advert. Features call WatchAdvert instead. False: no advert service exists.
inline const Question<bool(AdvertAnswer answer, std::string placement, BattleModeEnum mode, int difficulty)> ShowAds{
    "ShowAds", false};

inline const Question<int()> GetAdsTicketNum{"GetAdsTicketNum", 0};
// Uses a ticket and calls `ticket`, or first asks the player, who can also choose `advert` or `neither`. Calls
// exactly one of the three functions, once. False: no feature implements this question.
inline const Question<bool(std::function<void()> advert, std::function<void()> ticket, std::function<void()> neither)>
    OpenTicketFormOrJustUse{"OpenTicketFormOrJustUse", false};

}
