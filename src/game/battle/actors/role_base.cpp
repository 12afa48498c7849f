#include "game/battle/actors/role_base.h"

#include "game/battle/control/battle_manager.h"
#include "game/battle/enemies/enemy.h"
#include "game/battle/population/i_battle_enemy_manager.h"
#include "game/battle/population/i_battle_role_group.h"
#include "game/battle/population/role_events.h"
#include "game/battle/shown_events.h"
#include "game/core/test_component.h"
#include "game/save/views/attribute_view.h"
#include "game/save/views/role_view.h"

#include <algorithm>

namespace game {

RoleData::RoleData(std::shared_ptr<const VONewRoleInfo> roleInfo)
    : TargetableObjectData(
          [] {
              using enum AttributeTypeEnum;
              return VOAttributeInfo{{ATTACK, 60},    {ATTACK_SPEED, 0.2f}, {HP, 3000},        {DEFENSE, 5},
                                     {SHIELD, 0},     {CRIT_RATE, 10},      {CRIT_BOOST, 100}, {CRIT_RESIST, 0},
                                     {MOVE_SPEED, 4}, {MAX_HP, 3000}};
          }(),
          roleInfo->RoleId),
      VORoleInfo(std::move(roleInfo))
{}

void RoleBase::OnShow(engine::EntityData& data)
{
    TargetableObject::OnShow(data);
    The<BattleManager>().BattleRoleGroup().AddRole(*this);
    Fire(HeadBarRequestEventArgs{this, 2});
}

engine::Vec3 RoleBase::GetRoleResetPosition() const
{
    return The<BattleManager>().BattleRoleGroup().GetRoleResetPoint(GetRoleData().RoleIndexInTeam);
}

void RoleBase::ApplyDamage(const Hit& hit)
{
    const Hit mine = hit->CopySelf();
    if (IsDead() || mine->Damage < 1 || The<Test::TestComponent>().IsRoleInvincible) return;
    Defend(*mine);
    ConsumeHP(std::max(mine->Damage, 1));
    Fire(FlyTextEventArgs{this, -std::max(mine->Damage, 1)});
}

void RoleBase::OnUpdate(float elapsed, float realElapsed)
{
    TargetableObject::OnUpdate(elapsed, realElapsed);
    if (IsDeaded()) return;
    if (IsDead()) {
        PutToDeath();
        const RoleData& mine = GetRoleData();
        Fire(BattleRoleDeadResponseEventArgs{mine.TypeId, mine.Id, mine.ComposeLevel});
        m_Scope.After(1, [this] { HideSelf(); });
        return;
    }
    m_Wait -= elapsed;
    if (!IsActive() || m_Wait > 0 || The<Test::TestComponent>().RoleStopFire) return;
    std::vector<Enemy*> near;
    const Vec3 here = Object().Position();
    The<BattleManager>().BattleEnemyManager().GetValidEnemyBySight(here, 9, near);
    if (near.empty()) return;
    m_Wait = GetRoleData().AttackSpeed();
    Enemy* target = *std::min_element(near.begin(), near.end(), [&](Enemy* a, Enemy* b) {
        return DistanceSquared(a->Object().Position(), here) < DistanceSquared(b->Object().Position(), here);
    });
    const auto hit = std::make_shared<DamageInfo>(this);
    hit->Damage = GetRoleData().Attack();
    target->ApplyDamage(hit);
}

void RegisterPlainHeroes(engine::EntityClasses& entities)
{
    for (const char* name : {"Role1001", "Role1007"})
        entities.Add({name, &RoleBase::Kind, [] { return std::unique_ptr<engine::Entity>(new RoleBase); }});
}

}
