#include "game/battle/combat/bullet.h"

#include "engine/world/physics.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/shields.h"
#include "game/core/constants.h"
#include "game/data/rows/fighters.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"

#include <algorithm>

namespace game {

namespace {
constexpr float Thickness = 0.15f; // radius of a shot

struct Contact {
    engine::Collider* What;
    float Way; // metres from the start of the step
};

// Where a thick line first touches a convex shape: the nearest points of both, found from one to the other.
bool Meets(const engine::Collider& shape, Vec3 from, Vec3 forward, float length, float& way)
{
    way = 0;
    Vec3 near;
    for (int i = 0; i < 5; ++i) {
        near = shape.Nearest(from + forward * way);
        way = std::clamp(Dot(near - from, forward), 0.f, length);
    }
    return DistanceSquared(near, from + forward * way) <= Thickness * Thickness;
}
}

BulletNormalData::BulletNormalData(int effectId) : SceneEntityData(effectId)
{
    AssetName = GetDRGameEffect(effectId).AssetName;
}

void BulletBase::OnInit()
{
    SceneEntity::OnInit();
    Object().SetLayer(Constant::Layer::Bullet, true);
}

void BulletBase::HitTargetableObject(TargetableObject& target, const Hit& damage)
{
    if (!damage) return;
    const auto* hero = dynamic_cast<const RoleBase*>(damage->AttackObject());
    if (hero && hero->Bonuses().GetRelicKillMonsterValue() > 0 &&
        target.HpRatio() <= hero->Bonuses().GetRelicKillMonsterValue())
        damage->IsSecKill = true;
    const auto kind = target.EnemyKind();
    if (damage->IsSecKill && kind && !IsEliteOrBoss(*kind)) {
        damage->Damage = int(std::clamp<int64_t>(int64_t(target.MaxHp()) * 5, 0, std::numeric_limits<int>::max()));
        damage->EffectDamage = damage->Damage;
        damage->HitEffectId = 100205;
    }
    if (damage->DamageType != DamageType::BOOM) {
        const Vec3 place = target.Object().Position();
        damage->AttackPoint = {place.X, Object().Position().Y, place.Z};
    }
    if (!damage->BuffList.empty()) ProDamageBuff(target, *damage);
    target.ApplyDamage(damage);

    TargetableObject* attacker = damage->AttackObject();
    if (!attacker || damage->AddHp < 1) return;
    const int excess = attacker->CurHp() + damage->AddHp - attacker->MaxHp();
    if (excess >= 1) attacker->AddHpOverflow(excess);
    attacker->AddHP(damage->AddHp);
}

void BulletBase::ProDamageBuff(const TargetableObject& target, DamageInfo& damage)
{
    std::erase_if(damage.BuffList, [&](const BuffData& buff) {
        const DRBuff* row = BuffUtility::FindBuff(buff.BuffId);
        if (!row) return true;
        if (row->BuffType == BuffType::COLD_PURSUIT) {
            if (target.HpRatio() < damage.OtherTriggerHpRatio + row->BuffFigureList.at(0) * 0.01f)
                damage.Damage = damage.EffectDamage;
            return true;
        }
        if (row->BuffType == BuffType::WEAK_POINT_ATTACK) {
            if (target.Shields().HasShied()) damage.Damage = damage.EffectDamage;
            return true;
        }
        return false;
    });
    if (const Buff* mark = target.Buffs().GetBuff(BuffType::ROSE_MARK)) {
        const int storeys = std::min(target.Buffs().GetBuffEffectStorey(BuffEffectEnum::ROSE_MARK), 3);
        const float share = damage.OtherAddDamagePercent + mark->BaseData().BuffFigureList.at(0) * 0.01f;
        damage.Damage += int(share * float(damage.Damage) * float(storeys));
    }
    if (target.IsHaveBuff(BuffType::FROZEN_VULNERABLE)) damage.Damage = 99999;
}

void BulletEntity::OnShow(engine::EntityData& data)
{
    BulletBase::OnShow(data);
    m_BulletData = &dynamic_cast<BulletNormalData&>(data);
    m_LifeTimer = 0;
    m_Reach = m_BulletData->Reach;
    m_Touched.clear();
    m_FollowPoint = {};
    m_FollowTimer = 0;
    Object().SetRotation(engine::Euler(0, m_BulletData->Angle, 0));
    m_InitPos = Object().Position();
    if (m_BulletData->Damage) m_BulletData->Damage->HitEffectId = m_BulletData->HitEffectId;
}

void BulletEntity::OnUpdate(float elapsed, float realElapsed)
{
    BulletBase::OnUpdate(elapsed, realElapsed);
    m_LifeTimer += elapsed;
    if (m_LifeTimer > m_BulletData->LifeTime) return HideSelf();
    const Vec3 from = Object().Position(), way = Object().Forward() * m_BulletData->Speed;
    const float reach = std::exchange(m_Reach, 0.f);
    if (!Touch(from - Object().Forward() * reach, m_BulletData->Speed + reach)) return HideSelf();
    Object().SetPosition(from + way);
    const float farthest = m_BulletData->MaxFlyDistance;
    if (farthest > 0 && Distance(m_InitPos, from + way) > farthest) return HideSelf();
    if (m_BulletData->FollowDistance > 0) FollowTarget(elapsed);
}

void BulletEntity::FollowTarget(float elapsed)
{
    constexpr float TurnTime = 3; // each step goes a larger share of what is left, so it is there much sooner
    const TargetableObject* target = m_BulletData->Target.Get();
    if (!target || target->IsDead()) m_FollowTimer = TurnTime; // flies on as it is
    if (m_FollowTimer >= TurnTime) return;
    const Vec3 here = Object().Position(), there = target->Object().Position();
    if (!m_FollowPoint && Distance(here, there) < m_BulletData->FollowDistance) m_FollowPoint = there;
    if (!m_FollowPoint) return;
    m_FollowTimer += elapsed;
    const Vec3 way = (*m_FollowPoint - here).Level();
    if (way != Vec3{})
        Object().SetRotation(
            engine::Slerp(Object().Rotation(), engine::LookRotation(way), engine::Clamp01(m_FollowTimer / TurnTime)));
}

bool BulletEntity::Touch(Vec3 from, float length)
{
    const Vec3 forward = Object().Forward();
    const Hit hit = m_BulletData->Damage;
    const bool doesBreak = hit && hit->ObsDamageValue != 0;
    engine::Collider* near[50];
    const int count = The<engine::Physics>().Sphere(
        from + forward * (length * 0.5f), length * 0.5f + Thickness,
        m_BulletData->TargetMask | (doesBreak ? Constant::Layer::BeInjureLayerMask : 0), near);
    Contact contacts[50];
    int touched = 0;
    for (engine::Collider* shape : std::span(near, size_t(count))) {
        const bool isKnown = std::any_of(m_Touched.begin(), m_Touched.end(),
                                         [shape](const auto& known) { return known.Get() == shape; });
        float at = 0;
        if (isKnown || !Meets(*shape, from, forward, length, at)) continue;
        int place = touched++; // in the order of the way
        for (; place > 0 && contacts[place - 1].Way > at; --place) contacts[place] = contacts[place - 1];
        contacts[place] = {shape, at};
    }
    for (const Contact& contact : std::span(contacts, size_t(touched))) {
        if (!contact.What->IsLive()) continue; // an earlier hit of this step took it away
        m_Touched.emplace_back(contact.What);
        Object().SetPosition(from + forward * contact.Way);
        engine::SceneObject& other = contact.What->Object();
        if (Constant::Layer::IsInLayerMask(other.Layer(), Constant::Layer::BeInjureLayerMask) && doesBreak)
            SkillUtility::InjureSceneObject(hit->ObsDamageValue, Ball{Object().Position(), 1});
        if (!Constant::Layer::IsInLayerMask(other.Layer(), m_BulletData->TargetMask)) continue;
        if (auto* target = other.Above<TargetableObject>()) HitTargetableObject(*target, hit);
        if (--m_BulletData->PenetrateNumber < 1) return false;
    }
    return true;
}

}
