/*
 * Fills and drives the popups around upgrades of heroes and weapons: a question before a
 * breakthrough, results with values that count up, a gallery of weapon looks and a list of
 * rewards. The forms read their typed data with Need, and Sample returns an example of the same
 * type. The hero results turn an old and a new state into Gain entries with GainsOf and show them
 * as GainRow cells. Closing the result of a breakthrough that unlocked a skill starts a chain: the
 * icon flies to the hero's page, the page plays its animation, and then the popup closes.
 */
#include "game/meta/heroes/growth_popups.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "engine/gui/tweens.h"
#include "engine/motion/tween.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/attributes.h"
#include "game/core/enums/heroes.h"
#include "game/core/form_ids.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/data/tables.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/heroes/role_equip_cultivate_form.h"
#include "game/meta/heroes/role_formula.h"
#include "game/meta/items/cost_cell.h"
#include "game/save/views/pictures.h"

#include <algorithm>
#include <array>

namespace game {

constexpr UISoundId CancelBreakthroughSound = 30205;
constexpr UISoundId SkillDetailsSound = 50301;
constexpr UISoundId CloseSkillSound = 50302;
constexpr int DaricsCrossbow = 10010; // id of a weapon in NewWeaponBase.tsv

using engine::Text;

namespace {

// One line of a result list. Title is a text key, which GainRow turns into the shown text.
struct Gain {
    const char* Title;
    int Before, Now;
};

// `min`: minimum change for a value to be listed; for attack always 1.
std::vector<Gain> GainsOf(const std::vector<VONewRoleInfo>& roles, int min)
{
    // Entry 0 is the old state and entry 1 the new one. With fewer than two entries, at() throws.
    const VONewRoleInfo &before = roles.at(0), &now = roles.at(1);
    const auto value = [](const VONewRoleInfo& role, AttributeTypeEnum type) {
        // The cast drops fractions, so rows compare and show whole numbers: 10.2 and 10.9 both
        // count as 10.
        return int(RoleFormula::GetRoleTotalAttributeInfo(role).GetValue(type));
    };
    using enum AttributeTypeEnum;
    std::vector<Gain> gains;
    // The size of the change decides, not its direction, so a loss is listed too. With min 2, hp
    // going from 100 to 101 is left out, while attack going from 100 to 101 is listed because its
    // own threshold is 1.
    const auto add = [&gains](const Gain& gain, int from) {
        if (std::abs(gain.Now - gain.Before) >= from) gains.push_back(gain);
    };
    add({"text_role_3_info_levellimt", before.RoleMaxLevel, now.RoleMaxLevel}, min);
    add({"text_role_attribute_attack", value(before, ATTACK), value(now, ATTACK)}, 1);
    add({"text_role_attribute_attackspeed", value(before, ATTACK_SPEED), value(now, ATTACK_SPEED)}, min);
    add({"text_role_attribute_hp", value(before, HP), value(now, HP)}, min);
    return gains;
}

// Shows an attribute before and after the upgrade. The rows appear one after the other, and the new value counts up.
class GainRow : public View {
public:
    using View::View;
    // Times the row by its index. Row 2 appears after 0.2 s, starts to count at 0.45 s and reaches
    // its final value 0.6 s later. Both steps use real time and belong to m_Scope.
    void Show(const Gain& gain, int index)
    {
        const float start = 0.1f * float(index);
        At("title").SetText(Text(gain.Title));
        At("original").SetText(std::to_string(gain.Before));
        // Stays empty until the count begins; otherwise the row would show its final or an earlier
        // value first.
        At("now").SetText("");
        // Hides the row while it waits for its turn, so that later rows do not stand there before
        // OpenAni plays.
        Root().SetAlpha(0);
        m_Scope.After(
            start, [this] { Root().Play("OpenAni"); }, engine::Time::Real);
        // Counts up from 0, not from the old value, which is shown beside it.
        engine::TweenTo(
            m_Scope, [] { return 0; }, [this](int value) { At("now").SetText(std::to_string(value)); }, gain.Now,
            0.6f)
            .Delay(start + 0.25f)
            .RealTime();
    }
};

// Used by the star result and by the gallery, so both agree on which stars have an effect text.
constexpr int WeaponEffectStars[] = {1, 3, 5}; // stars at which a weapon gains a special effect

// Builds the text of the effect that the hero's weapon gains at this star. The weapon comes from
// the hero's table row, so the hero need not be owned.
std::string WeaponEffectText(int roleId, int star)
{
    const int skill = GetDRWeaponBaseNew(GetDRRoleBaseNew(roleId).RoleWeapon).SkillGroup;
    // The feature rows are numbered one higher than the stars: star 3 reads row 4. The text key
    // uses the star itself, so hero 7 at star 3 gives text_sp_weapon_7_3. Range is passed as the
    // argument of that text.
    return Text(Format("text_sp_weapon_{0}_{1}", roleId, star), GetDRWeaponFeatureNew(skill, star + 1).Range);
}

// Shows a skill's icon, level, name and description.
void ShowSkill(Widget& item, const VONewRoleSkillInfo& skill)
{
    item.At("SkillIcon").SetPicture(skill.SkillIcon);
    item.At("SkillLevelText").SetText("LV." + std::to_string(skill.SkillLevel));
    item.At("SkillNameText").SetText(skill.SkillName);
    item.At("SkillDescText").SetText(skill.SkillDesc);
}

// Returns the same hero at two neighbouring levels, old state first, which is the order that
// GainsOf and the forms expect.
std::vector<VONewRoleInfo> SampleSteps(int level, int star)
{
    return {VONewRoleInfo(HeroId::Daric, level, star, 3, 0, 1),
            VONewRoleInfo(HeroId::Daric, level + 1, star, 3, 0, 1)};
}

}

// ---- Confirmation of a breakthrough

std::any RoleLevelUpTipsForm::Sample()
{
    const auto steps = SampleSteps(5, 0);
    VONewRoleSkillInfo skill = steps[0].SkillInfoList[0];
    // A locked skill makes the sample show the title for a new skill.
    skill.IsUnlock = false;
    return RoleLevelUpTipsFormData{
        steps[0].RoleName, {steps[0].RoleCE, steps[1].RoleCE}, steps[0].UpgradeItemList, {skill}, {}};
}

void RoleLevelUpTipsForm::Bind()
{
    BindCloseButton("CancelBtn", CancelBreakthroughSound);
    BindClick("SureBtn", [this] {
        // Takes a copy, because the action is called after CloseForm and must not depend on the
        // form's data at that point.
        const auto confirm = Need<RoleLevelUpTipsFormData>().ConfirmAction;
        CloseForm();
        // ConfirmAction may be left empty; calling an empty std::function would throw.
        if (confirm) confirm();
    });
}

// RoleCEList must hold two values, old power first. SkillInfoList may be empty; then ShowType
// stays on page 0 and the skill's widgets are not filled. Of several skills, the first one is
// shown.
void RoleLevelUpTipsForm::OnOpened()
{
    const auto& data = Need<RoleLevelUpTipsFormData>();
    Root().SetPage("ShowType", !data.SkillInfoList.empty());
    At("BattleText.RoleNameText").SetText(data.RoleName);
    At("BattleText.BattleNum1Text").SetText(std::to_string(data.RoleCEList.at(0)));
    At("BattleText.BattleNum2Text").SetText(std::to_string(data.RoleCEList.at(1)));
    if (!data.SkillInfoList.empty()) {
        const VONewRoleSkillInfo& skill = data.SkillInfoList[0];
        // IsUnlock describes the skill before the breakthrough: a locked skill is announced as
        // new, an open one as improved.
        At("skilltitle").SetText(Text(skill.IsUnlock ? "text_role_4_info_sameskill" : "text_role_4_info_newskill"));
        ShowSkill(At("UnlockSkill"), skill);
    }
    FillList<CostCell>("CostList", data.ConsumeItemInfoList);
    CheckGuide();
}

// ---- Result of a breakthrough

std::any RoleLevelUpSuccessTipsForm::Sample()
{
    const auto steps = SampleSteps(5, 0);
    return RoleLevelUpSuccessTipsFormData{steps, {steps[1].SkillInfoList[0]}, DBRoleBreakThroughEvent::UnlocksSkill};
}

void RoleLevelUpSuccessTipsForm::Bind()
{
    BindClick("mainPanel.close", [this] { OnCloseClick(); });
}

// Sets up both phases of the popup: the panel that is visible now, and the icon and mask that stay
// hidden until FlyTo shows them.
void RoleLevelUpSuccessTipsForm::OnOpened()
{
    const auto& data = Need<RoleLevelUpSuccessTipsFormData>();
    Widget& panel = At("mainPanel");
    panel.SetVisible(true);
    At("unLockSkill").SetVisible(false);
    At("mask").SetVisible(false);
    // Once FlyTo shows the mask, it takes the touches during the flight. OnCloseClick switches
    // this off again after the icon has landed, so it has to be restored for the next opening.
    At("mask").SetTouchable(true);
    panel.SetPage("ShowType", !data.VORoleSkillInfoList.empty());
    if (!data.VORoleSkillInfoList.empty()) {
        ShowSkill(panel.At("SkillItem"), data.VORoleSkillInfoList[0]);
        // The heading joins the hero's name and a text chosen by ShowType, so ShowType has to
        // match the skill in the list.
        panel.At("SkillTipsText")
            .SetText(data.VORoleInfoList.at(1).RoleName + " · " +
                     Text(data.ShowType == DBRoleBreakThroughEvent::UnlocksSkill
                              ? "text_roleupgrade_SkillunlockSuccess"
                              : "text_role_4_info_sameskill"));
        // The flying icon gets its picture here; FlyTo only places and moves it.
        At("unLockSkill.SkillIcon").SetPicture(data.VORoleSkillInfoList[0].SkillIcon);
    }
    // The threshold of 2 hides changes of 1 in the level limit, attack speed and hp. Attack is
    // still listed from 1.
    FillList("mainPanel.PropertyList", GainsOf(data.VORoleInfoList, 2),
             [this](Widget& cell, const Gain& gain, int index) { ViewOf<GainRow>(cell).Show(gain, index); });
    CheckGuide();
}

// Closes at once unless a skill was unlocked and the hero's page is there as a target for the
// flight.
void RoleLevelUpSuccessTipsForm::OnCloseClick()
{
    const auto& data = Need<RoleLevelUpSuccessTipsFormData>();
    // The cast gives null when no page is found, and that case is handled by the early return
    // below.
    auto* page = dynamic_cast<RoleEquipCultivateForm*>(The<engine::Forms>().Find(UIFormId::RoleEquipCultivateForm));
    if (data.ShowType != DBRoleBreakThroughEvent::UnlocksSkill || !page) return CloseForm();
    PlayUISound(UISounds::HeroSkill);
    // An unlocking ShowType needs an entry in VORoleSkillInfoList; at() throws if the list is
    // empty.
    Widget& target = page->GetSkillPos(data.VORoleSkillInfoList.at(0).SkillId);
    // The icon lands 0.55 s after the click (0.3 s delay and 0.25 s flight). The page or its
    // button may be gone by then, so both are held as Ref and tested before use instead of being
    // kept as plain pointers.
    FlyTo(target, [this, page = Ref<engine::Form>(page), skillButton = Ref<Widget>(&target)] {
        if (page) static_cast<RoleEquipCultivateForm*>(page.Get())->PlayUnLockSkillAni();
        At("mask").SetTouchable(false); // the hero's page can be used while the icon still shines
        // Leaves the icon on the button for 1.5 s, then ends the popup. The check below can end it
        // sooner.
        m_Scope.After(
            1.5f, [this] { CloseForm(); }, engine::Time::Real);
        // Looks at the button ten times a second, so the icon does not hang over a different tab
        // for long.
        m_Scope.Every(
            0.1f,
            [this, skillButton] {
                // the player has changed the tab or closed the page
                if (!skillButton || !skillButton->IsShown()) CloseForm();
            },
            engine::Time::Real);
    });
}

// Moves the copy of the skill icon from the panel to the given button and calls onArrival when it
// lands. The start and target are converted to coordinates of Root, because the icon, the panel
// and the button sit in different parents.
void RoleLevelUpSuccessTipsForm::FlyTo(Widget& skillButton, std::function<void()> onArrival)
{
    Widget& skill = At("unLockSkill");
    const engine::Vec2 half{skill.Width() / 2, skill.Height() / 2};
    // Puts the middle of the flying icon on the icon in the panel, so that it seems to lift off
    // from there. This is read before the panel is hidden.
    skill.SetMiddle(At("mainPanel.SkillItem.SkillIcon").PointIn(Root(), half));
    skill.SetVisible(true);
    skill.Play("shine");
    At("mask").SetVisible(true);
    At("mainPanel").SetVisible(false);
    const Widget& icon = skillButton.At("skillIcon");
    // Takes the middle of the button's icon and subtracts half the size of the flying icon, so
    // that their middles meet. With a middle at (400, 300) and a flying icon of 80 by 80, the
    // target is (360, 260).
    const engine::Vec2 target = icon.PointIn(Root(), {icon.Width() / 2, icon.Height() / 2}) - half;
    engine::MoveTo(m_Scope, skill, target, 0.25f)
        .Delay(0.3f)
        .Ease(engine::Ease::InOutCubic)
        .RealTime()
        .Then([this, onArrival] {
            PlayUISound(UISounds::ToBattle);
            At("unLockSkill").PlayEffect();
            onArrival();
        });
}

// ---- New stars

std::any UpgradeSuccessTipsForm::Sample()
{
    // Both states have level 25 and differ only in their star, 0 and 1, so the listed changes come
    // from the star alone.
    return UpgradeSuccessTipsFormData{
        {VONewRoleInfo(HeroId::Daric, 25, 0, 3, 0, 1), VONewRoleInfo(HeroId::Daric, 25, 1, 3, 0, 1)}};
}

void UpgradeSuccessTipsForm::Bind() { BindCloseButton("close", UISounds::Click); }

void UpgradeSuccessTipsForm::OnOpened()
{
    const auto& roles = Need<UpgradeSuccessTipsFormData>().VORoleInfos;
    // With a threshold of 1, any change in whole numbers is listed, unlike after a breakthrough.
    FillList("propertyBannerList", GainsOf(roles, 1),
             [this](Widget& cell, const Gain& gain, int index) { ViewOf<GainRow>(cell).Show(gain, index); });
    At("RoleImage").SetPicture(Pictures::Address("Icon_Role/role_HalfIcon_", roles.at(1).RoleId, "1"));
    At("RoleNameText").SetText(roles.at(1).RoleName);
    // The star number is used directly as the page index, so the control needs a page for star 0
    // as well.
    At("qualityStarBanner").SetPage(roles.at(1).RoleStar);
}

std::any WeaponStarUpSuccessTipsForm::Sample()
{
    return WeaponStarUpSuccessTipsFormData{HeroId::Daric, 25, VONewWeaponInfo(DaricsCrossbow, 20, 1)};
}

void WeaponStarUpSuccessTipsForm::Bind() { BindCloseButton("close", UISounds::Click); }

void WeaponStarUpSuccessTipsForm::OnOpened()
{
    const auto& data = Need<WeaponStarUpSuccessTipsFormData>();
    const VONewWeaponInfo& weapon = data.WeaponInfo;
    // The weapon has a single fixed row instead of a list. WeaponInfo holds only the new state, so
    // the old limit arrives separately in BeforeLvLimit.
    ViewOf<GainRow>(At("PropertyItem"))
        .Show({"text_role_3_info_levellimt", data.BeforeLvLimit, weapon.WeaponMaxLevel}, 0);
    At("WeaponIcon").SetPicture(weapon.WeaponIcon);
    At("WeaponNameText").SetText(weapon.WeaponName);
    At("WeaponDescriptionText").SetText(weapon.GetWeaponDesc(data.RoleId));
    At("StarBanner").SetPage(weapon.WeaponStar);
    // At stars 1, 3 and 5 the page with the effect is shown. At star 2 or 4 the page is 0 and the
    // text is cleared, so nothing remains from an earlier opening.
    const bool hasEffect = Contains(WeaponEffectStars, weapon.WeaponStar);
    Root().SetPage("hasTrick", hasEffect);
    At("UnlockDescriptionText").SetText(hasEffect ? WeaponEffectText(data.RoleId, weapon.WeaponStar) : "");
}

std::any WeaponUpgradeGalleryForm::Sample()
{
    return WeaponUpgradeGalleryData{VONewWeaponInfo(DaricsCrossbow, 20, 2), HeroId::Daric};
}

void WeaponUpgradeGalleryForm::Bind()
{
    BindCloseButton("bg", CloseSkillSound);
    BindCloseButton("window.CloseBtn", CloseSkillSound);
}

// Fills one entry per look of the weapon and marks the one in use. An entry describes the weapon
// as it would be at that tier's star, whatever star it has now.
void WeaponUpgradeGalleryForm::Refresh()
{
    const auto& data = Need<WeaponUpgradeGalleryData>();
    const VONewWeaponInfo& weapon = data.VoNewWeaponInfo;
    const std::array tiers{0, 1, 3, 5}; // stars at which the weapon's appearance changes
    // Finds the highest tier that the weapon has reached: upper_bound gives the first tier above
    // the star, and prev steps back one. Star 4 finds 5 and returns 3; star 5 finds the end and
    // returns 5. The leading 0 ensures that there is a tier to step back to for star 0.
    const int now = *std::prev(std::upper_bound(tiers.begin(), tiers.end(), weapon.WeaponStar));
    FillList("window.WeaponList", tiers, [&](Widget& cell, int star, int index) {
        // A temporary weapon at the tier's star, needed only for the icon and name of that look.
        const VONewWeaponInfo look(weapon.WeaponId, weapon.WeaponMinLevel, star);
        cell.SetPage("EquipCtrl", star == now);
        cell.SetPage("UnlockCtrl", star > now);
        // Details start closed. Later refreshes leave this page alone, so entries that the player
        // has opened stay open.
        if (IsFirstFill()) cell.SetPage("ShowDetailsCtrl", 0);
        cell.At("WeaponIcon").SetPicture(look.WeaponIcon);
        cell.At("StarBanner").SetPage(star);
        cell.At("WeaponText").SetText(look.WeaponName);
        // Uses the player's weapon and not `look`, so all entries show the description for its
        // current state.
        cell.At("WeaponDetails.WeaponDescribeText").SetText(weapon.GetWeaponDesc(data.roleId));
        // The inner list is addressed by a path that contains the index of its entry.
        FillList("window.WeaponList." + std::to_string(index) + ".WeaponDetails.UnlockTipsList", WeaponEffectStars,
                 [&](Widget& row, int effectStar) {
                     // Compares with the star of the entry, not of the weapon: the entry for star
                     // 3 marks the effects of stars 1 and 3 as unlocked and that of star 5 as
                     // locked.
                     row.SetPage("UnlockCtrl", star >= effectStar);
                     row.At("UnlockTipsText").SetText(WeaponEffectText(data.roleId, effectStar));
                 });
        // The click happens after Refresh has returned, so the index is captured by value.
        cell.OnClick([this, index] { ToggleDetails(index); });
    });
}

void WeaponUpgradeGalleryForm::ToggleDetails(int index)
{
    PlayUISound(UISounds::Click);
    Widget &list = At("window.WeaponList"), &cell = list.Cell(index);
    // Page 0 is closed and page 1 open; negating the current index switches between them.
    cell.SetPage("ShowDetailsCtrl", !cell.PageIndex("ShowDetailsCtrl"));
    cell.IgnoreDoubleTap();
    // Runs after the page has changed, so the scrolling applies to the entry in its new state.
    list.ScrollTo(index, false, true);
}

// ---- Rewards for breakthroughs

std::any BreakthroughRewardForm::Sample()
{
    // Takes its data from the manager instead of building an example.
    return The<NewRoleManager>().GetRoleBreakthroughRewardInfo(HeroId::Daric);
}

void BreakthroughRewardForm::Bind()
{
    BindCloseButton("bg", CloseSkillSound);
    BindCloseButton("window.x_Btn", CloseSkillSound);
    On<DBReceiveBreakthroughRewardEvent>([this](const auto& event) {
        // A click only sends the request. The form closes when the success event arrives and stays
        // open after a failure.
        if (event.ResponseResult == DBResponseResultEnum::SUCCESS) CloseForm();
    });
}

// The list of received states runs parallel to the list of rewards and needs an entry for each
// one; at() throws if it is shorter.
void BreakthroughRewardForm::Refresh()
{
    const auto& data = Need<VOBreakthroughRewardInfo>();
    FillList("window.rewardList", data.BreakthroughRewardList,
             [&](Widget& cell, const VOItemInfo& reward, int index) {
                 cell.SetPage("receiveStatus", data.BreakthroughRewardReceivedState->at(size_t(index)));
                 // Players see the rewards numbered from 1, while the manager is called with the
                 // index from 0.
                 cell.At("content").SetValues(index + 1);
                 cell.At("icon").SetPicture(reward.Icon);
                 cell.At("num").SetText("×" + std::to_string(reward.Num));
                 // Copies the hero's id and the index, because `data` is a local reference that no
                 // longer exists when the click comes.
                 cell.OnClick([role = data.RoleId, index] {
                     PlayUISound(SkillDetailsSound);
                     The<NewRoleManager>().ReceiveBreakthroughReward(role, index);
                 });
             });
}

}
