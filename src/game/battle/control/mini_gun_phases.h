#pragma once
#include "game/battle/control/mini_gun.h"

// The states of the mini gun: it warms up, fires while the player touches the stick, and slows down.
namespace game {

using MiniGunPhaseBase = engine::State<MiniGun>;

class MiniGunPhaseIdle : public MiniGunPhaseBase {
public:
    void OnUpdate(float elapsed, float realElapsed) override;
};

// The speed of the barrels changes by a fixed amount in each game step, not by elapsed time.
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
