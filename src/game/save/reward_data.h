#pragma once
#include "game/core/question.h"
#include "game/save/views/item_view.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace game {

// What the reward popup is opened with; every grant returns one. The rewards have been granted by then.
struct CommonGetRewardFormData {
    std::vector<VOUIItemInfo> OriginUIItemInfos;             // as drawn
    std::optional<std::vector<VOUIItemInfo>> NewUIItemInfos; // what each became; none: nothing was converted
    std::function<void()> CallBack = {};                     // when the popup closes
    std::string Title = {};                                  // none: "Yours now"
    enum { Plain, OffersDouble, OffersExtra };
    int PanelStatu = Plain;                                  // OffersExtra: one more from the box
    int ExtraNum = 0, ExtraTotal = 0;                        // how many more the box has today, and of how many
    std::function<VOUIItemInfo()> ExtraAction = {};          // draws one more
    std::string RewardSource;                                // of the grant, for adverts and reports
    float Delay = 0; // seconds until the popup opens, for an animation that comes first
};

// Gives the player these rewards; `source` is the text for reports. Answered by the backpack.
inline const Question<CommonGetRewardFormData(std::vector<VOUIItemInfo> rewards, std::string source)> Grant{"Grant"};

}
