/*
 * Maps a hero and a kind of red dot to the node that stores it, for asking and for connecting a
 * marker. Both functions go through NodeOf, so they agree on the node.
 */
#include "game/meta/heroes/hero_dots.h"

#include "game/core/common_utility.h"
#include "game/core/engine_names.h"
#include "game/core/red_tags.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/save/views/role_view.h"
#include "game/ui/red_tag_markers.h"

#include <algorithm>

namespace game {

static int NodeOf(int roleId, RedTagTypeEnum kind)
{
    const auto& all = The<NewRoleManager>().GetAllRoleId();
    // The node depends on the hero's position in GetAllRoleId, not on the id: the third hero gives
    // 2. An unknown id gives the length of the list.
    const int index = int(std::find(all.begin(), all.end(), roleId) - all.begin());
    return CommonUtility::RoleId2RedTagId(index, int(kind));
}

bool GetHasRoleUp(RedTagTypeEnum check)
{
    const auto team = The<NewRoleManager>().GetAllInTeamRoleInfoList();
    return std::any_of(team.begin(), team.end(), [check](const VONewRoleInfo& hero) {
        return The<RedTags>().GetRedTag(NodeOf(hero.RoleId, check));
    });
}

void BindHeroDot(engine::Scope& scope, int roleId, RedTagTypeEnum kind, engine::Widget& marker)
{
    The<RedTagMarkers>().Bind(scope, NodeOf(roleId, kind), marker);
}

}
