/*
 * Flies a missile forward, turns it towards a near target and explodes it once. OnUpdate and
 * HitTarget both lead to BombInPosition, and m_IsHited stops flight and further explosions after
 * the first. The blast gives rings to survivors until MaxBombEnemy is used up; the residue appears
 * only if some of that number is left.
 */
#include "game/battle/combat/missile.h"

#include "game/battle/actors/targetable_object.h"
#include "game/battle/combat/blast.h"
#include "game/battle/combat/residue.h"

namespace game {

constexpr ResidueId MissileRing = 4001;

void BulletBomb::OnShow(engine::EntityData& data)
{
    BulletBase::OnShow(data);
    m_MissileData = &dynamic_cast<Bullet1011SuperlBombData&>(data);
    m_InitPos = Object().Position();
    m_IsFollowing = m_IsHited = false;
    // The last explosion hid the body, so an entity that is shown again needs it back.
    ShowBody(true);
}

void BulletBomb::ShowBody(bool isShown)
{
    if (!Object().Children().empty()) Object().Children().front()->SetActive(isShown);
}

void BulletBomb::OnUpdate(float elapsed, float realElapsed)
{
    BulletBase::OnUpdate(elapsed, realElapsed);
    if (m_IsHited) return;
    const float maxDistance = Data().MaxFlyDistance;
    // A maximum of 0 or less means no distance limit. The distance is measured straight from the
    // start, so curves in the path do not count.
    if (IsOver() || (maxDistance > 0 && Distance(m_InitPos, Object().Position()) > maxDistance))
        return BombInPosition(Object().Position());
    Object().SetPosition(Object().Position() + Object().Forward() * Data().Speed);
    FollowTarget();
}

void BulletBomb::FollowTarget()
{
    const TargetableObject* target = Data().Target.Get();
    // The range matters only until the target is caught: with a FollowDistance of 5, following
    // starts at 4.9 and continues at 8. If the target dies or vanishes, the missile keeps its last
    // direction.
    m_IsFollowing =
        target && !target->IsDead() &&
        (m_IsFollowing || Distance(Object().Position(), target->Object().Position()) < Data().FollowDistance);
    if (m_IsFollowing) Object().LookAt(target->Object().Position() + engine::Up * 1.2f);
}

void BulletBomb::HitTarget(engine::SceneObject& object)
{
    if (!m_IsHited) BombInPosition(object.Position());
}

void BulletBomb::BombInPosition(Vec3 position)
{
    m_IsHited = true;
    Blast blast = MakeBlast(position, 6);
    blast.OnlyValidTargets = true;
    // The blast must not leave the residue. The code below leaves it if fewer than MaxBombEnemy enemies get a ring.
    blast.Residue = 0;
    // With MaxBombEnemy 3 and two survivors, two rings are attached, 1 is left and the residue
    // appears. With three survivors nothing is left and there is no residue. Dead targets use up
    // nothing.
    for (TargetableObject* target : TriggerBlast(blast)) {
        if (m_MissileData->MaxBombEnemy < 1) break;
        if (target->IsDead()) continue;
        AddBombeRing(*target);
        --m_MissileData->MaxBombEnemy;
    }
    if (Data().ResidueId > 0 && m_MissileData->MaxBombEnemy > 0)
        ResidueBase::Create(Data().ResidueId, Object().Position(),
                            Data().Damage ? Data().Damage->AttackObject() : nullptr, Data().TargetMask);
    ShowBody(false);
    m_Scope.After(0.3f, [this] { HideSelf(); });
}

void BulletBomb::AddBombeRing(TargetableObject& target)
{
    auto ring = engine::MakePooled<ResidueBaseData>(MissileRing);
    ring->Position = target.Object().Position();
    ring->DamageRange = m_MissileData->BombRadius;
    ring->OtherDamageValue = m_MissileData->BombDamadge;
    ring->ApplyDamageObjectTypes = {1, 2, 3, 4};
    ring->TargetLayer = Data().TargetMask;
    if (Data().Damage) ring->AttackObject = Data().Damage->AttackObject();
    ring->ParentEntity = &target;
    // Makes ResidueBase::OnShow replace the position above with ResetPosition, relative to the
    // target.
    ring->IsResetPositionAndRotation = true;
    The<engine::Entities>().Show<Role1011SuperBombResidue>(ring);
}

}
