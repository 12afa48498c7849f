#pragma once
#include "engine/base/math.h"
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

struct VOPropCollectAnimInfo {
    VOUIItemInfo Prop;
    engine::Vec2 BeginPos; // the corner of its cell, in the form
};

struct PropCollectAnimEventArgs { // rewards that were given fly to their counters
    std::vector<VOPropCollectAnimInfo> FlyData;
};

}
