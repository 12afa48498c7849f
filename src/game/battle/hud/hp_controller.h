#pragma once
#include <algorithm>

namespace game {

// Calculates the values of an HP bar: the current HP, and a second value that follows slowly to show the loss.
class HPController {
public:
    static constexpr float CHANGE_HP_SPEED = 0.08f; // share of the visible HP loss removed from the bar per step
    static constexpr float HideAfter = 2;           // seconds with full HP until the bar is hidden

    void InitHp(int maxHp)
    {
        *this = {};
        m_MaxHp = m_StartHp = m_EndHp = float(maxHp);
    }
    void UpdateMaxHp(int maxHp) { m_MaxHp = float(maxHp); }
    void UpdateHp(int hp) { m_EndHp = std::clamp(float(hp), 0.f, std::max(m_MaxHp, 0.f)); }
    void UpdateShield(float shield) { m_Shield = std::max(shield, 0.f); }
    void Step(float elapsed);

    float HpShare() const { return Share(m_EndHp); } // current HP, as a share of the bar
    // follows the current HP slowly, so that the bar shows the HP just lost
    float RecentHpShare() const { return Share(m_StartHp); }
    float HpAndShieldShare() const { return Share(m_EndHp + m_Shield); }
    bool IsWorthShowing() const { return m_SecondsFull < HideAfter; } // false: the HP have been full for a while

private:
    float Share(float value) const // returns the share of the maximum HP, or of HP plus shield if that is more
    {
        const float whole = std::max(m_MaxHp, m_EndHp + m_Shield);
        return whole > 0 ? std::min(value / whole, 1.f) : 0;
    }
    float m_MaxHp = 0, m_StartHp = 0, m_EndHp = 0, m_Shield = 0;
    float m_SecondsFull = HideAfter; // seconds with full HP; the bar is hidden at first
};

// A boss's HP, divided into five layers.
struct BossLayers {
    int Remaining = 0; // HP layers that are not empty
    float Lost = 0;    // share of its HP that the front layer has lost, 0–1
    static BossLayers Of(int hp, int maxHp);
};

}
