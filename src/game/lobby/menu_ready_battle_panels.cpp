/*
 * Fills the two hero lists of the page before a battle. Both panels build their cells from the
 * same item view and hand it their own OnPick, so a touch travels from the cell straight to the
 * owner of the panel. OnPick therefore has to be assigned to a panel before its Show runs, because
 * Show copies it into each cell. The library list also sorts its heroes, and after each fill or
 * scroll it recalculates the size, shade and drawing order of its cells.
 */
#include "game/lobby/menu_ready_battle_panels.h"

#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/save/views/pictures.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace game {

// ---- A hero

void MenuReadyBattleFormRoleItem::Bind()
{
    BindClick("", [this] {
        Root().IgnoreDoubleTap(); // the team changes, so another hero may move to this cell
        // A free slot is not disabled and reports id 0. A disabled cell never reaches OnPick; it
        // shows its reason, or does nothing if the reason is empty, as for disabled heroes in the
        // library.
        if (!m_IsDisable) return OnPick(m_RoleId);
        if (!m_Reason.empty()) CommonUtility::FlyUIText(m_Reason);
    });
}

void MenuReadyBattleFormRoleItem::ShowRole(const VONewRoleInfo& role, bool isRecommend, Badge badge, bool isDisable)
{
    m_RoleId = role.RoleId;
    // A lent hero cannot be picked, but only `isDisable` switches the disabled look on, so lent
    // heroes are drawn normally.
    m_IsDisable = isDisable || badge == Lent;
    m_Reason = badge == Lent ? engine::Text("text_chapter_2_prompt_lent", role.RoleName) : "";
    Root().SetPage(1);
    Widget& hero = At("ShowRole");
    hero.SetPage("CallShowCtrl", badge);
    hero.SetPage("RecommendCtrl", isRecommend ? 0 : 1);
    hero.SetPage("ShowDisableCtrl", isDisable);
    // Removes the shade that DoSpecialEffect may have left on a reused cell. The library has to
    // run that effect again after filling its list.
    hero.SetPage("ShowMaskCtrl", 0);
    hero.At("QualityLoader").SetPicture(Pictures::Address("Ui_MenuReadyBattleForm/mrgf_img_", role.RoleStar));
    hero.At("RoleIcon.RoleIconLoader").SetPicture(role.RoleImage);
    hero.At("LocationLoader").SetPicture(role.RoleProfessionImage);
    hero.At("LevelText").SetText(std::to_string(role.RoleLevel));
    hero.At("RoleNameText").SetText(role.RoleName);
    hero.At("StarNode").SetPage(role.RoleStar);
}

void MenuReadyBattleFormRoleItem::ShowFreeSlot(bool hasHeroes)
{
    m_RoleId = 0;
    m_IsDisable = false;
    Root().SetPage(0);
    At("AddRole").SetPage(hasHeroes);
}

void MenuReadyBattleFormRoleItem::ShowLockedSlot(int limit)
{
    m_RoleId = 0;
    m_IsDisable = true;
    m_Reason = engine::Text("text_chapter_2_prompt_shut", limit);
    Root().SetPage(2);
}

// ---- The team

void MenuReadyBattleFormTeamPanel::Show(const VOStageInfo::Team& roles, const VOStageInfo::Team& lent, int limit,
                                        bool hasFreeHeroes, const RolePredicate& isRecommend)
{
    // Slots below `limit` show the player's heroes, and the slots after them show the lent ones.
    // With limit 3 and one lent hero, slot 3 shows lent[0] and slot 4 is locked.
    FillList("RoleSelectList", roles, [&](Widget& cell, const std::shared_ptr<VONewRoleInfo>& role, int slot) {
        cell.SetName("Role_" + std::to_string(slot));
        auto& item = ViewOf<MenuReadyBattleFormRoleItem>(cell);
        item.OnPick = OnPick;
        if (role && slot < limit)
            item.ShowRole(*role, isRecommend(role->RoleId), slot == 0 ? item.Captain : item.Other, false);
        else if (slot >= limit && slot - limit < int(lent.size()))
            item.ShowRole(*lent[size_t(slot - limit)], false, item.Lent, false);
        else if (slot < limit)
            item.ShowFreeSlot(hasFreeHeroes);
        else
            item.ShowLockedSlot(limit);
    });
}

// ---- Heroes outside the team

void MenuReadyBattleFormRoleLibPanel::Bind()
{
    At("RoleLibList").OnScroll([this] { DoSpecialEffect(); });
}

void MenuReadyBattleFormRoleLibPanel::Show(std::vector<VONewRoleInfo> roles, const std::vector<int>& disabled,
                                           const RolePredicate& isRecommend)
{
    const auto isDisabled = [&](int roleId) { return Contains(disabled, roleId); };
    const auto rank = [&](const VONewRoleInfo& role) {
        // Tuples compare from left to right and false sorts before true: recommended heroes come
        // first, then those that are not disabled, then higher levels. The level is negated to
        // sort it downwards.
        return std::tuple(!isRecommend(role.RoleId), isDisabled(role.RoleId), -role.RoleLevel);
    };
    // Heroes with equal rank keep the order in which the caller passed them.
    std::stable_sort(roles.begin(), roles.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });

    Root().SetPage(roles.empty());
    FillList("RoleLibList", roles, [&](Widget& cell, const VONewRoleInfo& role) {
        cell.SetName("Role_" + std::to_string(role.RoleId));
        auto& item = ViewOf<MenuReadyBattleFormRoleItem>(cell);
        item.OnPick = OnPick;
        item.ShowRole(role, isRecommend(role.RoleId), item.Other, isDisabled(role.RoleId));
    });
    Widget& list = At("RoleLibList");
    if (IsFirstFill()) list.SetScrollPosition(list.ScrollRange() * 0.1f);
    DoSpecialEffect();
}

void MenuReadyBattleFormRoleLibPanel::DoSpecialEffect()
{
    // A cell in the centre grows by the share `growth`; cells farther away than `reach` cell widths do not grow.
    constexpr float reach = 2.5f, growth = 0.15f;
    Widget& list = At("RoleLibList");
    const int count = list.CellCount();
    if (count <= 2) return;

    // The focus lies at a sixth of the list's width, less 16, from the scroll position. A list 600
    // wide that is scrolled to 300 has its focus at 384.
    const float focus = list.ScrollPosition() + list.Width() / 6 - 16;
    int inFocus = 0;
    float largest = 1;
    for (int i = 0; i < count; ++i) {
        Widget& cell = list.Cell(i);
        // Distance from the focus as a share of the reach. For a cell 100 wide the reach is 250,
        // so a middle 125 away gives 0.5 and a scale of 1.075.
        const float away = std::abs(focus - (cell.X() + cell.Width() / 2)) / (cell.Width() * reach);
        const float scale = away > 1 ? 1 : std::round((1 + growth * (1 - away)) * 1000) / 1000;
        cell.SetScale(scale);
        // With equal scales the later cell wins. If no cell is within reach, cell 0 keeps the
        // focus.
        if (away <= 1 && scale >= largest) {
            inFocus = i;
            largest = scale;
        }
    }
    for (int i = 0; i < count; ++i) {
        // The shade grows with the distance in cells and stops at page 2: focus 0, neighbours 1,
        // all others 2.
        list.Cell(i).At("ShowRole").SetPage("ShowMaskCtrl", std::min(std::abs(i - inFocus), 2));
        // The enlarged cell overlaps its neighbours, so it gets the higher order.
        list.Cell(i).SetOrder(i == inFocus);
    }
}

}
