/*
 * Implements two exploding enemies. The first shows a warning effect at its first real target and
 * explodes a little ahead of itself when it dies. The second starts a countdown at its first real
 * target, warns when that target comes close, and finally kills itself; the explosion then comes
 * from AfterDead, as with any other death. Its effects, sounds and target live in one state object
 * that OnShow resets, so nothing carries over when the enemy is shown again.
 */
#include "game/battle/enemies/special_bombs.h"

#include "engine/motion/particles.h"
#include "game/battle/combat/areas.h"
#include "game/battle/combat/effects.h"
#include "game/battle/combat/skill_range.h"
#include "game/battle/enemies/troupemesh.h"
#include "game/battle/queries.h"
#include "game/core/asset_ids.h"
#include "game/core/constants.h"
#include "game/core/exact_share.h"
#include "game/core/sounds.h"
#include "game/core/test_component.h"
#include "game/data/rows/fighters.h"

namespace game {

constexpr GameEffectId WillExplodeEffect = 400120;
constexpr GameEffectId BombFlameEffect = 400122;
constexpr GameEffectId BombCountdownEffect = 400123;
constexpr GameEffectId BombSparksEffect = 400124;
constexpr GameEffectId BombSmokeEffect = 400125;
constexpr int ExplosionSkill = 20021, LargeExplosionSkill = 20022;
constexpr GameSoundId BombFindsTargetSound = 30302;
constexpr GameSoundId WillExplodeSound = 30303;

namespace {
// Lifetime for effects that should stay until something removes them; 99999 seconds are nearly 28
// hours.
constexpr float Always = 99999;
}

// ---- Special_BombDestruct

void Special_BombDestruct::OnShow(engine::EntityData& data)
{
    SpecialEnemy::OnShow(data);
    m_IsAddFootEffct = false;
}

void Special_BombDestruct::FindTarget(engine::SceneObject* target, bool isWander)
{
    SpecialEnemy::FindTarget(target, isWander);
    // The order matters: wandering returns before the exchange, so it does not use up the flag.
    // The first real target sets it, and later targets return here.
    if (isWander || std::exchange(m_IsAddFootEffct, true)) return;
    The<EffectManager>().AddGameEffect(WillExplodeEffect, Always, *this);
}

// Replaces the base handling completely, so there is no blood and no push back.
void Special_BombDestruct::AfterDead(const Hit&)
{
    // Effect and damage share this centre. Normalizing keeps it exactly 2 units ahead, whatever
    // the length of the forward vector.
    const Vec3 ahead = Object().Position() + Normalize(Object().Forward()) * 2;
    The<EffectManager>().AddGameEffect(GameEffects::SmallExplosion, 5, ahead);
    DamageNearbyHeroes(ahead);
    HideSelf();
}

// ---- Special_BombShell

void Special_BombShell::OnShow(engine::EntityData& data)
{
    SpecialEnemy::OnShow(data);
    // Besides the flags, this drops the hold on movement that the last countdown left in the
    // state; otherwise the enemy would appear unable to walk.
    m_State = {};
    The<EffectManager>().AddGameEffect(BombSmokeEffect, 999, *this);
}

void Special_BombShell::FindTarget(engine::SceneObject* target, bool isWander)
{
    SpecialEnemy::FindTarget(target, isWander);
    // As the flag is set once per showing, a change of target neither restarts the countdown nor
    // replaces LockTarget.
    if (isWander || std::exchange(m_State.IsAddFootEffct, true)) return;
    m_State.LockTarget = target;
    m_State.FlameEffectEntityId = The<EffectManager>().AddGameEffect(BombFlameEffect, Always, *this);
    m_State.FindSoundId = PlaySound(BombFindsTargetSound);
    PausableScope().Run([this] { return Countdown(); });
}

bool Special_BombShell::OnCall(Name operation, const engine::CallValues& values)
{
    if (operation == Name("FootEffect_1"))
        m_State.FootEffectEntityId = The<EffectManager>().AddGameEffect(WillExplodeEffect, Always, *this);
    else if (operation == Name("FindTargetSound"))
        m_State.FindSoundId = PlaySound(BombFindsTargetSound);
    else
        return SpecialEnemy::OnCall(operation, values);
    return true;
}

// Takes 18.3 seconds in all: 15 with the flame, 3 with sparks and a faster lamp, and 0.3 for the
// final clip.
Routine Special_BombShell::Countdown()
{
    co_await Seconds(15);
    The<EffectManager>().RemoveGameEffect(m_State.FootEffectEntityId);
    The<EffectManager>().RemoveGameEffect(m_State.FlameEffectEntityId);
    The<EffectManager>().AddGameEffect(BombSparksEffect, Always, *this);
    m_Troupemesh->ledSpeedIndex = 0.5f;
    co_await Seconds(3);
    // The hold is kept in m_State, not in a local variable, so it outlasts this routine.
    m_State.StoppedMove = Hold(StatusEffect::MovementStopped);
    Body().Play("Skill", 0.2f);
    // At triple speed, the 0.3 seconds of waiting below cover about 0.9 seconds of the clip.
    SetPlaySpeed(3);
    co_await Seconds(0.3f);
    EnemyDie(); // the next update handles the death
}

void Special_BombShell::OnUpdate(float elapsed, float realElapsed)
{
    SpecialEnemy::OnUpdate(elapsed, realElapsed);
    const engine::SceneObject* target = m_State.LockTarget.Get();
    if (m_State.IsShowBoomRange || !target || IsDeaded()) return;
    // Compares squares to avoid a root: 36 stands for a distance of 6, and a target at exactly 6
    // gives no warning yet.
    if (DistanceSquared(target->Position(), Object().Position()) >= 36) return;
    // A frozen enemy does not lose its warning. The flag is set in Warn, so this test runs again
    // in later updates until the effect has ended.
    if (!IsHaveBuff(BuffType::FROZEN) && !IsHaveBuff(BuffType::STOP_TIME)) Warn();
}

void Special_BombShell::Warn()
{
    m_State.IsShowBoomRange = true;
    The<EffectManager>().AddGameEffect(BombCountdownEffect, Always, *this);
    // The warning sound takes the place of the first one. Clearing that id also keeps Frozen from
    // starting the old sound again.
    StopIfPlaying(m_State.FindSoundId);
    m_State.WillBoomSoundId = PlaySound(WillExplodeSound);
}

void Special_BombShell::Frozen(bool isFreeze)
{
    SpecialEnemy::Frozen(isFreeze);
    if (IsDead()) return;
    Object().ForEachInChildren<engine::ParticleSystem>(
        [&](auto& particles) { particles.SetSpeed(isFreeze ? 0 : 1); });
    for (const auto& [playing, id] :
         {std::pair(&m_State.FindSoundId, BombFindsTargetSound), {&m_State.WillBoomSoundId, WillExplodeSound}}) {
        // Freezing stops a sound but keeps its id, which marks it as one to resume. Thawing plays
        // it from the start and stores the new id. A sound that was never started, or was ended by
        // StopIfPlaying, has no id and stays silent.
        if (!*playing) continue;
        if (isFreeze)
            StopSound(**playing);
        else
            *playing = PlaySound(id);
    }
}

void Special_BombShell::StopIfPlaying(std::optional<int>& sound)
{
    // The id is cleared as it is read, so a second call does nothing. OnHide relies on this after
    // AfterDead has already stopped the sound.
    if (const std::optional<int> playing = std::exchange(sound, {})) StopSound(*playing);
}

void Special_BombShell::AfterDead(const Hit&)
{
    The<EffectManager>().AddGameEffect(GameEffects::SmallExplosion, 5, Object().Position());
    // Damage needs the position, target and data of the enemy, so it comes before HideSelf.
    BoomDamage();
    StopIfPlaying(m_State.WillBoomSoundId);
    PlaySound(GameSounds::WalkingBombExplodes);
    HideSelf();
}

void Special_BombShell::BoomDamage()
{
    const auto& skills = GetEnemyData().SkillDatas();
    const Vec3 position = Object().Position();
    // Draws the range for debugging and has no influence on the damage.
    const auto preview = [&](float radius, float angle) {
        if (The<Test::TestComponent>().IsShowDebugSkillRange)
            SkillUtility::ShowSkillRange(1, position, SkillDamageCountType::SECTOR, radius, angle,
                                         Object().Forward());
    };
    if (skills.empty()) {
        preview(GetEnemyData().DamageDistance(), 360);
        return DamageNearbyHeroes(position);
    }
    // If the enemy has both skills, ExplosionSkill wins. With neither, the search ends at end(),
    // which must not be dereferenced below.
    const auto found = skills.find(skills.contains(ExplosionSkill) ? ExplosionSkill : LargeExplosionSkill);
    if (found == skills.end())
        engine::Fail("{0} does no damage: it has neither skill {1} nor {2}", Object().Name(), ExplosionSkill,
                     LargeExplosionSkill);
    const DRMonsterSkill& row = *found->second;
    const Hit hit = MakeHit(this);
    // SkillApplyValue is a percentage of the attack value: 150 with an attack of 200 gives 300.
    hit->Damage = ShareOf(row.SkillApplyValue * 0.01, GetAttributes().GetAttack());
    hit->DamageType = DamageType::BOOM;
    // SkillRange holds the radius first and the angle second.
    preview(row.SkillRange.at(0), row.SkillRange.at(1));
    SkillUtility::UmbrellaDamage({position, Object().Forward(), row.SkillRange.at(0), row.SkillRange.at(1)}, hit,
                                 {Constant::Layer::PlayerLayerMask, row.SkillObject, row.Id, &Object()});
    const engine::SceneObject* target = m_State.LockTarget.Get();
    // The area damage above is limited to the player layer. In this mode the locked target can be
    // an obstacle, which is therefore damaged separately, if in range, with the full attack value
    // instead of the skill's share.
    if (!target || CurrentBattleMode() != BattleModeEnum::MINIGUN || target->Tag() != Name(Constant::Obstructions) ||
        Distance(target->Position(), position) > row.SkillRange.at(0))
        return;
    if (auto* obstacle = FindInParentsOrChildren<IBeInjure>(*target)) obstacle->BeInjure(GetAttributes().GetAttack());
}

void Special_BombShell::OnHide(bool isShutdown)
{
    // An enemy can be hidden without having exploded, so both sounds are ended here as well.
    StopIfPlaying(m_State.FindSoundId);
    StopIfPlaying(m_State.WillBoomSoundId);
    m_Troupemesh->ledSpeedIndex = 0;
    SpecialEnemy::OnHide(isShutdown);
}

}
