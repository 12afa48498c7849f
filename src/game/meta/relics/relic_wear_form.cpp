/*
 * Runs the page on which a hero's relics are worn, taken off and merged. The form connects its
 * panels by callbacks: a click on a relic in the main panel opens the info popup, whose requests
 * lead back to the main panel or on to the level-up popup. Wearing takes two steps: m_SelectRelic
 * holds the chosen relic until the player picks a slot or cancels. RelicManager makes the changes,
 * and its events redraw the panel and show the difference in combat power.
 */
#include "game/meta/relics/relic_wear_form.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/heroes.h"
#include "game/core/form_ids.h"
#include "game/data/rows/relics.h"
#include "game/lobby/go_to.h"
#include "game/meta/heroes/hero_dots.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/relics/relic_item.h"
#include "game/meta/relics/relic_manager.h"
#include "game/save/views/pictures.h"

#include <algorithm>

namespace game {

using engine::Text;

void RelicWearMainPanel::Bind()
{
    BindClick("infoBtn", UISounds::Click, [] { The<engine::Forms>().Open(UIFormId::RelicPokedexForm); });
    BindClick("allUp", UISounds::Click, [this] {
        auto& relics = The<RelicManager>();
        // Checked first so that a click with nothing to merge gives an explanation instead of a
        // merge request.
        if (relics.CanRelicLevelUp(m_CurrentRole)) return relics.AllRelicLevelUp(m_CurrentRole);
        CommonUtility::FlyUIText(engine::Text("text_chests_illustrate4")); // explains what merging needs
    });
    BindClick("wearPanel_Bottom.cancel", UISounds::Click, [this] { CloseSelectRelicPanel(); });
    RefreshOn<DBRelicGridUnlockEvent>();
    // Wearing, taking off and merging share this handler, which shows the power difference before
    // it redraws. Unlocking a slot only redraws.
    const auto changed = [this](const auto&) {
        OpenCombatPowerTip();
        Refresh();
    };
    On<DBRelicWearEvent>(changed);
    On<DBRelicUnstallEvent>(changed);
    On<DBRelicLevelUpEvent>(changed);
}

void RelicWearMainPanel::Open(const RelicWearFormData& data)
{
    m_RoleIdList = data.RoleIdList;
    ShowRole(data.SelectRoleId);
}

void RelicWearMainPanel::ShowRole(int roleId)
{
    m_CurrentRole = roleId;
    // Baseline for the next combat power tip. It must be taken anew for each hero, or the first
    // change would be compared with the power of the hero shown before.
    m_OriginalCombatPower = The<NewRoleManager>().GetRoleAttack(roleId);
    // A relic belongs to one hero, so a selection must not survive the switch to another.
    m_SelectRelic = {};
    Invalidate();
}

void RelicWearMainPanel::Refresh()
{
    // Id 0 means that no hero is chosen yet, so there is nothing to look up or draw.
    if (m_CurrentRole == 0) return;
    FillList("roleList", m_RoleIdList, [this](Widget& cell, const VORelicRoleInfo& role) {
        cell.SetName("role_" + std::to_string(role.RoleId));
        cell.At("icon").SetPicture(Pictures::RoleImage(role.RoleId));
        cell.SetPage(role.RoleId == m_CurrentRole);
        BindHeroDot(m_Scope, role.RoleId, RedTagTypeEnum::RelicWearRoleIcon, cell.At("redtag.effect"));
        cell.OnClick([this, id = role.RoleId] {
            // Showing the same hero again would drop a relic that is waiting for its slot.
            if (id == m_CurrentRole) return;
            PlayUISound(UISounds::Click);
            ShowRole(id);
        });
    });
    const auto chosen = std::find_if(m_RoleIdList.begin(), m_RoleIdList.end(),
                                     [&](const auto& role) { return role.RoleId == m_CurrentRole; });
    // Scrolls to the hero only on the first fill. Later refreshes, such as after a merge, leave
    // the list where the player moved it. The end check covers a selected hero who is not in the
    // list.
    if (IsFirstFill() && chosen != m_RoleIdList.end())
        At("roleList").ScrollTo(int(chosen - m_RoleIdList.begin()), false, false);
    // A relic id other than 0 is the sign for selection mode, here and in ShowGrid.
    Root().SetPage("select", m_SelectRelic.Id != 0);

    At("pockets").SetValues(Text("text_name_role_" + std::to_string(m_CurrentRole)));
    const VORelicWearInfo info = The<RelicManager>().GetRelicWearInfo(m_CurrentRole);
    FillList("relicGrid", info.GridList, [this](Widget& cell, const VORelicGridInfo& grid) { ShowGrid(cell, grid); });
    At("talentTitle").SetPage(!info.AllRelicTalent.empty());
    FillList("talentTitle.talentList", info.AllRelicTalent,
             [this](Widget& cell, const VORelicTalentItemInfo& talent) { ShowTalent(cell, talent); });

    const auto bag = The<RelicManager>().GetRoleAllRelicInfo(m_CurrentRole);
    Root().SetPage("hasRelics", !bag.empty());
    Root().SetPage("canMerge", The<RelicManager>().CanRelicLevelUp(m_CurrentRole));
    FillList("relicBag", bag, [this](Widget& cell, const VOBagRelicItemInfo& copy, int index) {
        cell.SetName("relic_" + std::to_string(index));
        ViewOf<RelicItem>(cell.At("relic")).Show(copy.RelicItem);
        cell.At("relic").SetPage("worn", copy.ShowWearTip);
        // The copy carries its own worn flag, so of several equal relics only the worn one opens
        // the popup as worn.
        cell.At("relic").OnClick([this, copy] {
            PlayUISound(UISounds::Click);
            OnRelicClick(copy.RelicItem, copy.ShowWearTip);
        });
    });
    BindHeroDot(m_Scope, m_CurrentRole, RedTagTypeEnum::RelicAllLevelUpBtn, At("allUp.redtag.effect"));
}

// Draws one slot by its state. Locked adds the unlock level and the diamond price, Empty answers a
// click with a hint, and Filled shows its relic. Selection mode also marks the slots that can take
// the chosen relic.
void RelicWearMainPanel::ShowGrid(Widget& cell, const VORelicGridInfo& grid)
{
    using enum DBRelicGridInfo::State;
    cell.SetName("grid_" + std::to_string(grid.GridId));
    cell.SetPage("state", grid.GridStatus);
    // Filled slots are targets too, because wearing a relic replaces the one in the slot. Locked
    // slots never are.
    cell.SetPage("target", m_SelectRelic.Id != 0 && grid.GridStatus != Locked);
    // The layout hides this red dot in cells whose slot is not empty.
    cell.At("redTag").SetVisible(The<RelicManager>().RoleIsRelicWear(m_CurrentRole));
    cell.At("wearBtn").OnClick([this, id = grid.GridId] {
        PlayUISound(UISounds::Click);
        // The exchange empties the selection before RelicWear starts. If the wear event refreshes
        // the panel during the call, that refresh already finds selection mode ended.
        The<RelicManager>().RelicWear(std::exchange(m_SelectRelic, {}).Id, id);
        // Also ends selection mode on screen when RelicWear fires no event.
        Refresh();
    });
    if (grid.GridStatus == Locked) {
        cell.At("unlock.unlock").SetText(Text("text_chip_unlock", grid.UnlockLevel, Text("text_chip_unlock_hero")));
        cell.At("unlock.buy.diamond.num").SetText(std::to_string(grid.UnlockDiamond));
        cell.At("unlock.buy").OnClick([role = m_CurrentRole, grid] {
            PlayUISound(UISounds::Click);
            // The unlock is requested only if RequireItems returns true for the price shown in
            // this cell.
            if (RequireItems(ItemIdEnum::Diamond, grid.UnlockDiamond, {UIFormId::RelicWearForm}))
                The<RelicManager>().UnlockGridByDiamond(role, grid.GridId);
        });
    }
    // Only an empty slot answers here. The hint depends on the bag at the time of the click:
    // choose a relic if the hero has some, otherwise that there are none.
    cell.OnClick([this, isEmpty = grid.GridStatus == Empty] {
        if (!isEmpty) return;
        const bool hasRelics = !The<RelicManager>().GetRoleAllRelicInfo(m_CurrentRole).empty();
        CommonUtility::FlyUIText(Text(hasRelics ? "text_relics_ChooseRelic" : "text_relics_NoRelics"));
    });
    // From here on the slot needs a relic to show, which only a filled one has.
    if (grid.GridStatus != Filled) return;
    ViewOf<RelicItem>(cell.At("relic")).Show(grid.RelicInfo);
    cell.At("relic").OnClick([this, relic = grid.RelicInfo] {
        PlayUISound(UISounds::Click);
        OnRelicClick(relic, true);
    });
}

void RelicWearMainPanel::ShowTalent(Widget& cell, const VORelicTalentItemInfo& talent)
{
    // A talent counts as awake from a number of 2: 1 of 6 is drawn in white, 2 of 6 in yellow.
    const bool isAwake = talent.CurrentNumber >= 2;
    cell.SetPage(isAwake);
    cell.At("talentIcon").SetPicture(RelicTalentPicture(int(talent.RelicTalenType)));
    cell.At("number").SetText(Format("[color={0}]{1}[/color]/{2}", isAwake ? "#ffd65a" : "#ffffff",
                                     talent.CurrentNumber, talent.TotalNumber));
    // Turns the talent into an offset from KillMonster, which is then added to RelicTalentBtn1:
    // offset 2 gives the second value after it. Both enums must therefore keep these values
    // consecutive and in the same order.
    const int kind = int(talent.RelicTalenType) - int(RelicTalentTypeEnum::KillMonster);
    if (kind < 3) // only the first three kinds of talent have a red dot
        BindHeroDot(m_Scope, m_CurrentRole, RedTagTypeEnum(int(RedTagTypeEnum::RelicTalentBtn1) + kind),
                    cell.At("redtag.effect"));
    else
        cell.At("redtag.effect").SetVisible(false);
    cell.OnClick([this, talent] {
        PlayUISound(UISounds::Click);
        The<RelicManager>().OpenTalentPopup(m_CurrentRole, talent);
    });
}

// Starts selection mode for this relic. Returns false, with a hint, if the hero has no unlocked
// slot; an empty slot list counts as such too, since all_of is true for it. The result goes back
// to the info popup through OnWear.
bool RelicWearMainPanel::OpenSelectRelicPanel(const VORelicItemInfo& relic)
{
    const auto grids = The<RelicManager>().GetRelicWearInfo(m_CurrentRole).GridList;
    if (std::all_of(grids.begin(), grids.end(),
                    [](const auto& grid) { return grid.GridStatus == DBRelicGridInfo::Locked; })) {
        CommonUtility::FlyUIText(Text("text_equip_hint"));
        return false;
    }
    // Must be set before Refresh, which reads it to switch the page and mark the target slots.
    m_SelectRelic = relic;
    ViewOf<RelicItem>(At("wearPanel_Bottom.relicItem")).Show(relic);
    Refresh();
    return true;
}

void RelicWearMainPanel::CloseSelectRelicPanel()
{
    m_SelectRelic = {};
    Refresh();
}

// Shows how far combat power moved since the last call or since the hero was shown.
void RelicWearMainPanel::OpenCombatPowerTip()
{
    const int now = The<NewRoleManager>().GetRoleAttack(m_CurrentRole);
    // Stores the new power as the next baseline. From 1000 to 1200 the tip says +200; a following
    // drop to 1150 is compared with 1200 and says −50.
    const int before = std::exchange(m_OriginalCombatPower, now);
    if (now == before) return;
    At("combatPowerTip").SetPage(now > before);
    // The sign is written separately, so the number itself must be positive.
    At("combatPowerTip.addition").SetText((now > before ? "+" : "−") + std::to_string(std::abs(now - before)));
    // Stops a count that is still running, or two would write different numbers into the same
    // text.
    m_Counting.Kill();
    // Counts from the old total to the new one.
    m_Counting = engine::TweenTo(
        m_Scope, [before] { return before; },
        [total = engine::Ref(&At("combatPowerTip.total"))](int value) {
            // The count may outlast the text widget, so the reference is tested at each step.
            if (total) total->SetText(std::to_string(value));
        },
        now, 1);
    m_Counting.RealTime();
    Root().Play("power");
}

// ---- Page

void RelicWearForm::Bind()
{
    m_MainPanel = &Panel<RelicWearMainPanel>("mainPanel");
    m_RelicInfoPopupPanel = &Panel<RelicWearInfoPopupPanel>("reilcInfoPanel");
    m_RelicLevelUpPopupPanel = &Panel<RelicLevelUpPopupPanel>("relicLevelUpPanel");
    m_MainPanel->OnRelicClick = [this](const VORelicItemInfo& relic, bool isWorn) {
        m_RelicInfoPopupPanel->Open(relic, isWorn);
    };
    // Passes on whether selection mode started, so the popup learns if its request was accepted.
    m_RelicInfoPopupPanel->OnWear = [this](const VORelicItemInfo& relic) {
        return m_MainPanel->OpenSelectRelicPanel(relic);
    };
    m_RelicInfoPopupPanel->OnLevelUp = [this](const VORelicItemInfo& relic) {
        // Nextlevel 0 marks the highest level, which has nothing to merge into. The popup then
        // gets false, and the player a hint instead of the merge panel.
        const bool isLast = GetDRRelicStarLevelLibById(relic.Id).Nextlevel == 0;
        if (isLast)
            CommonUtility::FlyUIText(Text("text_equip_UpgradeTips"));
        else
            m_RelicLevelUpPopupPanel->Open(relic);
        return !isLast;
    };
    BindCloseButton("mainPanel.returnBtn", UISounds::Click);
    // The merge may have used up the relic that this popup shows, so it closes. The main panel
    // handles the same event for its own redraw.
    On<DBRelicLevelUpEvent>([this](const auto&) { m_RelicLevelUpPopupPanel->SetVisible(false); });
}

void RelicWearForm::OnOpened()
{
    // Hides both popups first, so that the page doesn't open with one left over from an earlier
    // visit.
    m_RelicInfoPopupPanel->SetVisible(false);
    m_RelicLevelUpPopupPanel->SetVisible(false);
    m_MainPanel->Open(Need<RelicWearFormData>());
}

std::any RelicWearForm::Sample() { return RelicWearFormData{HeroId::Daric, The<RelicManager>().GetRelicRoleInfo()}; }
}
