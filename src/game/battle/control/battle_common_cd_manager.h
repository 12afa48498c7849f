#pragma once

namespace game {

// One cool-down for all fighters: whoever acts starts it, and the trees of the others wait.
class BattleCommonCDManager {
public:
    static constexpr int COMMON_CD = 2; // seconds

    void Update(float elapsed) // while it is fought
    {
        if (m_CD > 0) m_CD -= elapsed;
    }
    void ResetCD() { m_CD = COMMON_CD; }
    bool IsCommonCDOver() const { return m_CD <= 0; }

private:
    float m_CD = 0;
};

}
