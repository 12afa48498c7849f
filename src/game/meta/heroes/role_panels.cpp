/*
 * Runs the parts of the hero's page: the list of heroes, the tabs for hero and weapon, the panel
 * for heroes not owned, and the list of places to get them. The parts report choices through
 * callbacks, OnSwitch and OnPage, which the owner must set before the player can click. For a hero
 * not owned, RoleBottomArmsPanel::Show stores the id and price that the later clicks use. Its jump
 * button goes straight to a single source or opens JumpPanel, and both ways end in JumpToForm,
 * which checks the lock again.
 */
#include "game/meta/heroes/role_panels.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/form_ids.h"
#include "game/data/cell_readers.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/meta/activities/signin_manager.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/cultivate_data.h"
#include "game/meta/heroes/hero_dots.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/mall/mall_manager.h"
#include "game/meta/mall/mall_target.h"
#include "game/meta/mall/permanent_manager.h"
#include "game/meta/recruit/recruit_data.h"
#include "game/save/views/pictures.h"
#include "game/sdk/sdk_component.h"

#include <algorithm>

namespace game {

constexpr UISoundId HeroPageSound = 50114;
constexpr UISoundId WeaponPageSound = 50115;

using engine::Text;

// ---- List of heroes

void RoleSwitchList::Show(const std::vector<int>& roles, int current)
{
    m_Roles = roles;
    m_Current = current;
    FillList("", roles, [this](Widget& cell, int id) {
        cell.SetName("Role_" + std::to_string(id));
        // Reads m_Current, so it has to be set before the list is filled.
        cell.SetPage("select", id == m_Current);
        cell.At("icon.icon").SetPicture(Pictures::RoleImage(id));
        cell.OnClick([this, id] { Choose(id); });
        BindHeroDot(m_Scope, id, RedTagTypeEnum::TopRoleSwitchBtn, cell.At("effect.effect"));
    });
}

void RoleSwitchList::SingleSwitch(int step)
{
    const int count = int(m_Roles.size());
    if (count == 0) return;
    const int now = int(std::find(m_Roles.begin(), m_Roles.end(), m_Current) - m_Roles.begin());
    // Adding count keeps the sum from going negative: with 4 heroes, step -1 from index 0 gives 3
    // % 4 = 3, and step 1 from index 3 gives 8 % 4 = 0. This holds for steps down to -count.
    Choose(m_Roles[size_t((now + step + count) % count)]);
}

void RoleSwitchList::Choose(int roleId)
{
    m_Current = roleId;
    for (size_t i = 0; i < m_Roles.size(); ++i) {
        Root().Cell(int(i)).SetPage("select", m_Roles[i] == roleId);
        // Scrolls only if the chosen cell is out of view, so a click on a visible hero doesn't
        // move the list.
        if (m_Roles[i] == roleId && !Root().IsInView(int(i))) Root().ScrollTo(int(i), false, true);
    }
    // Called last, when m_Current and the cells already show the new hero. It also runs if the
    // same hero is chosen again.
    OnSwitch(roleId);
}

// ---- Tabs for hero and weapon

void RoleBottomPanel::Bind()
{
    BindClick("roleBtn", HeroPageSound, [this] { Choose(0); });
    BindClick("armsBtn", [this] {
        // Asked at each click, so the tab works as soon as weapons are unlocked, even without a
        // Refresh in between.
        const bool isOpen = IsUnlocked(Function::Weapon);
        PlayUISound(isOpen ? WeaponPageSound : UISounds::Refused);
        if (isOpen)
            Choose(1);
        else
            CommonUtility::FlyUIText(GetUnlockTip(Function::Weapon));
    });
}

void RoleBottomPanel::Refresh() { Root().SetPage("UnLock", IsUnlocked(Function::Weapon)); }

void RoleBottomPanel::Choose(int page)
{
    // Doesn't check whether weapons are unlocked; only the click handler in Bind does. Other
    // callers must check before they pass page 1.
    At("roleBtn").SetSelected(page == 0);
    At("armsBtn").SetSelected(page == 1);
    OnPage(page);
}

// ---- Heroes that the player does not own

// Returns where the player can get this hero, without sources whose page does not exist.
static IntLists AvailableSources(int roleId)
{
    // A copy, so removing entries leaves the table row as it is.
    IntLists sources = GetDRRoleBaseNew(roleId).GetWay;
    std::erase_if(sources, [](const auto& source) { return !The<engine::Forms>().Has(source.at(1)); });
    return sources;
}

// Text about the fastest way to get the hero without diamonds; "": not known.
static std::string FreeSourceText(int roleId)
{
    // The sources are tried in a fixed order: sign-in gift, level reward, recruiting. While
    // sign-in is locked, none of them is mentioned.
    if (!IsUnlocked(Function::Signin)) return "";
    // 0 and 1 days have texts of their own, and 2 or more share one that takes the number: 5 days
    // uses text_role_free_gift_2 with 5.
    if (const auto days = The<SigninManager>().DaysUntil(roleId))
        return Text("text_role_free_gift_" + std::to_string(std::min(*days, 2)), *days);
    for (const DRPlayerLevel* row : GetDRPlayerLevelAll()) {
        const auto isHe = [&](const Ints& gift) { return gift.at(0) == LevelHero && gift.at(1) == roleId; };
        const auto& gifts = row->PlayerReward;
        // The first matching row wins, so the text names the nearest level only while the table is
        // sorted by rising level. Levels already reached are skipped because their reward is no
        // longer ahead.
        if (row->PlayerGrade > PlayerLevel() && std::any_of(gifts.begin(), gifts.end(), isHe))
            return Text("text_role_free_level", row->PlayerGrade);
    }
    const IntLists sources = AvailableSources(roleId);
    const auto isRecruitPage = [](const Ints& source) { return UIFormId(source.at(1)) == UIFormId::RecruitForm; };
    return std::any_of(sources.begin(), sources.end(), isRecruitPage) ? Text("text_role_free_notice") : "";
}

void RoleBottomArmsPanel::Bind()
{
    BindClick("buyBtn", [this] { BuyRole(); });
    BindClick("JumpBtn", UISounds::Click, [this] {
        // Built again at the click, because a page can become available after Show. With one
        // source there is nothing to choose, so the list is skipped.
        const IntLists sources = AvailableSources(m_RoleId);
        if (sources.size() == 1)
            JumpPanel::JumpToForm(sources[0]);
        else
            Jump->Open(sources);
    });
}

void RoleBottomArmsPanel::Show(const VONewRoleInfo& role)
{
    const bool isOwned = The<NewRoleManager>().IsRoleUnLock(role.RoleId);
    m_RoleId = role.RoleId;
    m_Price = role.RolePieceUnlock;
    // A price of 0 or less means that the hero can't be bought with diamonds.
    Root().SetPage("diamond", m_Price > 0 && !isOwned);
    At("title").SetText(Text("text_role_unlock_" + (isOwned ? "owned" : std::to_string(m_RoleId))));
    At("free").SetText(isOwned ? "" : FreeSourceText(m_RoleId));
    At("buyBtn").SetPage("statu", The<ItemManager>().IsEnoughItem(ItemIdEnum::Diamond, m_Price));
    At("buyBtn.price.num").SetText(std::to_string(m_Price));
    At("JumpBtn").SetVisible(!isOwned && !AvailableSources(m_RoleId).empty());
}

void RoleBottomArmsPanel::BuyRole()
{
    const bool isEnough = The<ItemManager>().IsEnoughItem(ItemIdEnum::Diamond, m_Price);
    // Picks only the sound. RequireItems below decides whether the purchase goes on.
    PlayUISound(isEnough ? UISounds::Click : UISounds::Refused);
    if (!RequireItems(ItemIdEnum::Diamond, m_Price, {UIFormId::RoleEquipCultivateForm})) return;
    // Nothing is shown as bought unless the manager reports success.
    if (!The<NewRoleManager>().RoleUnlock(m_RoleId)) return;
    VONewRoleInfo bought(m_RoleId);
    bought.SetNew(true); // show the hero as new, although the player already owns the hero by now
    The<engine::Forms>().Open(
        UIFormId::RecruitGetRoleForm,
        RecruitGetRoleFormData{
            {bought}, [id = m_RoleId] {
                // Collected when the callback runs, not when the popup opens, so the list reflects
                // what the player owns at that moment. The lambda holds the id by value and
                // doesn't need this panel any more.
                std::vector<int> owned;
                for (const VONewRoleInfo& role : The<NewRoleManager>().GetUnlockRoleInfoList())
                    owned.push_back(role.RoleId);
                The<engine::Forms>().Open(UIFormId::RoleEquipCultivateForm, RoleEquipCultivateFormData{0, id, owned});
            }});
}

// ---- Sources of heroes

// Returns why the player cannot use this source of heroes yet; "": the source is available.
static std::string SourceLockReason(const std::vector<int>& source)
{
    const auto form = UIFormId(source.at(1));
    // The lock of the page comes first. An unlocked shop page can still be closed, because it also
    // needs the purchase switch of the SDK.
    if (!The<FunctionUnlockManager>().IsUnLockFunc(form)) return GetUnlockTip(form);
    const bool isSold = form != UIFormId::MallForm || The<SDKComponent>().GetInpSwitch();
    return isSold ? "" : Text("text_main_prompt_unlock");
}

void JumpPanel::Bind()
{
    BindClick("bg", [this] {
        // Ignores clicks during the opening animation, so a quick second tap doesn't close the
        // panel at once.
        if (At("panel").IsPlaying("OpenAni")) return;
        PlayUISound(UISounds::CloseTeam);
        Root().SetVisible(false);
    });
}

// The panel stays hidden until Open is called.
void JumpPanel::OnOpened() { Root().SetVisible(false); }

void JumpPanel::Open(const IntLists& sources)
{
    Root().SetVisible(true);
    Root().PlayAll("OpenAni");
    FillList("panel.list", sources, [](Widget& cell, const std::vector<int>& source) {
        const std::string lockReason = SourceLockReason(source);
        cell.At("jump").SetText(Text("text_role_jump_" + std::to_string(source.at(0))));
        cell.At("opens").SetText(lockReason);
        cell.SetPage("isShut", !lockReason.empty());
        // Locked entries stay clickable: JumpToForm then shows the reason as a tip. The source is
        // captured by value, because the list passed to Open may be gone by the time of the click.
        cell.At("goto").OnClick([source] {
            PlayUISound(UISounds::Click);
            JumpToForm(source);
        });
    });
}

void JumpPanel::JumpToForm(const std::vector<int>& source)
{
    const auto form = UIFormId(source.at(1));
    auto& forms = The<engine::Forms>();
    // Returns before the end of the method, so the hero's page stays open behind the tip.
    if (const std::string lockReason = SourceLockReason(source); !lockReason.empty())
        return CommonUtility::FlyUIText(
            Text("text_role_jump_shut", Text("text_role_jump_" + std::to_string(source[0])), lockReason));
    if (form == UIFormId::MallForm) {
        // The shop page is stored before the menu opens, so that the shop can find it there. Only
        // shop sources need a third number; at(2) throws if it is missing.
        The<MallTarget>() = {source.at(2), 0};
        forms.Open(UIFormId::MenuForm, MenuPanelIndexEnum::Mall);
    } else if (form == UIFormId::PermanentAdFreeForm) {
        The<PermanentManager>().OpenUiPermanentAdForm(1);
    } else if (form == UIFormId::RoleDaricGiftForm) {
        The<MallManager>().AdVideoExchangeGift.OpenDaricGift(false);
    } else {
        forms.Open(form);
    }
    // Reached after every successful jump, whichever page was opened.
    forms.Close(UIFormId::RoleEquipCultivateForm);
}

}
