#pragma once
#include "game/save/views/relic_view.h"

// What the forms of relics are opened with.
namespace game {

struct RelicWearFormData {
    int SelectRoleId = 0;
    std::vector<VORelicRoleInfo> RoleIdList; // to change between
};

struct RelicTalentInfoData {
    int RoleId = 0;
    RelicTalentTypeEnum TalentType = {};
};

}
