/*
 * Sends the elapsed time to the shader while isScroll is true; time also counts while it is false,
 * so the clouds jump ahead when scrolling resumes.
 */
#include "game/scene/scroll_edge_control.h"

namespace game {

void ScrollEdgeControl::OnFrame(float elapsed)
{
    static const engine::Name isOn{"_isScroll"}, offset{"_CurrOffsetVal"};
    m_Time += elapsed;
    if (!m_Renderer) return;
    m_Renderer->Override(isOn, isScroll ? 1 : 0);
    if (isScroll) m_Renderer->Override(offset, m_Time);
}

}
