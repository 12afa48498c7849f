#pragma once
#include "game/core/enums/modes.h"
#include "game/core/query.h"

#include <functional>
#include <string>

// Functions for adverts and advert tickets. The SDK part of the game implements them.
namespace game {

struct AdsLoadedRefreshEvent { // a rewarded video has become available or unavailable
    bool isLoaded = false;
};

// The result of an advert, a payment or another request to the platform, reported exactly once per request. Players
// get rewards and goods only for Done.
enum class Outcome { Done, Failed, NotStarted };
using AdvertCallback = std::function<void(Outcome)>;

struct AdvertTerms {
    BattleModeEnum Mode = BattleModeEnum::CHAPTER;
    int Difficulty = -1;        // difficulty of the battle that the advert belongs to; privileges can depend on it
    bool AcceptsTickets = true; // true: the player can use a ticket instead of the advert
};
// Lets the player watch an advert for the reward `placement`, or use an advert ticket, which also counts as Done.
// Calls `hasReward` first. If it returns false, there is no reward left: no advert is offered, and the outcome is
// NotStarted.
void WatchAdvert(const std::string& placement, const std::function<bool()>& hasReward, AdvertCallback callback,
                 AdvertTerms terms = {});

// True: the device has a network connection. Always true on desktops, where adverts need no network.
inline const Query<bool()> HasNetwork{"HasNetwork", true};
// True: the player has a privilege that gives the rewards of adverts without an advert or ticket.
inline const Query<bool(BattleModeEnum mode, int difficulty)> NeedsNoAdvert{"NeedsNoAdvert", false};
// True: a video is loaded, or this player needs no adverts. Advert tickets are not considered.
inline const Query<bool()> HasAdvert{"HasAdvert", false};
// Shows an advert. Features call WatchAdvert instead. False: no advert service exists.
inline const Query<bool(AdvertCallback callback, std::string placement, BattleModeEnum mode, int difficulty)> ShowAds{
    "ShowAds", false};

inline const Query<int()> GetAdsTicketNum{"GetAdsTicketNum", 0};
// Uses a ticket and calls `ticket`, or first asks the player, who can also choose `advert` or `neither`. Calls
// exactly one of the three functions, once. False: no feature implements this query.
inline const Query<bool(std::function<void()> advert, std::function<void()> ticket, std::function<void()> neither)>
    OpenTicketFormOrJustUse{"OpenTicketFormOrJustUse", false};

}
