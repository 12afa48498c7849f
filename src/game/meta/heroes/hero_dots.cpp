#include "game/meta/heroes/hero_dots.h"

#include "game/core/common_utility.h"
#include "game/core/names.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/ui/red_tag_markers.h"

#include <algorithm>

namespace game {

void BindHeroDot(engine::Scope& scope, int roleId, RedTagTypeEnum kind, engine::Widget& marker)
{
    const auto& all = The<NewRoleManager>().GetAllRoleId();
    const int place = int(std::find(all.begin(), all.end(), roleId) - all.begin());
    The<RedTagMarkers>().Bind(scope, CommonUtility::RoleId2RedTagId(place, int(kind)), marker);
}

}
