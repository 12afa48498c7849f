#pragma once
#include "game/core/enums/battles.h"
#include "game/core/question.h"

#include <functional>
#include <string>

// What features ask of adverts and film tickets; the platform's side answers.
namespace game {

struct AdsLoadedRefreshEvent { // a rewarded video can be offered now, or no more
    bool isLoaded = false;
};

inline const Question<bool()> HasNetwork{"HasNetwork", true}; // the phone knows; the desktop's stand-in needs none
inline const Question<bool()> HasRewardedVideo{"HasRewardedVideo", false};
// `result` says whether the reward was earned. It is never called when no advert began: then the answer is false.
inline const Question<bool(std::function<void(bool isEarned)> result, std::string placement, BattleModeEnum mode,
                           int difficulty)>
    ShowAds{"ShowAds", false};

inline const Question<int()> GetAdsTicketNum{"GetAdsTicketNum", 0};
// Spends a ticket and calls `ticket`; or asks the player first, who may prefer `advert`.
inline const Question<bool(std::function<void()> advert, std::function<void()> ticket)> OpenTicketFormOrJustUse{
    "OpenTicketFormOrJustUse", false};

}
