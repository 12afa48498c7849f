/*
 * Puts a bolt into the scene that checks about once a second for a hero nearby and a Daric who can
 * take it, then grows and flies to him. Search claims that Daric through IsAddingSuperCrossbow and
 * keeps him in m_Target; the end of the growth sets m_IsMoving, which hands the updates to Move.
 * On arrival Move credits one bolt and hides the entity.
 */
#include "game/battle/skills/hero/super_crossbow.h"

#include "engine/motion/tween.h"
#include "engine/world/physics.h"
#include "game/battle/actors/role1001_daric.h"
#include "game/battle/control/battle_manager.h"
#include "game/battle/population/battle_role_group.h"
#include "game/battle/population/flight.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/enums/heroes.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"

namespace game {

constexpr GameEffectId SuperCrossbowEffect = 100104;

namespace {
constexpr float SearchScope = 7, SearchTimeCD = 1, MoveSpeed = 7, Grown = 1.5f;

Role1001* FindDaric() // returns a living Daric without a special bolt; the team may contain two Darics
{
    for (RoleBase* hero : The<BattleManager>().BattleRoleGroup().GetRolesById(HeroId::Daric)) {
        auto* daric = dynamic_cast<Role1001*>(hero);
        if (daric && !daric->IsDead() && !daric->IsMaxSuperCrossbow() && !daric->IsAddingSuperCrossbow) return daric;
    }
    return nullptr;
}
}

void SuperCrossbow::Show(Vec3 point)
{
    auto data = engine::MakePooled<SceneEntityData>(SuperCrossbowEffect);
    data->AssetName = GetDRGameEffect(SuperCrossbowEffect).AssetName;
    data->Name = "Effect_100104";
    data->Position = point;
    The<engine::Entities>().Show<SuperCrossbow>(data);
}

void SuperCrossbow::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    // Kept because AddSuperCrossbowNumber gets the place where the bolt lay, not where its flight
    // ends.
    m_StartPoint = Object().Position();
    m_SearchTime = 0;
    m_Target = {};
    m_IsMoving = false;
}

void SuperCrossbow::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    if (m_IsMoving) return Move(elapsed);
    m_SearchTime += elapsed;
    // While the bolt grows, m_Target is set but m_IsMoving is still false; without this test
    // another search could claim a second Daric.
    if (m_Target || m_SearchTime <= SearchTimeCD) return;
    m_SearchTime = 0;
    Search();
}

void SuperCrossbow::Search()
{
    Role1001* daric = FindDaric();
    // One slot is enough: a collider on the player layer will do, not just Daric's, and only the
    // count is used.
    engine::Collider* hero[1];
    if (!daric || The<engine::Physics>().FindInSphere(Object().Position(), SearchScope,
                                                      Constant::Layer::PlayerLayerMask, hero) == 0)
        return;
    // Set before the flight, so that FindDaric passes over him when other bolts search.
    daric->IsAddingSuperCrossbow = true;
    m_Target = daric;
    engine::LocalScaleTo(m_Scope, Object(), Grown, 0.3f).Then([this] { m_IsMoving = true; });
}

void SuperCrossbow::Move(float elapsed)
{
    if (!m_Target) return HideSelf(); // m_Target is Daric; null: he was removed
    const Vec3 goal = m_Target->Object().Position();
    // A share of the remaining distance, so the steps shrink near him: 0.02 s gives 0.14, which is
    // 1.4 from 10 away.
    const float share = MoveSpeed * elapsed;
    Object().SetLocalScale(engine::Lerp(Vec3{1, 1, 1}, Vec3{Grown, Grown, Grown}, share));
    if (!FlyTo(Object(), goal, Distance(Object().Position(), goal) * share, 1)) return;
    m_Target->AddSuperCrossbowNumber(1, m_StartPoint);
    HideSelf();
}

}
