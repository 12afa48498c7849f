/*
 * Fills a list cell with one hero and reports clicks on it. Bind connects the click a single time,
 * and Show stores the current id in m_RoleId, so a cell can be reused for another hero without
 * binding again. The owner has to set OnPick before the first click.
 */
#include "game/meta/heroes/hero_cell.h"

#include "game/core/asset_ids.h"
#include "game/meta/heroes/hero_dots.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/save/views/pictures.h"

namespace game {

void HeroCell::Bind()
{
    BindClick("", UISounds::PickHero, [this] { OnPick(m_RoleId); });
}

void HeroCell::Show(const VONewRoleInfo& role, RedTagTypeEnum dot)
{
    m_RoleId = role.RoleId;
    Root().SetName("Role_" + std::to_string(role.RoleId));
    // Background pictures are numbered from 1: star 0 uses bg_role_1.
    At("QualityLoader").SetPicture(Pictures::Address("Icon_Common/bg_role_", role.RoleStar + 1));
    At("RoleIcon.RoleIconLoader").SetPicture(role.RoleImage);
    At("LocationLoader").SetPicture(role.RoleProfessionImage);
    const auto& roles = The<NewRoleManager>();
    std::string why;
    const bool isOwned = roles.IsRoleUnLock(role.RoleId);
    // The values are page indexes of the "lock" control, so their order must match its pages.
    enum { Owned, CanBeBought, NotForSale, TooExpensive };
    // Ownership comes first, so an owned hero without a price is not shown as not for sale.
    Root().SetPage("lock", isOwned                                   ? Owned
                           : role.RolePieceUnlock == 0               ? NotForSale
                           : roles.CheckRoleUnLuck(role.RoleId, why) ? CanBeBought
                                                                     : TooExpensive);
    At("diamond.num").SetText(std::to_string(role.RolePieceUnlock));
    At("LevelText").SetText(std::to_string(role.RoleLevel));
    At("RoleNameText").SetText(role.RoleName);
    At("StarNode").SetPage(role.RoleStar);
    BindHeroDot(m_Scope, role.RoleId, dot, At("redtag.effect"));
}

}
