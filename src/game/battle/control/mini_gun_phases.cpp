#include "game/battle/control/mini_gun_phases.h"

#include "game/data/config/game_config.h"

#include <algorithm>

namespace game {

void MiniGunPhaseIdle::OnUpdate(float, float)
{
    if (It().IsTouchDown) Change<MiniGunPhasePreFire>();
}

void MiniGunPhaseSpin::Spin(float elapsed)
{
    const float most = float(GameConfig().BATTLE_MINIGUN_MAX_ROTATE_MUZZLE_SPEED);
    const float step = float(GameConfig().BATTLE_MINIGUN_MUZZLE_ROTATE_ACCELERATION) * most;
    float& spin = It().CurRotateMuzzlePartSpeed;
    m_ChangeStateTimer += elapsed;
    if (It().IsTouchDown && spin < most) spin += step;
    if (!It().IsTouchDown && spin > 0) spin -= step;
    if (spin > 0) It().RotateMuzzlePart();
}

void MiniGunPhasePreFire::OnEnter()
{
    MiniGunPhaseSpin::OnEnter();
    It().CurRotateMuzzlePartSpeed = 0;
}

void MiniGunPhasePreFire::OnUpdate(float elapsed, float)
{
    const bool isWarm = m_ChangeStateTimer > GameConfig().BATTLE_MINIGUN_PRE_FIRE_TIME;
    if (It().IsDead()) Change<MiniGunPhaseIdle>();
    if (isWarm && It().IsTouchDown) Change<MiniGunPhaseFire>();
    if (!isWarm && !It().IsTouchDown) Change<MiniGunPhaseIdle>();
    Spin(elapsed);
}

void MiniGunPhaseFire::OnEnter()
{
    m_FireIntervalTimer = 0;
    It().CurRotateMuzzlePartSpeed = float(GameConfig().BATTLE_MINIGUN_MAX_ROTATE_MUZZLE_SPEED);
}

void MiniGunPhaseFire::OnUpdate(float elapsed, float)
{
    if (It().IsTouchDown) {
        const float interval = It().Data().FireInterval;
        m_FireIntervalTimer = std::min(m_FireIntervalTimer + elapsed, 2.9f * interval); // a long frame: two bursts
        for (; m_FireIntervalTimer >= interval && interval > 0; m_FireIntervalTimer -= interval)
            It().ShowBullet(It().GetDamage());
        It().RotateMuzzlePart();
    } else {
        Change<MiniGunPhaseStopFire>();
    }
    if (It().IsDead()) Change<MiniGunPhaseIdle>();
}

void MiniGunPhaseStopFire::OnUpdate(float elapsed, float)
{
    if (It().IsDead()) Change<MiniGunPhaseIdle>();
    if (m_ChangeStateTimer >= GameConfig().BATTLE_MINIGUN_STOP_FIRE_TIME)
        Change<MiniGunPhaseIdle>();
    else if (It().IsTouchDown)
        Change<MiniGunPhaseFire>();
    Spin(elapsed);
}

}
