#pragma once
#include "engine/base/fields.h"

namespace game {

// State of the supply box on the chapter map, which is opened by watching an advert.
struct AdsRewardSave {
    engine::DateTime AdBoxRefresh;     // earliest time of the next box today
    int AdBoxTime = 0;                 // number of supply boxes left today, not a time
    engine::DateTime AdBoxTimeRefresh; // start of the next day, when AdBoxTime is reset
    bool IsRefreshBox = false;         // true: a box is on the map
    void Fields(engine::Archive& a)
    {
        a("AdBoxRefresh", AdBoxRefresh)("AdBoxTime", AdBoxTime)("AdBoxTimeRefresh", AdBoxTimeRefresh);
        a("IsRefreshBox", IsRefreshBox);
    }
};

}
