/*
 * Fills the weapon page from a hero's current state and, after an upgrade, from the state before
 * it. Show builds two Values arrays whose indexes match Titles and compares them cell by cell,
 * then passes the hero on to the upgrade panel. It also keeps the weapon and the hero id, because
 * the click handler set up in Bind reads them when the player opens the gallery.
 */
#include "game/meta/heroes/role_arms_panel.h"

#include "engine/app/forms.h"
#include "engine/app/texts.h"
#include "game/core/asset_ids.h"
#include "game/core/enums/attributes.h"
#include "game/core/form_ids.h"
#include "game/data/rows/weapons.h"
#include "game/data/tables.h"
#include "game/meta/heroes/growth_popups.h"
#include "game/meta/heroes/role_formula.h"
#include "game/meta/heroes/role_info_banner.h"

namespace game {

using engine::Text;

namespace {

// The weapon's values, in the same order as their names in Titles.
struct Values {
    int All[4];
    explicit Values(const VONewWeaponInfo& weapon)
    {
        const VOAttributeInfo adds = RoleFormula::GetWeaponAttributeInfo(weapon);
        const auto value = [&](AttributeTypeEnum type) { return int(adds.GetValue(type)); };
        // Index 0 comes from the table row for this weapon's id and level; the other three come
        // from the computed attributes. A new value needs the same index here and in Titles.
        All[0] = GetDRWeaponLevelNew(weapon.WeaponId, weapon.WeaponLevel).WeaponCE;
        All[1] = value(AttributeTypeEnum::ATTACK);
        All[2] = value(AttributeTypeEnum::HP);
        All[3] = value(AttributeTypeEnum::DEFENSE);
    }
};
constexpr const char* Titles[] = {"text_roleupgrade_combatpower", "text_role_attribute_attack",
                                  "text_role_attribute_hp", "text_role_attribute_defense"};

}

void RoleArmsPanel::Bind()
{
    m_UpgradePanel = &Panel<RoleUpPanel>("armsUpLevel");
    BindClick("WeaponBtn", UISounds::Skill, [this] {
        The<engine::Forms>().Open(UIFormId::WeaponUpgradeGallery, WeaponUpgradeGalleryData{m_Weapon, m_RoleId});
    });
}

void RoleArmsPanel::Show(const VONewRoleInfo& role, const VONewRoleInfo* before)
{
    const VONewWeaponInfo& weapon = role.WeaponInfo;
    m_Weapon = weapon;
    m_RoleId = role.RoleId;
    At("WeaponBtn.weaponIcon").SetPicture(weapon.WeaponIcon);
    At("armsName").SetText(weapon.WeaponName);
    At("armsLevel")
        .SetText(LevelText(weapon.WeaponLevel, weapon.WeaponMaxLevel,
                           GetDRWeaponBaseNew(weapon.WeaponId).WeaponLevel.at(1)));
    At("armsStar").SetPage(weapon.WeaponStar);
    At("armsContent").SetText(weapon.GetWeaponDesc(role.RoleId));
    // Without an earlier state both sides are built from the same weapon, so no cell differs and
    // no effect plays below.
    const Values now(weapon), previous(before ? before->WeaponInfo : weapon);
    At("values").SetCells(int(std::size(Titles)), [&](int i, Widget& cell) {
        cell.At("name").SetText(Text(Titles[i]));
        // This path starts at the panel and not at the cell, so it contains the cell's index.
        CountUp(Format("values.{0}.value", i), float(previous.All[i]), float(now.All[i]));
        if (previous.All[i] == now.All[i]) return;
        cell.Play("up");
        cell.At("effect").PlayEffect();
    });
    m_UpgradePanel->Show(role, true);
}

}
