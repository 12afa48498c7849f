#pragma once

namespace game {

// A cool-down that all fighters share: a fighter that acts starts it, and the behaviour trees of all others wait.
class BattleCommonCDManager {
public:
    static constexpr int COMMON_CD = 2; // seconds between ultimate skills that heroes cast automatically

    void Update(float elapsed) // called only during the fight
    {
        if (m_CD > 0) m_CD -= elapsed;
    }
    void ResetCD() { m_CD = COMMON_CD; }
    bool IsCommonCDOver() const { return m_CD <= 0; }

private:
    float m_CD = 0;
};

}
