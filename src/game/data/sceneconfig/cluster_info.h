#pragma once
#include "engine/base/fields.h"
#include "game/core/enums/fighting.h"

#include <string>

namespace game {

struct SaveClusterInfo { // behaviour of a group of enemies; no scene configuration uses it
    std::string bornGroupObjectName;
    ClusterType clusterType = {};
    void Fields(engine::Archive& a) { a("bornGroupObjectName", bornGroupObjectName)("clusterType", clusterType); }
};

}
