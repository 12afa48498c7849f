/*
 * Builds attributes from table rows: the hero's level row scaled by the star factor, plus the
 * weapon's level row scaled by its own factor.
 */
#include "game/meta/heroes/role_formula.h"

#include "game/core/enums/attributes.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/weapons.h"
#include "game/data/tables.h"
#include "game/save/views/role_view.h"

namespace game {

namespace {
// Serves hero and weapon level rows alike, which therefore must keep the same column names. Hp
// fills both HP and MAX_HP.
template <class Row>
VOAttributeInfo AttributesOf(const Row& row)
{
    using enum AttributeTypeEnum;
    return {{ATTACK_SPEED, float(row.AttackSpeed)},
            {MOVE_SPEED, float(row.MoveSpeed)},
            {ATTACK, float(row.Attack)},
            {HP, float(row.Hp)},
            {MAX_HP, float(row.Hp)},
            {DEFENSE, float(row.Defense)},
            {SHIELD, float(row.Shield)},
            {CRIT_RATE, float(row.CritRate)},
            {CRIT_BOOST, float(row.CritBoost)},
            {CRIT_RESIST, float(row.CritResist)}};
}
}

VOAttributeInfo RoleFormula::GetRoleBaseAttributeInfo(const VONewRoleInfo& role)
{
    return AttributesOf(GetDRRoleLevelByRoleNew(role.RoleId, role.RoleLevel));
}

VOAttributeInfo RoleFormula::GetWeaponAttributeInfo(const VONewWeaponInfo& weapon)
{
    return AttributesOf(GetDRWeaponLevelNew(weapon.WeaponId, weapon.WeaponLevel))
        .ScaleAttribute(weapon.WeaponStarFactor);
}

VOAttributeInfo RoleFormula::GetRoleTotalAttributeInfo(const VONewRoleInfo& role)
{
    const float star = GetDRRoleStarByRoleNew(role.RoleId, role.RoleStar, role.RoleStarPhase).RoleStarFactor;
    // The star factor is applied before the weapon is added, so it doesn't raise the weapon's
    // part: attack 100 with factor 1.5 and a weapon's 40 gives 190, not 210.
    return GetRoleBaseAttributeInfo(role).ScaleAttribute(star).AddAttributeInfo(
        GetWeaponAttributeInfo(role.WeaponInfo));
}

}
