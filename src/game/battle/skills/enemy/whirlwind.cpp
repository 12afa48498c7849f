/*
 * Moves a damaging whirlwind over the battlefield until its time is up. The update step runs three
 * timers: the total age, the time to the next change of destination and the time to the next hit.
 * The variants differ in FindDestination and Move: the basic whirlwind leaves its path to the
 * navigation agent, while the scorpion's one switches the agent off and sets its own position.
 */
#include "game/battle/skills/enemy/whirlwind.h"

#include "engine/base/random.h"
#include "engine/world/navigation.h"
#include "game/battle/actors/targetable_object.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"

namespace game {

void SkillWhirlwind::OnShow(engine::EntityData& data)
{
    SceneEntity::OnShow(data);
    m_Data = &dynamic_cast<SkillWhirlwindData&>(data);
    m_NavMesh = &Object().Need<engine::NavAgent>();
    m_LiveTime = m_DurationTime = 0;
    m_MoveTime = m_Data->AttackRate; // the whirlwind stays in its red warning area until its first hit
    m_MoveTarget = Object().Position();
    if (m_Data->EffectID > 0) {
        auto effect = engine::MakePooled<GameEffectData>(m_Data->EffectID);
        effect->SetParent(*this, &Object());
        effect->IsResetPositionAndRotation = true;
        effect->LifeTime = m_Data->Time;
        effect->ResidualTime = m_Data->Time - 0.5f;
        The<EffectManager>().AddGameEffect(std::move(effect));
    }
    m_NavMesh->SetEnabled(true);
    m_NavMesh->SetSpeed(m_Data->MoveSpeed);
    m_NavMesh->Warp(Object().Position());
}

void SkillWhirlwind::OnTimeStopped(bool isTimeStopped) { m_NavMesh->SetSpeed(isTimeStopped ? 0 : m_Data->MoveSpeed); }

void SkillWhirlwind::OnUpdate(float elapsed, float realElapsed)
{
    SceneEntity::OnUpdate(elapsed, realElapsed);
    if (m_DurationTime >= m_Data->Time) return HideSelf();
    m_DurationTime += elapsed;
    // A step that chooses a destination returns early: it adds to the age, but neither moves the
    // whirlwind nor counts towards the next hit.
    if (m_MoveTime <= 0) {
        m_MoveTime = The<engine::Random>().Float(1, 2);
        m_MoveTarget = FindDestination();
        return;
    }
    m_MoveTime -= elapsed;
    m_LiveTime += elapsed;
    Move(elapsed);
    if (m_LiveTime < m_Data->AttackRate) return;
    m_LiveTime = 0;
    SkillUtility::UmbrellaDamage({Object().Position(), Object().Forward(), m_Data->AttackRange, 360},
                                 m_Data->AttackDamage, {Constant::Layer::PlayerLayerMask, {}, 0, &Object()});
}

// A hero within SeekRange takes precedence over a random point. The search radius grows by 1 with
// each failed try: with the default MoveRange of 5 it goes from 5 to 12. If no try lies near the
// mesh, the whirlwind stays where it is until the next choice.
Vec3 SkillWhirlwind::FindDestination()
{
    if (const std::optional<Vec3> hero = HeroNearby()) return *hero;
    const Vec3 current = Object().Position();
    for (int i = 0; i < 8; ++i) {
        const engine::Vec2 offset = The<engine::Random>().InCircle() * (m_Data->MoveRange + float(i));
        const Vec3 position = current + Vec3{offset.X, 0, offset.Y};
        if (The<engine::Navigation>().Nearest(position, 2 * m_NavMesh->Height())) return position;
    }
    return current;
}

void SkillWhirlwind::Move(float)
{
    if (m_NavMesh->IsOnMesh()) m_NavMesh->SetDestination(m_MoveTarget);
}

std::optional<Vec3> SkillWhirlwind::HeroNearby() const
{
    for (const TargetableObject* hero :
         FindTargets(Sphere{Object().Position(), m_Data->SeekRange}, Constant::Layer::PlayerLayerMask))
        return hero->Object().Position();
    return {};
}

void SkillScorpionWhirlwind::OnShow(engine::EntityData& data)
{
    // Must be set before the base call, which reads EffectID to create the effect.
    dynamic_cast<SkillWhirlwindData&>(data).EffectID = GameEffects::Whirlwind;
    SkillWhirlwind::OnShow(data);
    // Must follow the base call, which enables the agent.
    m_NavMesh->SetEnabled(false);
}

Vec3 SkillScorpionWhirlwind::FindDestination()
{
    const engine::Vec2 offset = The<engine::Random>().InCircle() * m_Data->MoveRange;
    return Object().Position() + Vec3{offset.X, 0, offset.Y};
}

// The whirlwind moves along its current direction while it turns, so it approaches the target in a
// curve. A zero offset gives no direction to look in, so the rotation then stays as it is.
void SkillScorpionWhirlwind::Move(float elapsed)
{
    if (const std::optional<Vec3> hero = HeroNearby()) m_MoveTarget = *hero;
    engine::SceneObject& object = Object();
    const Vec3 offset = (m_MoveTarget - object.Position()).Horizontal();
    if (offset != Vec3{}) object.SetRotation(RotateTowards(object.Rotation(), engine::LookRotation(offset), 5));
    object.SetPosition(object.Position() + object.Forward() * (2 * elapsed));
}

}
