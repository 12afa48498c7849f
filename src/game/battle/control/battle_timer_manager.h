#pragma once

namespace game {

// Measures the duration of the fight in game seconds, without the time during which the clock was stopped.
class BattleTimerManager {
public:
    void StartPassTime() { m_IsStarted = true; }
    void Update(float elapsed)
    {
        if (!m_IsStarted) return;
        if (m_PauseTimeCount > 0) m_PauseTimeCount -= elapsed;
        if (m_PauseTimeCount <= 0) m_BattlePassedTime += elapsed;
    }
    void StopTimeCount(float seconds) { m_PauseTimeCount = seconds; } // replaces the rest of an earlier stop
    float BattlePassedTime() const { return m_BattlePassedTime; }

    void SetStageTime(float stageTime) { m_StageTime = stageTime; }
    float GetCountDownTime() const { return m_StageTime - m_BattlePassedTime; } // seconds left; below 0: time over

private:
    bool m_IsStarted = false;
    float m_BattlePassedTime = 0, m_StageTime = 0, m_PauseTimeCount = 0;
};

}
