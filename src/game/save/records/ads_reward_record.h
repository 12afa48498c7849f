#pragma once
#include "engine/base/fields.h"

namespace game {

struct AdsRewardSave { // of the supply box on the chapter's map
    engine::DateTime AdBoxRefresh; // the next one of the day comes then at the earliest
    int AdBoxTime = 0;             // how many still come today
    engine::DateTime AdBoxTimeRefresh;
    bool IsRefreshBox = false; // one is out
    void Fields(engine::Archive& a)
    {
        a("AdBoxRefresh", AdBoxRefresh)("AdBoxTime", AdBoxTime)("AdBoxTimeRefresh", AdBoxTimeRefresh);
        a("IsRefreshBox", IsRefreshBox);
    }
};

}
