#pragma once
#include "game/ui/view.h"

// Panels that each belong to a single battle mode. They read the battle's numbers in each frame.
namespace game {

// Shows how many spiders were killed, and the remaining time.
class BattleFormSpiderPanel : public View {
public:
    using View::View;

private:
    void OnOpened() override;
    void Update(float elapsed, float realElapsed) override;
    void SetValue(int now, int max);
    int m_Now = -1, m_Max = -1, m_Second = -1;
    float m_ZeroX = 0;
};

// Shows how many metres the team must still run.
class BattleFormDistancePanel : public View {
public:
    using View::View;

private:
    void OnOpened() override { m_Distance = -1; }
    void Update(float elapsed, float realElapsed) override;
    int m_Distance = -1;
};

// Shows the HP of the object that the gun defends.
class BattleFormMiniGunPanel : public View {
public:
    using View::View;

private:
    void OnOpened() override { m_Ratio = -1; }
    void Update(float elapsed, float realElapsed) override;
    float m_Ratio = -1;
};

// A ring that shows how much longer the stopped time lasts.
class BattleFormPauseTimerItemPanel : public View {
public:
    using View::View;

private:
    void Bind() override;
    void OnOpened() override { SetVisible(false); }
    void Update(float elapsed, float realElapsed) override;
    float m_StopDuration = 0, m_StopDurationRunning = 0;
};

}
