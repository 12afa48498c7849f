/*
 * Runs the page on which a hero, its weapon and its skills are upgraded. Bind connects the panels
 * and the growth events; OnOpened then decides from the form's data whether the hero counts as
 * owned, and Refresh fills the panels. Successful upgrades play their effects and go through
 * Refresh, which reads the hero again and compares it with m_ShownHero to count numbers up and
 * list gains. Refresh must therefore store the new state last. Popups for completed stars and
 * breakthroughs follow one second later.
 */
#include "game/meta/heroes/role_equip_cultivate_form.h"

#include "engine/app/texts.h"
#include "engine/draw/model_view.h"
#include "game/core/asset_ids.h"
#include "game/core/common_utility.h"
#include "game/core/enums/attributes.h"
#include "game/core/enums/heroes.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/meta/heroes/growth_popups.h"
#include "game/meta/heroes/hero_dots.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/heroes/role_arms_panel.h"
#include "game/meta/heroes/role_formula.h"
#include "game/meta/heroes/role_info_banner.h"
#include "game/meta/heroes/role_panels.h"
#include "game/meta/heroes/role_skill_content_panel.h"
#include "game/meta/heroes/role_up_panel.h"
#include "game/sdk/reports.h"

namespace game {

constexpr UISoundId BreakthroughRewardsSound = 50102;

using engine::Text;

namespace {

// Page index of "panelSwitch" for the skills. OnReturn compares with it to decide between going
// back a step and closing the form.
constexpr int SkillPage = 3;
// Pairs each kind of red dot with the path of its marker. Kinds count from 1 and paths from 0, so
// RoleSkillPanelItem1 belongs to skills.0.
constexpr std::pair<RedTagTypeEnum, const char*> Dots[] = {
    {RedTagTypeEnum::RoleSwitchBtn, "bottomPanel.roleBtn.effect.effect"},
    {RedTagTypeEnum::WeaponSwitchBtn, "bottomPanel.armsBtn.effect.effect"},
    {RedTagTypeEnum::LevelUpSwitchBtn, "rolePanel.upBtnPanel.tabs.upLevel.effect.effect"},
    {RedTagTypeEnum::StarUpSwitchBtn, "rolePanel.upBtnPanel.tabs.upStar.effect.effect"},
    {RedTagTypeEnum::WeaponLevelUpSwitchBtn, "armsPanel.armsUpLevel.tabs.upLevel.effect.effect"},
    {RedTagTypeEnum::WeaponStarUpSwitchBtn, "armsPanel.armsUpLevel.tabs.upStar.effect.effect"},
    {RedTagTypeEnum::RoleInfoPanlSkillItem1, "rolePanel.roleInfoPanel.skills.0.redTag.effect"},
    {RedTagTypeEnum::RoleInfoPanlSkillItem2, "rolePanel.roleInfoPanel.skills.1.redTag.effect"},
    {RedTagTypeEnum::RoleInfoPanlSkillItem3, "rolePanel.roleInfoPanel.skills.2.redTag.effect"},
    {RedTagTypeEnum::RoleSkillPanelItem1, "skillContent.skills.0.redTag.effect"},
    {RedTagTypeEnum::RoleSkillPanelItem2, "skillContent.skills.1.redTag.effect"},
    {RedTagTypeEnum::RoleSkillPanelItem3, "skillContent.skills.2.redTag.effect"},
    {RedTagTypeEnum::RoleRewardBtn, "rolePanel.rewardBtn.redTag.effect"}};

// Opens a popup after one second, when the light effect has ended, even if the player has left the page by then.
template <class Data>
void OpenAfterEffect(UIFormId form, Data data)
{
    // The callback owns its data and holds no pointer to the form, so it can still run after the
    // form has closed.
    CommonUtility::DelayExecute(
        1, [form, data = std::move(data)] { The<engine::Forms>().Open(form, data); }, true);
}

// Needs an id for which the manager has a hero, because the result is dereferenced at once. It
// returns a copy, so Refresh can keep it as the earlier state for the next comparison.
VONewRoleInfo CurrentRole(int roleId) { return *The<NewRoleManager>().GetRoleInfo(roleId); }

}

std::any RoleEquipCultivateForm::Sample()
{
    // Source 0 is needed for the page of an owned hero, and two list entries are the least for
    // which the arrows can appear.
    return RoleEquipCultivateFormData{0, HeroId::Daric, {HeroId::Daric, HeroId::Julia}};
}

void RoleEquipCultivateForm::Bind()
{
    BindClick("backBtn", [this] { OnReturn(); });
    BindClick("btnLeft", UISounds::Click, [this] { m_Switch->SingleSwitch(-1); });
    BindClick("btnRight", UISounds::Click, [this] { m_Switch->SingleSwitch(1); });
    BindClick("rolePanel.rewardBtn", BreakthroughRewardsSound, [this] {
        The<engine::Forms>().Open(UIFormId::BreakthroughRewardForm,
                                  The<NewRoleManager>().GetRoleBreakthroughRewardInfo(m_Data.RoleId));
    });
    m_Switch = &Panel<RoleSwitchList>("topPanel");
    m_Switch->OnSwitch = [this](int roleId) { OnRoleSwitch(roleId); };
    m_Banner = &Panel<RoleInfoBanner>("rolePanel.roleInfoPanel");
    // The handler reads m_Skills when a skill is clicked, so it can be set here although that
    // pointer is only assigned further down.
    m_Banner->OnSkill = [this](int index) {
        PlayUISound(UISounds::HeroSkill);
        Root().SetPage("panelSwitch", SkillPage);
        m_Skills->Open(index);
    };
    m_Skills = &Panel<RoleSkillContentPanel>("skillContent");
    m_UpgradePanel = &Panel<RoleUpPanel>("rolePanel.upBtnPanel");
    m_Arms = &Panel<RoleArmsPanel>("armsPanel");
    m_NotOwnedPanel = &Panel<RoleBottomArmsPanel>("lockInfo");
    m_NotOwnedPanel->Jump = &Panel<JumpPanel>("JumpPanel");
    m_Bottom = &Panel<RoleBottomPanel>("bottomPanel");
    // The bottom panel's page number is used directly as the page of "panelSwitch", so the two
    // must keep the same order. Only a change to the weapon page, 1, is reported.
    m_Bottom->OnPage = [this](int page) {
        constexpr int ArmsPage = 1;
        Root().SetPage("panelSwitch", page);
        if (page == ArmsPage)
            Fire(ClickReport{CommonUtility::GetRoleId2Index(m_Data.RoleId, 35, 3),
                             Format("角色：{0}切换到装备界面", m_Data.RoleId), 1});
    };
    BindGrowth();
}

void RoleEquipCultivateForm::BindGrowth()
{
    OnSuccess<DBRoleLevelUpEvent>([this](const auto&) { ShowUpgrade("levelUpEffect"); });
    OnSuccess<DBRoleStarUpEvent>([this](const auto& event) {
        ShowUpgrade("starUpEffect");
        // A mere phase of a star ends here, after the effect and the new values. Only a completed
        // star goes on to the popup, which compares the state stored in the event with the current
        // one.
        if (!event.IsUp) return;
        m_UpgradePanel->StopTouch();
        PlayLightEffect("breakthroughEffect_2");
        OpenAfterEffect(UIFormId::UpgradeSuccessTipsForm,
                        UpgradeSuccessTipsFormData{{*event.NewPrevRoleInfo, CurrentRole(event.RoleId)}});
    });
    OnSuccess<DBRoleBreakThroughEvent>([this](const auto& event) { BreakThrough(event); });
    OnSuccess<DBRoleWeaponLevelUpEvent>([this](const auto& event) {
        if (event.Type == LevelWay::Breakthrough) PlayLightEffect("breakthroughEffect");
        ShowUpgrade("levelUpEffect");
    });
    OnSuccess<DBRoleWeaponStarUpEvent>([this](const auto& event) {
        ShowUpgrade("starUpEffect");
        // Phase 0 after the upgrade means that a star has just been completed. With any other
        // phase the normal star effect is enough and no popup opens.
        if (event.Role.WeaponStarPhase != 0) return;
        m_Arms->StopTouch();
        PlayLightEffect("breakthroughEffect_2");
        OpenAfterEffect(UIFormId::WeaponStarUpSuccessTipsForm,
                        WeaponStarUpSuccessTipsFormData{event.RoleId,
                                                        event.NewPrevRoleInfo->WeaponInfo.WeaponMaxLevel,
                                                        CurrentRole(event.RoleId).WeaponInfo});
    });
    // Shared by the skill and chip events, which change the hero without a light effect or figure
    // animation. The handlers capture it by value, because this local variable is gone when they
    // run. A null tip shows no text.
    const auto changed = [this](const char* tip) {
        m_IsCanUpLoadArchives = true;
        if (tip) CommonUtility::FlyUIText(Text(tip));
        Refresh();
    };
    OnSuccess<DBRoleSkillLevelUpEvent>([changed](const auto&) { changed(nullptr); });
    OnSuccess<DBRoleSkillLevelReSetEvent>([changed](const auto&) { changed("text_Skillupgrade_reset"); });
    OnSuccess<DBSkillChipRelatedEvent>([changed](const auto& event) {
        changed(event.notifyEnum == ChipNotifyEnum::BUY ? "text_chip_Buy" : nullptr);
    });
    OnSuccessOrTip<DBReceiveBreakthroughRewardEvent>([this](const auto&) { Refresh(); });
}

void RoleEquipCultivateForm::OnOpened()
{
    m_Data = Need<RoleEquipCultivateFormData>();
    const auto& heroes = The<NewRoleManager>();
    // Source 0 alone is not enough: the hero must also be in the save data. The hero list opens
    // missing heroes with source 2, which leads to the view for heroes not owned.
    m_IsOwn = m_Data.InterfaceSource == 0 && heroes.GetDBRoleInfo(m_Data.RoleId);
    std::erase_if(m_Data.RoleList, [&](int id) { return !heroes.GetDBRoleInfo(id); }); // the arrows lead to them
    // With no earlier hero, the first Refresh passes no earlier state to the panels, lists no
    // gains and binds the red dots.
    m_ShownHero.reset();
    m_IsSkillArriving = m_IsCanUpLoadArchives = false;
    Root().SetPage("mask", 0);
    Root().SetPage("isOwn", m_IsOwn);
    Root().SetPage("hasOthers", m_IsOwn && m_Data.RoleList.size() > 1);
    m_Switch->Show(m_IsOwn ? m_Data.RoleList : std::vector<int>{}, m_Data.RoleId);
    // The flag serves as a page number: false chooses page 0, the hero, and true chooses page 1,
    // the weapon.
    m_Bottom->Choose(m_Data.IsWeapon);
    CheckGuide();
}

void RoleEquipCultivateForm::OnClosed()
{
    // The gains panel is removed here too, so it does not depend on its "leave" animation coming
    // to an end.
    m_ShownHero.reset();
    if (m_Gains) m_Gains->Remove();
}

void RoleEquipCultivateForm::OnRoleSwitch(int roleId)
{
    // The new id no longer matches m_ShownHero, so Refresh shows this hero without counting up and
    // binds the red dots again. A skill icon still on its way belonged to the previous hero, hence
    // the reset of the flag.
    m_Data.RoleId = roleId;
    m_IsSkillArriving = false;
    Refresh();
}

void RoleEquipCultivateForm::OnReturn()
{
    At("backBtn").IgnoreDoubleTap(); // each page leads back to another one
    if (Root().PageIndex("panelSwitch") == SkillPage) {
        // True means that the skill panel has gone back a step itself, so this page stays as it
        // is. Otherwise the player returns to page 0, and a further press closes the form.
        if (m_Skills->GoBack()) return;
        PlayUISound(UISounds::BackToHero);
        return m_Bottom->Choose(0);
    }
    // Sent once on closing, however many upgrades were made during the visit.
    if (m_IsCanUpLoadArchives) Fire(ArchiveUploadRequest{});
    PlayUISound(UISounds::CloseTeam);
    Fire(ClickReport{27, Format("角色：{0}，退出角色装备界面", m_Data.RoleId), 1});
    CloseForm();
}

void RoleEquipCultivateForm::Refresh()
{
    const VONewRoleInfo role = m_IsOwn ? CurrentRole(m_Data.RoleId) : VONewRoleInfo(m_Data.RoleId, true);
    const bool isSame = m_ShownHero && m_ShownHero->RoleId == role.RoleId;
    // Points into m_ShownHero, so m_ShownHero must not be assigned until the panels and ShowGains
    // have used it. A different hero gives null, because counting from another hero's values would
    // make no sense.
    const VONewRoleInfo* before = isSame ? &*m_ShownHero : nullptr;
    At("roleSpine.rolespine").SetPicture(role.RoleVertan);
    m_Banner->Show(role, before, m_IsSkillArriving);
    m_Skills->Show(role, m_IsOwn);
    if (m_IsOwn) {
        std::erase(The<NewRoleManager>().GetNewRoleIdList, role.RoleId); // the hero is no longer marked as new
        m_UpgradePanel->Show(role, false);
        m_Arms->Show(role, before);
        // The star tab is chosen only on the first fill. Later refreshes, for instance after an
        // upgrade, leave the player's choice of tab alone.
        if (IsFirstFill() && m_Data.IsStar) m_Data.IsWeapon ? m_Arms->ShowStars() : m_UpgradePanel->ShowStars();
    } else {
        m_NotOwnedPanel->Show(role);
    }
    // The dots are bound to a hero id, so a refresh of the same hero can keep them.
    if (!isSame) BindDots();
    if (isSame) ShowGains(*before, role);
    m_ShownHero = role;
}

void RoleEquipCultivateForm::BindDots()
{
    for (const auto& [kind, path] : Dots) {
        Widget* marker = Root().Find(path);
        if (!marker) continue; // the hero has fewer skills than there are markers
        if (m_IsOwn)
            BindHeroDot(m_Scope, m_Data.RoleId, kind, *marker);
        else
            marker->SetVisible(false);
    }
}

// ---- Upgrades

void RoleEquipCultivateForm::PlayLightEffect(const char* effect) { At("roleSpine").At(effect).PlayEffect(); }

// Expects the save data to contain the upgrade already, because Refresh reads the hero again and
// finds the difference to m_ShownHero.
void RoleEquipCultivateForm::ShowUpgrade(const char* effect)
{
    m_IsCanUpLoadArchives = true;
    PlayLightEffect(effect);
    PlayFigureAni();
    Refresh();
}

void RoleEquipCultivateForm::ShowGains(const VONewRoleInfo& before, const VONewRoleInfo& now)
{
    using enum AttributeTypeEnum;
    std::vector<std::string> lines;
    // Relies on m_Gains being empty once its widget is removed. For another hero the next line
    // then takes a new starting state. For the same hero the old one stays: if HP goes from 100 to
    // 120 and soon to 150, the panel shows 20 first and then 50.
    if (m_Gains && m_HeroBeforeGains.RoleId != now.RoleId) m_Gains->Remove();
    // otherwise a quick upgrade adds its gains to those that are still shown
    if (!m_Gains) m_HeroBeforeGains = before;
    const VOAttributeInfo previous = RoleFormula::GetRoleTotalAttributeInfo(m_HeroBeforeGains),
                          current = RoleFormula::GetRoleTotalAttributeInfo(now);
    for (const auto& [type, title] : {std::pair{HP, "text_role_point_hp"},
                                      {ATTACK, "text_role_point_attack"},
                                      {DEFENSE, "text_role_point_defense"}}) {
        const int gain = int(current.GetValue(type) - previous.GetValue(type));
        if (gain > 0) lines.push_back(Format("{0}  +  {1}", Text(title), gain));
    }
    // Changes that raise none of the three attributes end here and leave a panel that is still
    // shown untouched.
    if (lines.empty()) return;
    if (!m_Gains) {
        m_Gains = &Root().Add("Ui_RoleEquipCultivate/PropertyEffect");
        m_Gains->Play("come");
    }
    m_Gains->At("PropertyEffect").SetCells(int(lines.size()), [&](int i, Widget& cell) {
        cell.At("UpKey").SetText(lines[size_t(i)]);
    });
    // The callback holds a Ref and tests it, because the panel may have been removed earlier by a
    // hero change or by OnClosed.
    m_Gains->Play("leave", [shown = m_Gains] {
        if (shown) shown->Remove();
    });
}

void RoleEquipCultivateForm::PlayFigureAni()
{
    // Length of the upgrade animation in seconds. Holding the upgrade button does not restart the animation.
    constexpr double pose = 2;
    const double now = The<engine::Clock>().RealTime();
    engine::Figure* figure = At("roleSpine.rolespine").GetFigure();
    // If the animation starts at 10.0, calls before 12.0 are ignored. Without a figure the end
    // time stays unchanged, so a later call can still start it.
    if (!figure || now < m_AnimationEndTime) return;
    m_AnimationEndTime = now + pose;
    figure->Clear();
    figure->Play("Show");
    figure->Queue("Idle", true);
}

// Darkens the page around the hero, plays the light effect, then opens a popup with the result.
void RoleEquipCultivateForm::BreakThrough(const DBRoleBreakThroughEvent& event)
{
    // Must be set before ShowUpgrade, whose Refresh hands the flag to the banner. It stays true
    // until PlayUnLockSkillAni, a hero change or another breakthrough resets it.
    m_IsSkillArriving = event.SkillHandleType == event.UnlocksSkill;
    Root().SetPage("mask", 1);
    PlayLightEffect("levelUpEffect");
    ShowUpgrade("breakthroughEffect");
    const VONewRoleInfo now = CurrentRole(event.RoleId);
    RoleLevelUpSuccessTipsFormData data{{*event.NewPrevRoleInfo, now}, {}, event.SkillHandleType};
    // With skill id 0 the list stays empty. Otherwise the skill is taken from the hero after the
    // breakthrough.
    if (event.SkillId > 0) data.VORoleSkillInfoList = {now.GetSkillInfoBySkillGroup(event.SkillId)};
    CommonUtility::DelayExecute(
        1,
        [page = Ref<Widget>(&Root()), data] {
            // The page may be gone after the delay, so the mask is only cleared if it still
            // exists. The popup opens in both cases.
            if (page) page->SetPage("mask", 0);
            The<engine::Forms>().Open(UIFormId::RoleLevelUpSuccessTipsForm, data);
        },
        true);
}

Widget& RoleEquipCultivateForm::GetSkillPos(int skillId) { return m_Banner->GetSkillPos(skillId); }

void RoleEquipCultivateForm::PlayUnLockSkillAni()
{
    // From now on a Refresh no longer tells the banner to wait for the icon.
    m_IsSkillArriving = false;
    m_Banner->UnLockAni();
}

}
