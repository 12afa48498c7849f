/*
 * Moves the delayed HP value towards the current one, times how long the bar has been full, and
 * splits boss HP into layers.
 */
#include "game/battle/hud/hp_controller.h"

#include <cmath>

namespace game {

void HPController::Step(float elapsed)
{
    if (std::abs(m_StartHp - m_EndHp) > 0.01f)
        m_StartHp -= (m_StartHp - m_EndHp) * CHANGE_HP_SPEED;
    else
        m_StartHp = m_EndHp;
    if (m_EndHp < m_MaxHp || m_Shield >= 1)
        m_SecondsFull = 0;
    else if (m_SecondsFull < HideAfter)
        m_SecondsFull += elapsed;
}

BossLayers BossLayers::Of(int hp, int maxHp)
{
    const float layer = std::ceil(float(std::max(maxHp, 1)) / 5);
    const float now = float(std::clamp(hp, 0, std::max(maxHp, 1)));
    // With 450 of 1000 HP a layer holds 200: ceil(2.25) gives 3 layers, and the front one has lost
    // (600 - 450) / 200 = 0.75.
    const int full = int(std::ceil(now / layer));
    return {full, (layer * float(full) - now) / layer};
}

}
