/*
 * Throws a hero's bombs one by one and lets each explode in two stages. ThrowBombs is a routine
 * that turns the hero, picks a target and shows a SkillBomb, whose data carries the damage, range
 * and effects. From then on the bomb flies on its own, while the routine prepares the next one.
 */
#include "game/battle/skills/hero/bomb_throw.h"

#include "engine/base/clock.h"
#include "game/battle/actors/role1008_carl.h"
#include "game/battle/combat/blast.h"
#include "game/battle/combat/bombs.h"
#include "game/battle/combat/searches.h"
#include "game/battle/enemies/enemy.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/sounds.h"

namespace game {

constexpr GameEffectId ThrownBombEffect = 100802;
constexpr GameSoundId BombFliesSound = 10034;

namespace {

class SkillBomb : public ThrownWeapon {
    void OnShow(engine::EntityData& data) override
    {
        ThrownWeapon::OnShow(data);
        ThrowTo(Data().TargetPosition, 3);
    }
    void OnLanded() override
    {
        StopFlight(false);
        Blast blast = MakeBlast(Object().Position().Horizontal() + engine::Up * 0.1f, 6);
        blast.IsHeavy = true;
        blast.ReachesAir = true;
        blast.FarDamageShare = 0.5f;
        blast.SoundCount = 3;
        blast.Hit = nullptr; // only sound and effect now; the damage follows 0.2 s later
        TriggerBlast(blast);
        // The lambda keeps its own copy of the blast, so the damage strikes where the effect was
        // shown. Effect and sound are cleared because the first call has already played them. The
        // bomb hides itself only afterwards, since the lambda still needs its data.
        m_Scope.After(0.2f, [this, blast]() mutable {
            blast.Hit = Data().Damage;
            blast.Effect = blast.Sound = 0;
            TriggerBlast(blast);
            HideSelf();
        });
    }
};

Routine KeepFacing(Role1008& role, Ref<Enemy> target, float seconds)
{
    const double until = The<engine::Clock>().GameTime() + seconds;
    while (The<engine::Clock>().GameTime() < until) {
        // The target may vanish while the routine waits, so it is tested anew in each step.
        if (target) role.TowardsTarget(target->Object().Position());
        co_await NextStep{};
    }
}

}

Enemy* FindGroupCentre(const Role1008& role, float range)
{
    const Enemies near = SkillUtility::FindEnemyListSortByDistance(role.Object().Position(), range, true, true);
    return SkillUtility::FindMaxHitEnemy(near, range);
}

Routine ThrowBombs(Role1008& role, Ref<Enemy> target, BombThrow bombThrow)
{
    // A fractional count is rounded up: 2.5 gives the passes 0, 1 and 2, so three bombs. Each pass
    // takes 0.5 s plus PauseSeconds, even the last one.
    for (int i = 0; float(i) < bombThrow.Bombs; ++i) {
        role.AnimController().PlaySkillAttack();
        co_await KeepFacing(role, target, 0.5f);
        // A target that is still valid is kept, so the bombs don't switch between enemies without
        // need.
        if (!target || !target->IsValidTarget()) target = FindGroupCentre(role, bombThrow.Range);
        if (target) role.TowardsTargetDirectly(target->Object().Position());
        const Vec3 position = role.Object().Position(), forward = role.GetRoleAngleGameObj().Forward();
        auto bomb = engine::MakePooled<BulletNormalData>(ThrownBombEffect);
        bomb->Position = position + engine::Up * 1.5f + forward * 0.5f;
        // Aims 1 m in front of the target, or 5 m ahead of the hero if there is none.
        bomb->TargetPosition =
            target ? target->Object().Position() + target->Object().Forward() : position + forward * 5;
        bomb->Angle = engine::Yaw(forward);
        bomb->LifeTime = 10;
        bomb->Damage = bombThrow.Damage;
        bomb->TargetMask = Constant::Layer::BeBombLayerMask;
        bomb->BombRange = bombThrow.Range;
        bomb->BombEffectId = GameEffects::GroundCracks;
        bomb->BombSoundId = GameSounds::Explosion;
        The<engine::Entities>().Show<SkillBomb>(bomb);
        PlayGameSound(BombFliesSound);
        co_await KeepFacing(role, target, bombThrow.PauseSeconds);
    }
}

}
