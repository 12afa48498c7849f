#pragma once
#include "engine/base/fields.h"
#include "game/core/enums/fighting.h"

#include <string>

namespace game {

struct SaveClusterInfo { // behaviour of the group spawned there; not used in any scene configuration
    std::string bornGroupObjectName;
    ClusterType clusterType = {};
    void Fields(engine::Archive& a) { a("bornGroupObjectName", bornGroupObjectName)("clusterType", clusterType); }
};

}
