#pragma once
#include "engine/base/math.h"
#include "game/save/views/item_view.h"

#include <vector>

namespace game {

struct VOPropCollectAnimInfo {
    VOUIItemInfo Prop;
    engine::Vec2 BeginPos; // upper left corner of the reward's cell, relative to the form
};

struct PropCollectAnimEventArgs { // shows rewards that fly to their counters
    std::vector<VOPropCollectAnimInfo> FlyData;
};

}
