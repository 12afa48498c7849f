#pragma once

namespace game {

// How long it has been fought, in game seconds, without the times in which time stood still.
class BattleTimerManager {
public:
    void StartPassTime() { m_IsStarted = true; }
    void Update(float elapsed)
    {
        if (!m_IsStarted) return;
        if (m_PauseTimeCount > 0) m_PauseTimeCount -= elapsed;
        if (m_PauseTimeCount <= 0) m_BattlePassedTime += elapsed;
    }
    void StopTimeCount(float seconds) { m_PauseTimeCount = seconds; } // replaces what is left of a former stop
    float BattlePassedTime() const { return m_BattlePassedTime; }

    void SetStageTime(float stageTime) { m_StageTime = stageTime; }
    float GetCountDownTime() const { return m_StageTime - m_BattlePassedTime; } // below 0 once it is over

private:
    bool m_IsStarted = false;
    float m_BattlePassedTime = 0, m_StageTime = 0, m_PauseTimeCount = 0;
};

}
