#pragma once
#include "game/battle/control/mini_gun.h"

// How the gun fires: it warms up, fires as long as it is held, and runs down.
namespace game {

using MiniGunPhaseBase = engine::State<MiniGun>;

class MiniGunPhaseIdle : public MiniGunPhaseBase {
public:
    void OnUpdate(float elapsed, float realElapsed) override;
};

// The barrels run up and down by a fixed step for each step of the game, not by time.
class MiniGunPhaseSpin : public MiniGunPhaseBase {
public:
    void OnEnter() override { m_ChangeStateTimer = 0; }

protected:
    void Spin(float elapsed);
    float m_ChangeStateTimer = 0;
};

class MiniGunPhasePreFire : public MiniGunPhaseSpin {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;
};

class MiniGunPhaseFire : public MiniGunPhaseBase {
public:
    void OnEnter() override;
    void OnUpdate(float elapsed, float realElapsed) override;

private:
    float m_FireIntervalTimer = 0;
};

class MiniGunPhaseStopFire : public MiniGunPhaseSpin {
public:
    void OnUpdate(float elapsed, float realElapsed) override;
};

}
