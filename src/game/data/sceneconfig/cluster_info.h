#pragma once
#include "engine/base/fields.h"
#include "game/core/enums/fighting.h"

#include <string>

namespace game {

struct SaveClusterInfo { // how the group born there behaves; no scene configuration holds one
    std::string bornGroupObjectName;
    ClusterType clusterType = {};
    void Fields(engine::Archive& a) { a("bornGroupObjectName", bornGroupObjectName)("clusterType", clusterType); }
};

}
