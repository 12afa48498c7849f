#pragma once
#include <algorithm>

namespace game {

// A value and a second one that slides after it: what was just lost. Knows no drawing.
class HPController {
public:
    static constexpr float CHANGE_HP_SPEED = 0.08f; // share of the gap that closes in a step
    static constexpr float HideAfter = 2;           // seconds, when full

    void InitHp(int maxHp) { *this = {}, m_MaxHp = m_StartHp = m_EndHp = float(maxHp); }
    void UpdateMaxHp(int maxHp) { m_MaxHp = float(maxHp); }
    void UpdateHp(int hp) { m_EndHp = std::clamp(float(hp), 0.f, std::max(m_MaxHp, 0.f)); }
    void UpdateShield(float shield) { m_Shield = std::max(shield, 0.f); }
    void Step(float elapsed);

    float Top() const { return Share(m_EndHp); }    // what it has
    float Cost() const { return Share(m_StartHp); } // what it had
    float Shield() const { return Share(m_EndHp + m_Shield); }
    bool IsWorthShowing() const { return m_FullFor < HideAfter; } // hurt or shielded, or so a moment ago

private:
    float Share(float value) const // with a shield beyond the maximum the whole bar stands for both
    {
        const float whole = std::max(m_MaxHp, m_EndHp + m_Shield);
        return whole > 0 ? std::min(value / whole, 1.f) : 0;
    }
    float m_MaxHp = 0, m_StartHp = 0, m_EndHp = 0, m_Shield = 0;
    float m_FullFor = HideAfter; // begins hidden
};

// A boss's health in five layers.
struct BossLayers {
    int Full = 0;   // that still hold health
    float Lost = 0; // of the front one, 0 to 1
    static BossLayers Of(int hp, int maxHp);
};

}
