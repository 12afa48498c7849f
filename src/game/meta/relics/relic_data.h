#pragma once
#include "game/save/views/relic_view.h"

// Data passed to Open for the relic pages.
namespace game {

struct RelicWearFormData {
    int SelectRoleId = 0;
    std::vector<VORelicRoleInfo> RoleIdList; // heroes that the page can switch between
};

struct RelicTalentInfoData {
    int RoleId = 0;
    RelicTalentTypeEnum TalentType = {};
};

}
