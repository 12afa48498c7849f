#pragma once
#include "game/ui/view.h"

// What single modes have to show. Each is seen on its mode's page and reads the battle's numbers in every frame.
namespace game {

// How many of the spiders fell, and the time that is left.
class BattleFormSpiderPanel : public View {
public:
    using View::View;

private:
    void Opened() override;
    void Update(float elapsed, float realElapsed) override;
    void SetValue(int now, int max);
    int m_Now = -1, m_Max = -1, m_Second = -1;
    float m_ZeroX = 0;
};

// The metres that are left to run.
class BattleFormDistancePanel : public View {
public:
    using View::View;

private:
    void Opened() override { m_Distance = -1; }
    void Update(float elapsed, float realElapsed) override;
    int m_Distance = -1;
};

// The life of what the gun defends.
class BattleFormMiniGunPanel : public View {
public:
    using View::View;

private:
    void Opened() override { m_Ratio = -1; }
    void Update(float elapsed, float realElapsed) override;
    float m_Ratio = -1;
};

// The ring that empties while time stands still.
class BattleFormPauseTimerItemPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void Opened() override { SetVisible(false); }
    void Update(float elapsed, float realElapsed) override;
    float m_StopDuration = 0, m_StopDurationRunning = 0;
};

}
