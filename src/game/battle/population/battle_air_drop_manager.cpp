/*
 * Lets crates fall by parachute during a battle and keeps the positions to which the player is
 * guided. A routine started by StartCreateAirDrop calls CreateAirDrop for each drop. After that,
 * events drive the state: a landed crate adds an entry to m_AirDropInfos, ShowContent gives the
 * entry its icon, and the remove event erases it and frees its drop point. Init comes first,
 * because it sets m_Battle and resets the whole object, loaded models included, so Preload has to
 * follow it.
 */
#include "game/battle/population/battle_air_drop_manager.h"

#include "engine/app/entity.h"
#include "engine/world/template.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/control/battle_mode_base.h"
#include "game/battle/hud/tip_manager.h"
#include "game/battle/population/air_drops.h"
#include "game/battle/population/item_effects.h"
#include "game/battle/population/role_events.h"
#include "game/core/asset_names.h"
#include "game/data/rows/drops.h"
#include "game/data/tables.h"

#include <algorithm>

namespace game {

void BattleAirDropManager::Init(Scope& battle, const std::vector<std::string>& dropPoints)
{
    *this = {};
    m_Battle = &battle;
    m_DropPoints.Read(dropPoints);
    // The new entry has IconId 0, which marks a crate whose content cannot be picked up yet.
    battle.On<BattleAirDropCreateResponseEventArgs>([this](const BattleAirDropCreateResponseEventArgs& event) {
        m_AirDropInfos.push_back({event.Uid, event.Position});
    });
    battle.On<BattleAirDropRemoveResponseEventArgs>([this](const BattleAirDropRemoveResponseEventArgs& event) {
        std::erase_if(m_AirDropInfos, [&](const GuidePoint& point) { return point.Id == event.Uid; });
        m_DropPoints.Release(event.Uid);
    });
}

void BattleAirDropManager::Preload(LoadGate& gate, int airDropStrategyId)
{
    // The parachute and the box are needed whatever the strategy contains. The other models follow
    // from the first number of each library entry.
    std::vector<std::string> objects{AirDropParachuteData::Asset, AirDropBoxData::Asset};
    for (const IntLists& library : GetDRAirDropStrategy(airDropStrategyId).AirDropRefreshLib) {
        for (const Ints& entry : library) objects.push_back(AirDropPropsData::AssetOf(GetDRAirDropBase(entry.at(0))));
    }
    for (const std::string& object : objects) {
        m_Models.push_back(The<engine::Assets>().Load<engine::Template>(AssetUtility::GetEntityAsset(object)));
        gate.Await(object, m_Models.back());
    }
}

void BattleAirDropManager::StartCreateAirDrop(int airDropStrategyId)
{
    const DRAirDropStrategy& row = GetDRAirDropStrategy(airDropStrategyId);
    const DropSchedule schedule{"空投策略表",          "空投库",         row.Id,
                                row.AirDropRefreshLib, row.IntervalTime, row.DropDistance};
    // The routine reads `row` by reference at each drop, so the row must stay valid as long as the
    // schedule runs.
    m_Battle->Run([this, schedule, &row] {
        return RunDropSchedule(schedule, [this, &row](const IntLists& library) {
            CreateAirDrop(library, row.DropDistance, row.BoxType);
        });
    });
}

void BattleAirDropManager::CreateAirDrop(const IntLists& airDropLib, const Ints& dropDistance, int boxType)
{
    const auto data = std::make_shared<AirDropParachuteData>(airDropLib, boxType);
    // The point is reserved under the id of the drop, and the remove event releases it by that id.
    data->TargetPosition = m_DropPoints.Reserve(data->Id, The<BattleManager>().TeamPosition(), dropDistance);
    // A target at height 0 gives a start at height 10, straight above it.
    data->Position = data->TargetPosition + engine::Up * 10;
    The<engine::Entities>().Show<AirDropParachute>(data);
    m_Battle->AtEnd([id = data->Id] { The<engine::Entities>().Hide(id); });
}

void BattleAirDropManager::ShowContent(int uid, AirDropItemTypeEnum airDropItemType)
{
    // A type other than 0 makes the entry appear in GetCurrentAirDropPosAndTypeDic. An unknown uid
    // changes nothing.
    for (GuidePoint& point : m_AirDropInfos) {
        if (point.Id == uid) point.IconId = int(airDropItemType);
    }
}

GuidePoints BattleAirDropManager::GetCurrentAirDropPositionDict() const
{
    // Works on a copy, so resetting the icons here leaves the types in m_AirDropInfos intact.
    GuidePoints points = m_AirDropInfos;
    for (GuidePoint& point : points) point.IconId = 0;
    for (engine::Entity* entity : The<engine::Entities>().InGroup("Drop")) {
        const auto* box = dynamic_cast<AirDropBox*>(entity);
        if (box && !box->IsUseful()) std::erase_if(points, [&](const GuidePoint& at) { return at.Id == box->Uid(); });
    }
    return points;
}

GuidePoints BattleAirDropManager::GetCurrentAirDropPosAndTypeDic() const
{
    GuidePoints points = m_AirDropInfos;
    std::erase_if(points, [](const GuidePoint& point) { return point.IconId == 0; });
    return points;
}

void BattleAirDropManager::ClearAllShowEntity()
{
    Clear([](Vec3) { return true; });
    // Empties the list as a whole: entries of opened crates and assigned contents go too, although
    // Clear leaves their entities in place.
    m_AirDropInfos.clear();
}

void BattleAirDropManager::ClearUnreachable()
{
    Clear([](Vec3 position) { return !CanHeroesReach(position); });
}

void BattleAirDropManager::Clear(const std::function<bool(Vec3 position)>& isLost)
{
    for (engine::Entity* entity : The<engine::Entities>().InGroup("Drop")) {
        const auto* box = dynamic_cast<AirDropBox*>(entity);
        auto* prop = dynamic_cast<AirDropPropBase*>(entity);
        // An entity that is neither a box nor a prop gives two null casts and stays.
        const bool isWaiting = (box && !box->IsOpen()) || (prop && !prop->IsAssigned());
        if (isWaiting && isLost(entity->Object().Position())) The<engine::Entities>().Hide(*entity);
    }
}

// ---- Effects on the heroes

void BattleAirDropManager::AirDropGetGrowth(int roleId, int composeLev)
{
    Fire(BattleRoleStrengthRequestEventArgs{roleId});
    TipManger::RoleGrows(roleId);
    // composeLev is only passed on to the listeners of this event; the strength request above gets
    // just the hero id.
    Fire(BattleAirDropGetResponseEvent{AirDropItemTypeEnum::ATTR_GROWTH, roleId, composeLev});
}

void BattleAirDropManager::AirDropGetRevive(Vec3 revivePos)
{
    const int roleId = The<BattleManager>().BattleRoleGroup().GetCanReviveRoleId();
    // Without a hero to revive, neither event is fired and the content has no effect.
    if (roleId <= 0) return;
    Fire(BattleRoleReviveRequestEventArgs{roleId, revivePos});
    Fire(BattleAirDropGetResponseEvent{AirDropItemTypeEnum::ROLE_REVIVE, roleId, 0});
}

void BattleAirDropManager::AirDropGetCommon(AirDropItemTypeEnum airDropItemType, int roleId)
{
    if (roleId <= 0) return;
    // A type without an effect is still reported below, so listeners learn of it either way.
    if (const ItemEffect* effect = ItemEffect::Find(airDropItemType)) effect->Use(0);
    Fire(BattleAirDropGetResponseEvent{airDropItemType, roleId, 0});
}

}
