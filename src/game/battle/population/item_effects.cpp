/*
 * Defines the item effects as rows of a constant table, each pointing to the functions that apply
 * the effect and check whether it is usable. A caller finds a row by effect name or by crate type
 * and then calls Use, which applies the effect and shows its tip the first time. Use does not ask
 * IsUsable itself, so the effects that depend on certain heroes cope with finding none. No state
 * is kept here: the effects act on the running battle's team, time stop and entities, or fire an
 * event.
 */
#include "game/battle/population/item_effects.h"

#include "engine/app/entity.h"
#include "engine/app/texts.h"
#include "engine/base/random.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/battle_items.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_phases.h"
#include "game/battle/control/battle_skill_stop_time_manager.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/population/air_drops.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/role_events.h"
#include "game/core/asset_ids.h"
#include "game/core/setting_keys.h"
#include "game/data/rows/fighters.h"
#include "game/data/tables.h"

namespace game {

namespace {

BattleRoleGroupBase& Team() { return The<BattleManager>().BattleRoleGroup(); }

bool HasAliveHeroes() { return !Team().GetAllAliveRoles().empty(); }
bool CanStrengthenHero() { return !Team().GetCanAttrStrengthRoles().empty(); }
bool CanStopTime() { return Team().GetMainRole() && The<BattleManager>().TimeStop().CanStop(); }

void Heal(int percent)
{
    // AddHPPercent gets a fraction: an item value of 30 becomes 0.3.
    for (RoleBase* role : Team().GetAllAliveRoles()) {
        role->AddHPPercent(float(percent) * 0.01f);
        role->AddGameEffect(GameEffects::Heal, 3);
    }
}

void Strengthen(int)
{
    const auto roles = Team().GetCanAttrStrengthRoles();
    // OneOf needs at least one hero to draw from. The event names only the drawn hero's TypeId,
    // not its entity.
    if (!roles.empty())
        Fire(BattleRoleStrengthRequestEventArgs{The<engine::Random>().OneOf(roles)->GetRoleData().TypeId});
}

void ReduceCD(int percent)
{
    Team().AllRoleAddEffect(GameEffects::SkillsReadySooner, 3);
    // The value stays a percent here, unlike in Heal: 30 is passed as 30.
    Team().AllRoleReduceBigSkillCD(float(percent));
}

void UseFrozenEffect(int) { The<engine::Entities>().Show<SupperFrozenEntity>(std::make_shared<SupperFrozenData>()); }

void UseStopTimeEffect(int)
{
    constexpr int Buff = 11905;
    // The buff's table row sets the duration. Without a leader, as between two leaders, time does
    // not stop.
    if (RoleBase* leader = Team().GetMainRole())
        The<BattleManager>().TimeStop().StopEnemyTime(leader, GetDRBuff(Buff).BuffSec, Buff);
}

void UseSuperBombEffect(int)
{
    The<engine::Entities>().Show<UseItem::SupperBoomEntity>(std::make_shared<UseItem::SupperBoomData>());
}

void UseTeamStrengthEffect(int)
{
    constexpr int Buff = 50101;
    // Each hero is the caster of its own buff.
    for (RoleBase* role : Team().GetAllAliveRoles()) role->AddBuff(role, Buff);
}

using enum AirDropItemTypeEnum;
// Rows with NONE can be found only by name. A row without a fifth entry is usable at any time, by
// the default of IsUsable.
constexpr ItemEffect Effects[] = {
    {"BattleItemAddHp", NONE, Heal, 0.f, HasAliveHeroes},
    {"BattleItemStrength", NONE, Strengthen, 2.f, CanStrengthenHero},
    {"BattleItemReduceCD", NONE, ReduceCD, 2.f},
    {"BattleItemFrost", FROZON, UseFrozenEffect},
    {"BattleItemStopTime", STOP_TIME, UseStopTimeEffect, {}, CanStopTime},
    {"BattleItemSuperBoom", SUPER_BOMB, UseSuperBombEffect},
    {"BattleItemTeamStrength", TEAM_STRENGTH, UseTeamStrengthEffect},
};

template <class F>
const ItemEffect* FindFirst(F is)
{
    for (const ItemEffect& effect : Effects) {
        if (is(effect)) return &effect;
    }
    return nullptr;
}

}

void ItemEffect::Use(int validValue) const
{
    Apply(validValue);
    // The setting key is built from EntityLogic, so one effect's tip does not use up another's.
    if (ClaimFirstTime(Format(Constant::Setting::IsItemExplained, EntityLogic)))
        TipManger::ShowTip(engine::Text(Format("text_Tips_{0}", EntityLogic)), 4);
}

bool ItemEffect::IsUseful(AirDropItemTypeEnum airDropType)
{
    // If no hero is alive, a merged or revived hero appears soon and can use the item.
    if (airDropType == ATTR_GROWTH) return CanStrengthenHero() || !HasAliveHeroes();
    // Revivals already on their way count against the dead: with 2 dead and 1 pending another item
    // is useful, with 2 pending it is not.
    if (airDropType == ROLE_REVIVE)
        return Team().CanRevive() && Team().GetDeadRoleCount() > AirDropProp_ReviveRole::PendingRevivals();
    return true; // any item except ATTR_GROWTH and ROLE_REVIVE is always useful: it stays until the team uses it
}

std::span<const ItemEffect> ItemEffect::All() { return Effects; }

const ItemEffect* ItemEffect::Find(std::string_view entityLogic)
{
    return FindFirst([&](const ItemEffect& effect) { return effect.EntityLogic == entityLogic; });
}

const ItemEffect* ItemEffect::Find(AirDropItemTypeEnum airDropType)
{
    // Several rows share NONE, so a search for it would wrongly return the first of them, the
    // healing effect.
    return airDropType == NONE
               ? nullptr
               : FindFirst([&](const ItemEffect& effect) { return effect.AirDropType == airDropType; });
}

}
