/*
 * Turns explosions, shots and sector sweeps into hits on targets. TriggerBlast searches the sphere
 * once, then sends the targets either through HitAsBomb, which works on a copy of the hit, or
 * through HitAsShot, which edits the shared hit. Scene objects and the residue come after the
 * targets. Sweep and HitWithRelic share the relic rule with HitAsShot but leave out its buffs,
 * attack point and healing.
 */
#include "game/battle/combat/blast.h"

#include "engine/base/random.h"
#include "engine/world/physics.h"
#include "game/battle/actors/role_base.h"
#include "game/battle/combat/buffs.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/residue.h"
#include "game/battle/combat/shields.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/asset_ids.h"
#include "game/core/exact_share.h"
#include "game/core/sounds.h"
#include "game/data/rows/fighters.h"

#include <algorithm>
#include <limits>

namespace game {

constexpr GameEffectId RoseHitEffect = 100205;

using engine::The;
using engine::Vec3;

namespace {

// A hero's relic can kill targets with few HP. Returns true if this call has turned `hit` into such a killing hit.
bool ApplyRelicKill(DamageInfo& hit, const TargetableObject& target)
{
    // A hit that is already a killing hit reports false, so in a sweep MakeDeadly runs for the
    // first weakened target and the damage computed from its HP stays in the hit.
    if (hit.IsSecKill) return false;
    const auto* hero = engine::FastCast<const RoleBase>(hit.AttackObject());
    const float share = hero ? hero->Bonuses().GetRelicKillMonsterValue() : 0;
    // A share of 0 switches the relic off. With a share of 0.1, a target at 8% HP is killed and
    // one at 12% is not.
    return hit.IsSecKill = share > 0 && target.HpRatio() <= share;
}

void MakeDeadly(DamageInfo& hit, const TargetableObject& target)
{
    // The product is computed in 64 bits and clamped, because five times 500 million HP would
    // already exceed the range of int.
    hit.Damage = int(std::clamp<int64_t>(int64_t(target.MaxHp()) * 5, 0, std::numeric_limits<int>::max()));
    // ProDamageBuff may later replace Damage with EffectDamage, so both must hold the deadly
    // value.
    hit.EffectDamage = hit.Damage;
    hit.HitEffectId = RoseHitEffect;
}

// Changes the damage of a hit by the hit's own buffs and the target's buffs.
void ProDamageBuff(const TargetableObject& target, DamageInfo& damage)
{
    // Buffs that merely change the damage are used up here and leave the list, as do ids without a
    // usable row. The other buffs stay in the hit for ApplyDamage.
    std::erase_if(damage.BuffList, [&](const BuffData& buff) {
        const DRBuff* row = BuffUtility::FindBuffRow(buff.BuffId);
        if (!row) return true;
        if (row->BuffType == BuffType::COLD_PURSUIT) {
            // With a figure of 30 and an OtherTriggerHpRatio of 0.1, the target must be below 40%
            // HP. FindBuffRow returns a COLD_PURSUIT row only if it has a first figure, so at(0)
            // finds one.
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
    // The bonus builds on the damage chosen above and counts at most three storeys. A figure of
    // 10, an extra share of 0.05 and two storeys give 0.15 × 2 = 30%, so 200 damage becomes 260.
    if (const Buff* mark = target.Buffs().GetBuff(BuffType::ROSE_MARK)) {
        const int storeys = std::min(target.Buffs().GetBuffEffectStorey(BuffEffectEnum::ROSE_MARK), 3);
        const float share = damage.OtherAddDamagePercent + mark->BaseData().BuffFigureList.at(0) * 0.01f;
        damage.Damage += ShareOf(share * float(storeys), damage.Damage);
    }
    // This comes last because it replaces the result of the steps above.
    if (target.IsHaveBuff(BuffType::FROZEN_VULNERABLE)) damage.Damage = 99999;
}

// Deals a copy of the hit to one target, with the centre of the blast as its origin.
void HitAsBomb(TargetableObject& target, const Blast& blast)
{
    // The copy keeps the reduced damage and the attack point of one target out of the hits on the
    // others.
    const Hit hit = blast.Hit->CopySelf();
    hit->DamageType = blast.Hit->DamageType;
    hit->AttackPoint = blast.Centre;
    hit->BoomRaduis = blast.Range;
    if (Distance(target.Object().Position(), blast.Centre) >= 3)
        hit->Damage = ShareOf(blast.FarDamageShare, hit->Damage);
    auto* enemy = dynamic_cast<Enemy*>(&target);
    if (enemy && !(blast.ReachesAir && enemy->IsOrdinaryZombie()))
        enemy->BeBomb(hit);
    else
        target.ApplyDamage(hit);
}

void PushLooseObjects(Vec3 from, float radius)
{
    engine::Collider* colliders[50];
    const int count = The<engine::Physics>().FindInSphere(from, radius, Constant::Layer::EnvRigidbodyMask, colliders);
    // The span ends at count, because the rest of the array is not initialised.
    for (engine::Collider* collider : std::span(colliders, size_t(count))) {
        if (auto* body = collider->Object().Get<engine::Body>()) body->AddExplosionForce(1000, from, radius);
    }
}

}

void HitAsShot(TargetableObject& target, const Hit& damage, float height)
{
    if (!damage) return;
    // The order matters: the relic decides first, the deadly damage is set next, and the buffs
    // then work on that value.
    ApplyRelicKill(*damage, target);
    const auto kind = target.EnemyKind();
    // This also covers hits that arrive with IsSecKill already set. Elites, bosses and targets
    // without an enemy kind keep the normal damage.
    if (damage->IsSecKill && kind && !IsEliteOrBoss(*kind)) MakeDeadly(*damage, target);
    // An explosion keeps its own attack point; other hits get a point at the target, at the height
    // of the shot.
    if (damage->DamageType != DamageType::BOOM) {
        const Vec3 position = target.Object().Position();
        damage->AttackPoint = {position.X, height, position.Z};
    }
    if (damage->UsesTargetMarks || !damage->BuffList.empty()) ProDamageBuff(target, *damage);
    target.ApplyDamage(damage);

    TargetableObject* attacker = damage->AttackObject();
    if (!attacker || damage->AddHp < 1) return;
    // The excess must be computed before AddHP changes CurHp. With 950 of 1000 HP and 100 HP of
    // healing, 50 go to AddHpOverflow, while AddHP still gets the full 100.
    const int excess = attacker->CurHp() + damage->AddHp - attacker->MaxHp();
    if (excess >= 1) attacker->AddHpOverflow(excess);
    attacker->AddHP(damage->AddHp);
}

FoundTargets TriggerBlast(const Blast& blast)
{
    if (blast.Sound > 0) PlayGameSound(blast.Sound + The<engine::VisualRandom>().Int(0, blast.SoundCount));
    if (blast.Effect > 0) {
        auto effect = engine::MakePooled<GameEffectData>(blast.Effect);
        effect->Position = blast.Centre;
        effect->Scale = blast.EffectScale;
        effect->LifeTime = blast.EffectLife;
        The<EffectManager>().AddGameEffect(effect);
    }
    if (blast.IsHeavy) PushLooseObjects(blast.Centre, blast.Range);
    const FoundTargets reached = FindTargets(Sphere{blast.Centre, blast.Range}, blast.Targets);
    for (TargetableObject* target : reached) {
        // A blast without a hit still finds and returns its targets, but deals no damage to them.
        if (!blast.Hit || (blast.OnlyValidTargets && !target->IsValidTarget())) continue;
        if (blast.IsHeavy)
            HitAsBomb(*target, blast);
        else
            HitAsShot(*target, blast.Hit, blast.Centre.Y);
    }
    if (blast.Hit) SkillUtility::InjureSceneObject(blast.Hit->ObsDamageValue, Sphere{blast.Centre, blast.Range});
    if (blast.Residue > 0)
        ResidueBase::Create(blast.Residue, blast.Centre, blast.Hit ? blast.Hit->AttackObject() : nullptr,
                            blast.Targets);
    return reached;
}

void HitWithRelic(TargetableObject& target, const Hit& hit)
{
    // Elites and bosses are not exempt here, in contrast to HitAsShot.
    if (ApplyRelicKill(*hit, target)) MakeDeadly(*hit, target);
    target.ApplyDamage(hit);
}

void Sweep(const Sector& sector, const Hit& hit, SweepRules rules)
{
    for (TargetableObject* target : FindTargets(sector, Constant::Layer::MonsterLayerMask)) {
        if (rules.OnlyValidTargets && !target->IsValidTarget()) continue;
        rules.HasRelic ? HitWithRelic(*target, hit) : target->ApplyDamage(hit);
    }
}

}
