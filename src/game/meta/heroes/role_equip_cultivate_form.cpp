#include "game/meta/heroes/role_equip_cultivate_form.h"

#include "engine/app/texts.h"
#include "game/core/common_utility.h"
#include "game/core/dialogs.h"
#include "game/data/config/game_config.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/heroes/role_formula.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/prop_info_data.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/views/pictures.h"
#include "game/save/views/role_view.h"
#include "game/ui/number_text.h"

#include <algorithm>

namespace game {

using engine::Text;

// ---- The next step

namespace {
struct Way {
    RoleTryUpResultEnum (NewRoleManager::*Check)(int, std::string&) const;
    void (NewRoleManager::*Go)(int);
    const char* Text;
    int Sound;
};
using M = NewRoleManager;
constexpr Way Levels[] = {{&M::IsCanRoleLevelUp, &M::RoleLevelUpOnce, "text_role_1_btn_levelup", 50106},
                          {&M::IsCanWeaponLevelUp, &M::WeaponLevelUp, "text_role_1_btn_levelup", 50106}};
constexpr Way Breaks[] = {
    {&M::IsCanRoleBreakThrough, &M::RoleBreakThrough, "text_role_1_btn_breakthrough", 30205},
    {&M::IsCanWeaponBreakThrough, &M::WeaponBreakThrough, "text_role_1_btn_breakthrough", 30205}};
constexpr Way Stars[] = {{&M::IsCanRoleStarUp, &M::RoleStarUpOnce, "text_role_1_btn_risestar", 50109},
                         {&M::IsCanWeaponStarUp, &M::WeaponStarUp, "text_role_1_btn_risestar", 50109}};

const Way& WayOf(int roleId, bool isWeapon, bool isStar)
{
    const auto& roles = The<NewRoleManager>();
    if (isStar) return Stars[isWeapon];
    const bool isBreak = isWeapon ? roles.IsWeaponNeedBreakThrough(roleId) : roles.IsRoleNeedBreakThrough(roleId);
    return (isBreak ? Breaks : Levels)[isWeapon];
}
}

void RoleUpPanel::Bind()
{
    Tabs("tabs", {"upLevel", "upStar"}, [this](int) {
        if (m_RoleId) Refresh();
    });
    Hold("upBtn", [this] { return Up(); });
}

void RoleUpPanel::SetInfo(int roleId, bool isWeapon)
{
    const bool isOther = roleId != m_RoleId || isWeapon != m_IsWeapon;
    m_RoleId = roleId;
    m_IsWeapon = isWeapon;
    if (!isOther) return Refresh();
    StopHold(); // it was meant for the other
    Choose("tabs", 0);
}

void RoleUpPanel::Refresh()
{
    const auto role = The<NewRoleManager>().GetUnlockRoleInfo(m_RoleId);
    if (!role) return;
    const VONewWeaponInfo& weapon = role->WeaponInfo;
    const bool isStar = Chosen("tabs") == 1;
    const Way& way = WayOf(m_RoleId, m_IsWeapon, isStar);
    std::string message;
    const auto result = (The<NewRoleManager>().*way.Check)(m_RoleId, message);
    using enum RoleTryUpResultEnum;
    const bool isStuck = result != Success && result != PropInsufficient;
    At("upBtn").SetPage("CtrlEnable", result == Success);
    At("upBtn.btnContent").SetText(Text(way.Text));
    At("upBtn").SetPage("CtrlMode", isStar && !isStuck);
    At("upBtn.level")
        .SetText(Format("{0} / {1}", m_IsWeapon ? weapon.WeaponStarPhase : role->RoleStarPhase,
                        m_IsWeapon ? GameConfig().WEAPON_MAX_STAR_PHASE : GameConfig().ROLE_MAX_STAR_PHASE));
    Root().SetPage("LevelMax", isStuck);
    At("levelMax").SetText(message);

    auto costs = isStar ? (m_IsWeapon ? weapon.RisingStarItemList : role->RisingStarItemList)
                        : (m_IsWeapon ? weapon.UpgradeItemList : role->UpgradeItemList);
    if (isStuck) costs.clear();
    if (costs.size() > 3) costs.resize(3);
    Cells("items", costs, [](Widget& cell, const VOItemInfo& cost) {
        const VOUIItemInfo item = RewardUtility::VOItemInfoToVOUIItemInfo(cost);
        const int held = The<ItemManager>().GetItemNum(cost.Id);
        cell.At("iconBg").SetPicture(Pictures::Frame(item.Quality));
        cell.At("icon").SetPicture(item.Icon);
        cell.At("number").SetText(Format("[color={0}]{1}[/color]/{2}", held >= cost.Num ? "green" : "red",
                                         UIExtension::GetString(float(held)),
                                         UIExtension::GetString(float(cost.Num))));
        cell.OnClick([id = cost.Id] {
            PlayUISound(10001);
            The<engine::Forms>().Open(
                UIFormId::PropInfoForm,
                PropInfoFormData{RewardUtility::VOItemInfoToVOUIItemInfo(The<ItemManager>().GetItemInfo(id)),
                                 true,
                                 {UIFormId::RoleEquipCultivateForm}});
        });
    });
}

bool RoleUpPanel::Up()
{
    const bool isStar = Chosen("tabs") == 1;
    const Way& way = WayOf(m_RoleId, m_IsWeapon, isStar);
    std::string message;
    const bool isGood = (The<NewRoleManager>().*way.Check)(m_RoleId, message) == RoleTryUpResultEnum::Success;
    PlayUISound(isGood ? way.Sound : 10400);
    (The<NewRoleManager>().*way.Go)(m_RoleId);
    return isGood && &way != &Breaks[m_IsWeapon];
}

// ---- The page

namespace {
struct Row {
    AttributeTypeEnum Type;
    const char *Title, *End;
};
constexpr Row Rows[] = {{AttributeTypeEnum::ATTACK, "text_role_attribute_attack", ""},
                        {AttributeTypeEnum::HP, "text_role_attribute_hp", ""},
                        {AttributeTypeEnum::DEFENSE, "text_role_attribute_defense", ""},
                        {AttributeTypeEnum::ATTACK_SPEED, "text_role_attribute_attackspeed", ""},
                        {AttributeTypeEnum::CRIT_RATE, "text_role_attribute_critrate", "%"},
                        {AttributeTypeEnum::CRIT_BOOST, "text_role_attribute_criticaldamage", "%"}};

float Shown(const VOAttributeInfo& info, AttributeTypeEnum type) // seconds for an attack become attacks a second
{
    const float value = info.GetValue(type);
    return type == AttributeTypeEnum::ATTACK_SPEED ? (value > 0 ? 1 / value : 0) : float(int(value));
}
}

std::any RoleEquipCultivateForm::Sample() { return RoleEquipCultivateFormData{0, 1001, {1001, 1007}}; }

void RoleEquipCultivateForm::Bind()
{
    CloseBy("backBtn", 10001);
    Click("btnLeft", 10001, [this] { OnRoleSwitch(-1); });
    Click("btnRight", 10001, [this] { OnRoleSwitch(1); });
    Tabs("bottomPanel", {"role", "weapon"}, [this](int page) {
        Root().SetPage("panelSwitch", page);
        Dirty();
    });
    m_Up = &Panel<RoleUpPanel>("upBtnPanel");
    OnSuccess<DBRoleLevelUpEvent>([this](const auto&) { Grown("levelUpEffect"); });
    OnSuccess<DBRoleStarUpEvent>([this](const auto& event) {
        if (event.IsUp) m_Up->StopTouch();
        Grown("starUpEffect");
    });
    OnSuccess<DBRoleWeaponLevelUpEvent>([this](const auto&) { Grown("levelUpEffect"); });
    OnSuccess<DBRoleWeaponStarUpEvent>([this](const auto&) { Grown("starUpEffect"); });
    OnSuccessOrTip<DBRoleBreakThroughEvent>([this](const auto& event) {
        Grown("breakthroughEffect");
        if (event.SkillHandleType == 1)
            CommonUtility::FlyUIText(
                Text("text_role_skill_new", Text("text_name_skill_" + std::to_string(event.SkillId))));
    });
}

void RoleEquipCultivateForm::Opened()
{
    m_Data = Need<RoleEquipCultivateFormData>();
    m_ShownRole = 0;
    Root().SetPage("isOwn", m_Data.InterfaceSource != 2);
    Root().SetPage("hasOthers", m_Data.RoleList.size() > 1);
    At("bottomPanel").SetVisible(Unlocked(Function::Weapon));
    Choose("bottomPanel", 0);
    CheckGuide();
}

void RoleEquipCultivateForm::OnRoleSwitch(int step)
{
    const auto& list = m_Data.RoleList;
    const int count = int(list.size()), now = int(std::find(list.begin(), list.end(), m_Data.RoleId) - list.begin());
    if (count > 0) m_Data.RoleId = list[size_t((now + step + count) % count)];
    Refresh();
}

void RoleEquipCultivateForm::Grown(const char* effect)
{
    At(effect).PlayEffect();
    Refresh();
}

void RoleEquipCultivateForm::Refresh()
{
    auto& roles = The<NewRoleManager>();
    const bool isOwn = m_Data.InterfaceSource != 2;
    std::erase(roles.GetNewRoleIdList, m_Data.RoleId); // seen
    const VONewRoleInfo role = isOwn ? *roles.GetRoleInfo(m_Data.RoleId) : VONewRoleInfo(m_Data.RoleId, true);
    const VONewWeaponInfo& weapon = role.WeaponInfo;
    const bool isWeapon = Root().Page("panelSwitch") == 1, isSame = m_ShownRole == role.RoleId;

    At("roleSpine.rolespine").SetPicture(role.RoleVertan);
    At("roleName").SetText(role.RoleName);
    At("roleType").SetPicture(role.RoleProfessionImage);
    At("roleTypeText").SetText(role.LocationCareer);
    At("roleStar").SetPage(role.RoleStar);
    At("level").SetText(Format("{0} / {1}", role.RoleLevel, role.RoleMaxLevel));
    CountUp("combatPower_value", float(isSame ? m_ShownCE : role.RoleCE), float(role.RoleCE));

    const VOAttributeInfo attributes = RoleFormula::GetRoleTotalAttributeInfo(role);
    const VOAttributeInfo former = isSame ? m_Shown : attributes;
    At("propertyList").SetCells(int(std::size(Rows)), [&](int i, Widget& cell) {
        cell.At("propertyName").SetText(Text(Rows[i].Title));
        CountUp("propertyList." + std::to_string(i) + ".typeValue", Shown(former, Rows[i].Type),
                Shown(attributes, Rows[i].Type),
                [end = Rows[i].End](float value) { return UIExtension::GetString(value, 1) + end; });
    });
    Cells("skills", role.SkillInfoList, [&](Widget& cell, const VONewRoleSkillInfo& skill) {
        cell.SetPage("skillUnLuck", skill.IsUnlock);
        cell.At("skillIcon").SetPicture(skill.SkillIcon);
        cell.At("skillLevel").SetText(std::to_string(skill.SkillLevel));
        cell.At("title").SetText(Text("text_role_1_prompt_skillunlock", skill.SkillUnlock));
        cell.OnClick([title = skill.SkillName, words = skill.SkillDesc] {
            PlayUISound(10001);
            Confirm({.PanelStatus = 1, .Title = title, .Content = words});
        });
    });

    At("weaponIcon").SetPicture(weapon.WeaponIcon);
    At("armsName").SetText(weapon.WeaponName);
    At("armsLevel").SetText(Format("{0} / {1}", weapon.WeaponLevel, weapon.WeaponMaxLevel));
    At("armsStar").SetPage(weapon.WeaponStar);
    At("armsContent").SetText(weapon.GetWeaponDesc(role.RoleId));
    if (isOwn) m_Up->SetInfo(role.RoleId, isWeapon);
    m_ShownRole = role.RoleId;
    m_ShownCE = role.RoleCE;
    m_Shown = attributes;
}

}
