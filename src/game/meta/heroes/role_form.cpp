/*
 * Builds the hero list of the lobby. A tab sets the profession filter and requests a refresh;
 * Refresh then fetches owned and missing heroes, filters and sorts them separately and hands both
 * lists to ShowRoles. The cells' click handlers open the hero's page with data that tells owned
 * and missing heroes apart.
 */
#include "game/meta/heroes/role_form.h"

#include "engine/app/forms.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/heroes.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/core/queries.h"
#include "game/core/red_dots.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/heroes/hero_cell.h"
#include "game/meta/heroes/missing_heroes.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_events.h"
#include "game/sdk/reports.h"

#include <algorithm>
#include <array>
#include <tuple>

namespace game {

void RoleForm::Bind()
{
    BindTabs("tabBar", {"btn1", "btn2", "btn3", "btn4"}, [this](int tab) {
        // Translates the tab position into a profession: the first tab gives 0 for all heroes, the
        // second 2, the third 3 and the last 1.
        m_NowType = std::array{0, 2, 3, 1}[size_t(tab)];
        Invalidate();
    });
    BindClick("recruit", UISounds::Click, [] { The<engine::Forms>().Open(UIFormId::RecruitForm); });
    BindRedDot(RedDots::Recruiting, "recruit.redTag.effect");
    OnSuccessOrTip<DBRoleBreakThroughEvent>([this](const auto&) { Invalidate(); });
}

void RoleForm::OnOpened()
{
    SelectTab("tabBar", 0);
    CheckGuide();
}

void RoleForm::Refresh()
{
    const auto& manager = The<NewRoleManager>();
    auto owned = manager.GetUnlockRoleInfoList(), missing = manager.GetLockRoleInfoList();
    const auto isOther = [this](const auto& role) { return m_NowType && role.RoleProfession != m_NowType; };
    std::erase_if(owned, isOther);
    std::erase_if(missing, [&](const auto& role) { return isOther(role) || !IsMissingHeroListed(role.RoleId); });
    // Level and star are negated so that an ascending sort puts high values first. A hero with
    // level 20 and star 3 comes before one with level 20 and star 2; if both are equal, the lower
    // id wins.
    const auto rank = [](const VONewRoleInfo& role) {
        return std::tuple(-role.RoleLevel, -role.RoleStar, role.RoleId);
    };
    std::sort(owned.begin(), owned.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
    // A stable sort keeps the manager's order among heroes with the same unlock type.
    std::stable_sort(missing.begin(), missing.end(),
                     [](const auto& a, const auto& b) { return a.UnlockType < b.UnlockType; });
    Root().SetPage("isEmpty", owned.empty() && missing.empty());
    At("List").SetPage("titleShow", !missing.empty());
    Root().SetPage("canBuy", !missing.empty()); // shows the player's diamonds, which buy missing heroes
    Root().SetPage("canRecruit", IsUnlocked(Function::Relic));
    At("diamond").SetText(std::to_string(GetItemNum(int(ItemIdEnum::Diamond))));
    // The owned list starts without delay. The second list waits 0.03 for each owned hero shown,
    // so ten heroes give 0.3.
    ShowRoles("List.unlockedList", owned, true, 0);
    // The missing heroes appear after the animation of the owned heroes.
    ShowRoles("List.lockedList", missing, false, 0.03f * float(owned.size()));
}

void RoleForm::ShowRoles(const char* list, const std::vector<VONewRoleInfo>& roles, bool areOwned, float delay)
{
    // The ids keep the filtered and sorted order, so the hero's page receives the same sequence as
    // this list. Each handler stores its own copy, because it runs after this method has returned.
    std::vector<int> ids;
    for (const VONewRoleInfo& role : roles) ids.push_back(role.RoleId);
    const auto draw = [&](Widget& cell, const VONewRoleInfo& role) {
        auto& hero = ViewOf<HeroCell>(cell);
        hero.Show(role, areOwned ? RedTagTypeEnum::RoleListBtn : RedTagTypeEnum::UnLockRoleListBtn);
        hero.OnPick = [areOwned, ids](int id) {
            // A missing hero is passed with source 2 and a list of just itself, so there is nobody
            // to switch to.
            The<engine::Forms>().Open(UIFormId::RoleEquipCultivateForm,
                                      areOwned ? RoleEquipCultivateFormData{0, id, ids}
                                               : RoleEquipCultivateFormData{2, id, {id}});
            if (areOwned)
                Fire(ClickReport{CommonUtility::GetRoleId2Index(id, 14, 0), "角色列表点击角色：" + std::to_string(id),
                                 1});
        };
    };
    FillList(list, roles, draw, GrowIn(delay));
}

}
