/*
 * Drives the page where the player browses VIP grades, collects the daily gift and buys a grade's
 * pack, and the popup that compares the grades before and after an upgrade. The page remembers the
 * id of the shown grade; Refresh rebuilds m_VoInfo from it through VipManager and then fills the
 * widgets. A tap either changes that id and invalidates the page, or calls VipManager, whose event
 * brings the next refresh. The popup receives the id of the earlier grade as form data and asks
 * VipManager for the current one.
 */
#include "game/meta/mall/vip_form.h"

#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/form_ids.h"
#include "game/data/rows/activities.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/meta/items/prop_item.h"
#include "game/meta/items/reward_utility.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/views/pictures.h"

#include <algorithm>

namespace game {

constexpr UISoundId BuyGradeSound = 70400;
constexpr UISoundId GradeGiftSound = 150004;

namespace {
VipManager& Vip() { return The<VipManager>(); }
}

void VipForm::Bind()
{
    BindCloseButton("BtnReturn", UISounds::CloseOffer);
    BindClick("ReChargeBtn", UISounds::Skill, [this] { GoTo(Jump::DiamondShop, {UIFormId::VipForm}); });
    // The handlers read m_VoInfo and m_ShownId at the moment of the tap, so they act on the grade
    // shown then, not on the one shown at binding.
    BindClick("Board.buyBtn", BuyGradeSound, [this] {
        if (m_VoInfo.GradeStatus == VOVipInfo::Later)
            CommonUtility::FlyUIText(engine::Text("text_vip_unlock", m_VoInfo.Grade));
        else
            Vip().BuyCommodity(m_ShownId);
    });
    BindClick("Board.dailyBtn", GradeGiftSound, [this] { Vip().CollectDaliyGift(m_ShownId); });
    // VipManager fires this event both after a collected gift and after a bought pack, so the
    // handlers above need no refresh of their own.
    RefreshOn<DBVipReceiveEvent>();
}

// Starts at the player's grade but at least at grade 1, because Refresh leaves grade 0 out of the
// list.
void VipForm::OnOpened() { m_ShownId = Vip().GetPlayerVIpIdByGrade(std::max(Vip().GetPlayerCurrentVipGrade(), 1)); }

void VipForm::Refresh()
{
    m_VoInfo = Vip().GetVOVipInfo(m_ShownId);
    ShowProgress();
    // A copy, so that m_VoInfo keeps the full list when grade 0 is erased.
    std::vector<VOPreviewInfo> grades = m_VoInfo.AllVipPreviewInfo;
    if (!grades.empty()) grades.erase(grades.begin()); // grade 0 has no privileges
    FillList("VIpSelect", grades, [this](Widget& cell, const VOPreviewInfo& grade) {
        cell.At("grade").SetText(Format("VIP {0}", grade.grade));
        cell.SetSelected(grade.id == m_ShownId);
        cell.SetPage("isMine", grade.grade == m_VoInfo.PlayerGrade);
        cell.SetPage("showRole", grade.RoleIconId > 0);
        if (grade.RoleIconId > 0) cell.At("role").SetPicture(Pictures::RoleIcon(grade.RoleIconId));
        cell.At("noAds").SetVisible(grade.isShowAdFreeIcon);
        cell.At("redTag").SetVisible(grade.grade == m_VoInfo.PlayerGrade && Vip().IsShowRedtag_PrevilegeGift());
        // Copies the id, because `grade` refers into the local list, which is gone by the time of
        // a tap.
        cell.OnClick([this, id = grade.id] {
            PlayUISound(UISounds::Skill);
            m_ShownId = id;
            Invalidate();
        });
    });
    // Without grade 0 the index is one less than the grade: grade 3 is at index 2. Later refreshes
    // leave the scroll position to the player.
    if (IsFirstFill()) At("VIpSelect").ScrollTo(m_VoInfo.Grade - 1, true, false);
    At("Board.Title").SetText(Format("VIP {0}", m_VoInfo.Grade));
    At("Board.privilegeTips").SetValues(m_VoInfo.GradeExp);
    constexpr float tall = 92; // height in pixels of a line with its gap
    // Five lines need 5 * 92 = 460 pixels, so a list 400 pixels high switches to the page "many".
    At("Board").SetPage("many", float(m_VoInfo.PrivilegeList.size()) * tall > At("Board.PrevilegeList").Height());
    FillList("Board.PrevilegeList", m_VoInfo.PrivilegeList, [](Widget& cell, const VOPrevilegeInfo& line) {
        cell.SetPage("type", line.showType);
        cell.At("desc").SetText(line.desc);
    });
    FillList<PropItem>("Board.DailyGiftList", m_VoInfo.DaliyReward);
    const bool isLater = m_VoInfo.GradeStatus == VOVipInfo::Later;
    enum { Ready, Taken, NeedsGrade };
    At("Board.dailyBtn").SetPage("state", isLater ? NeedsGrade : Vip().HasFreeGift() ? Ready : Taken);
    // Grades below the player's own have no daily gift.
    At("Board.dailyBtn").SetVisible(m_VoInfo.GradeStatus != VOVipInfo::Passed);
    At("Board.buyBtn").SetPage("isLater", isLater);
    for (const char* grade : {"Board.dailyBtn.grade", "Board.buyBtn.grade"})
        At(grade).SetText(Format("VIP {0}", m_VoInfo.Grade));
    const auto& pack = m_VoInfo.PrivilegeReward;
    // Once the pack is sold out, its contents are listed unchanged, even if the player owns a hero
    // from it.
    FillList<PropItem>("Board.PrevilegeGift",
                       m_VoInfo.CanBuyPrevilegeGift ? RewardUtility::ReplaceOwnedHeroes(pack) : pack);
    ShowPack();
}

void VipForm::ShowProgress()
{
    // Relies on successive grades having successive ids; null means that the player has the
    // highest grade.
    const DRVip* next = GetDrVipById(Vip().GetPlayerCurrentVipId() + 1);
    const int requiredExp = next ? next->Levelupexperience : 0;
    At("MyVipLv").SetText(Format("VIP {0}", m_VoInfo.PlayerGrade));
    // PlayerExp counts from the start of the current grade, so 30 of 120 fills a quarter of the
    // bar. The lower limit of 1 prevents a division by zero.
    At("ProgressBar.bar").SetAmount(next ? float(m_VoInfo.PlayerExp) / float(std::max(requiredExp, 1)) : 1);
    At("ProgressBar.text").SetText(Format("{0}/{1}", m_VoInfo.PlayerExp, requiredExp));
    At("ProgressBar.text").SetVisible(next != nullptr); // hidden at the highest grade
    At("Tip").SetText(next ? Format("{0} [color=#ffde72]{1}[/color] {2} [color=#ffde72]VIP {3}[/color]",
                                    engine::Text("text_vip_upgrade1"), requiredExp - m_VoInfo.PlayerExp,
                                    engine::Text("text_vip_upgrade2"), m_VoInfo.PlayerGrade + 1)
                           : engine::Text("text_vip_upperlimit"));
}

void VipForm::ShowPack()
{
    const bool isAvailable = m_VoInfo.CanBuyPrevilegeGift, isFree = m_VoInfo.Price == 0;
    Widget& button = At("Board.buyBtn");
    enum { ForDiamonds, Free, SoldOut };
    // The values are the page numbers of the button, so their order matters. Sold out comes before
    // free: a free pack that was already taken must not look available.
    button.SetPage("Statu", !isAvailable ? SoldOut : isFree ? Free : ForDiamonds);
    button.SetGrey(m_VoInfo.GradeStatus == VOVipInfo::Later);
    button.At("price.num").SetText(std::to_string(m_VoInfo.Price));
    const bool isCheaper = isAvailable && !isFree && m_VoInfo.OriginPrice > 0;
    At("Board.discount").SetVisible(isCheaper);
    At("Board.orgPriceGroup").SetVisible(isCheaper);
    At("Board.orgPriceGroup.orgPriceTxt").SetText(std::to_string(m_VoInfo.OriginPrice));
    // The division needs this check even when the label is hidden. A price of 300 instead of 400
    // gives "-25%"; fractions of a percent are cut off.
    if (m_VoInfo.OriginPrice > 0)
        At("Board.discount.value")
            .SetText(Format("-{0}%", int((1 - float(m_VoInfo.Price) / float(m_VoInfo.OriginPrice)) * 100)));
}

// ---- New grade

namespace {

// Finds the privilege of the grade `old` that has the same type as `now`. If `now` is for a single item, the item
// must be the same, too.
const DRVipPrivilegeLib* PreviousPrivilege(const DRVip* old, const DRVipPrivilegeLib& now)
{
    // The second element of RewardType is the item id. A bonus for another item therefore counts
    // as a new privilege, not as an improved one.
    const bool isForOne = now.RewardType.size() > 1;
    // Without an old grade the loop has nothing to visit, and the caller treats the privilege as
    // new.
    for (const int id : old ? old->VIPprivilege : Ints()) {
        const DRVipPrivilegeLib* one = TryGetVipPrevilegeById(id);
        if (one && one->PrivilegeType == now.PrivilegeType && (!isForOne || one->RewardType == now.RewardType))
            return one;
    }
    return nullptr;
}

struct Line {
    // The values are also the page numbers of the cell in the popup's list.
    enum { Kept, New, Improved } Type;
    std::string Text, Increase;
};

Line Compare(const DRVip* old, const DRVipPrivilegeLib& now)
{
    const DRVipPrivilegeLib* previous = PreviousPrivilege(old, now);
    if (!previous) return {Line::New, PrivilegeText(now.Id), ""};
    const bool isPerMille = now.IsPerMille();
    // Per mille values are shown in percent: 150 after 100 gives (150 - 100) / 10 = 5, shown as
    // "+5%".
    const float more = (now.Numericalvalue - previous->Numericalvalue) / (isPerMille ? 10 : 1);
    if (more == 0) return {Line::Kept, PrivilegeText(now.Id), ""};
    return {Line::Improved, PrivilegeText(now.Id), "+" + engine::NumberText(more) + (isPerMille ? "%" : "")};
}

}

void VipLevelTipsForm::Bind()
{
    for (const char* path : {"bg", "Content"}) {
        // Ignore taps during the opening animation: they were meant for the previous page.
        BindClick(path, [this] {
            if (At("Content").IsPlaying("OpenAni")) return;
            PlayUISound(UISounds::Toggle);
            Close();
        });
    }
}

void VipLevelTipsForm::Refresh()
{
    const int* before = Data<int>();
    // Without form data the popup compares with grade 0 and marks every privilege as new.
    const DRVip* old = before ? GetDrVipById(*before) : nullptr;
    const DRVip* now = GetDrVipById(Vip().GetPlayerCurrentVipId());
    if (!now) return;
    At("Content.beForVipLevel").SetText(Format("VIP {0}", old ? old->VIPgrade : 0));
    At("Content.curVipLevel").SetText(Format("VIP {0}", now->VIPgrade));

    // The lower rank is moved to the front first, so that the higher one ends up above it: kept,
    // improved, new becomes improved, kept, new and then new, improved, kept.
    std::vector<Line> lines;
    for (const int id : now->VIPprivilege) {
        if (const DRVipPrivilegeLib* privilege = TryGetVipPrevilegeById(id))
            lines.push_back(Compare(old, *privilege));
    }
    // Sort the lines: new privileges first, then improved ones, then unchanged ones.
    for (const auto type : {Line::Improved, Line::New})
        std::stable_partition(lines.begin(), lines.end(), [type](const Line& line) { return line.Type == type; });
    FillList("Content.VipPropList", lines, [](Widget& cell, const Line& line) {
        cell.SetPage("type", line.Type);
        cell.At("desc").SetText(line.Text);
        cell.At("more.AddText").SetText(line.Increase);
    });
}

}
