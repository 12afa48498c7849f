/*
 * Decides when the gun spins up, fires and slows down, by polling the touch and death state of its
 * owner in each update. A touch leads from idle through warming up to firing, a release leads to
 * slowing down, and a new touch during that phase resumes fire without another warm-up. The barrel
 * speed lives in the gun, so it carries over from phase to phase.
 */
#include "game/battle/control/mini_gun_phases.h"

#include "game/data/config/game_config.h"

#include <algorithm>

namespace game {

void MiniGunPhaseIdle::OnUpdate(float, float)
{
    if (Owner().IsTouchDown) Change<MiniGunPhasePreFire>();
}

void MiniGunPhaseSpin::Spin(float elapsed)
{
    const float max = float(GameConfig().BATTLE_MINIGUN_MAX_ROTATE_MUZZLE_SPEED);
    // The acceleration is a share of the maximum: with 0.1 and a maximum of 20 the speed changes
    // by 2 per step, so full speed takes about ten steps.
    const float step = float(GameConfig().BATTLE_MINIGUN_MUZZLE_ROTATE_ACCELERATION) * max;
    float& spin = Owner().CurRotateMuzzlePartSpeed;
    m_ChangeStateTimer += elapsed;
    if (Owner().IsTouchDown && spin < max) spin += step;
    if (!Owner().IsTouchDown && spin > 0) spin -= step;
    if (spin > 0) Owner().RotateMuzzlePart();
}

void MiniGunPhasePreFire::OnEnter()
{
    // The base resets the timer that measures the warm-up; without this call a second warm-up
    // would start with old time.
    MiniGunPhaseSpin::OnEnter();
    Owner().CurRotateMuzzlePartSpeed = 0;
}

void MiniGunPhasePreFire::OnUpdate(float elapsed, float)
{
    const bool isWarm = m_ChangeStateTimer > GameConfig().BATTLE_MINIGUN_PRE_FIRE_TIME;
    if (Owner().IsDead()) Change<MiniGunPhaseIdle>();
    if (isWarm && Owner().IsTouchDown) Change<MiniGunPhaseFire>();
    if (!isWarm && !Owner().IsTouchDown) Change<MiniGunPhaseIdle>();
    Spin(elapsed);
}

void MiniGunPhaseFire::OnEnter()
{
    // Starting at 0 puts the first burst one full interval after entry.
    m_FireIntervalTimer = 0;
    Owner().CurRotateMuzzlePartSpeed = float(GameConfig().BATTLE_MINIGUN_MAX_ROTATE_MUZZLE_SPEED);
}

void MiniGunPhaseFire::OnUpdate(float elapsed, float)
{
    if (Owner().IsTouchDown) {
        const float interval = Owner().Data().FireInterval;
        // With an interval of 0.1 and a frame of 0.5 s the timer is cut to 0.29: two bursts, and
        // 0.09 stays for the next update. The test for a positive interval below prevents an
        // endless loop.
        m_FireIntervalTimer = std::min(m_FireIntervalTimer + elapsed, 2.9f * interval); // at most 2 bursts per step
        for (; m_FireIntervalTimer >= interval && interval > 0; m_FireIntervalTimer -= interval)
            Owner().ShowBullet(Owner().GetDamage());
        Owner().RotateMuzzlePart();
    } else {
        Change<MiniGunPhaseStopFire>();
    }
    if (Owner().IsDead()) Change<MiniGunPhaseIdle>();
}

void MiniGunPhaseStopFire::OnUpdate(float elapsed, float)
{
    if (Owner().IsDead()) Change<MiniGunPhaseIdle>();
    if (m_ChangeStateTimer >= GameConfig().BATTLE_MINIGUN_STOP_FIRE_TIME)
        Change<MiniGunPhaseIdle>();
    else if (Owner().IsTouchDown)
        Change<MiniGunPhaseFire>();
    Spin(elapsed);
}

}
