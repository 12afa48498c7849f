#pragma once
#include "game/core/query.h"
#include "game/save/views/item_view.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

// Data for opening the reward popup, returned by every grant. The player already has the rewards.
struct CommonGetRewardFormData {
    std::vector<VOUIItemInfo> OriginUIItemInfos; // rewards after opening boxes, before owned heroes become fragments
    // Entry i is what OriginUIItemInfos[i] became, such as fragments for an owned hero. nullopt: nothing has changed.
    std::optional<std::vector<VOUIItemInfo>> NewUIItemInfos;
    std::function<void()> CallBack = {}; // called when the popup closes
    std::string Title = {};              // title of the popup; empty: "Yours now"
    enum { Plain, OffersDouble, OffersExtra };
    int PanelStatu = Plain;                         // OffersExtra: the player can open the box once more
    int ExtraNum = 0, ExtraTotal = 0;               // extra rewards left today, and per day
    std::function<VOUIItemInfo()> ExtraAction = {}; // returns one more random reward
    std::string RewardSource;                       // reason for the rewards, sent with advert requests and reports
    float Delay = 0;                                // seconds before the popup opens, to finish an animation
};

// Gives these rewards to the player. `source` is the reason named in reports. The ItemManager handles this query.
inline const Query<CommonGetRewardFormData(std::vector<VOUIItemInfo> rewards, std::string source)> Grant{"Grant"};

}
