/*
 * Watches for new touches in a routine that runs once per frame and plays a burst at each of them.
 */
#include "game/ui/screen_click_effect.h"

#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "game/core/engine_names.h"

namespace game {

namespace {
constexpr int AboveTips = 3990; // drawing order: above the floating messages
}

void ScreenClickEffectComponent::CreatePool()
{
    if (m_Pool) return;
    m_Pool = &The<engine::Gui>().Make("ScreenClickEffect");
    m_Pool->SetOrder(AboveTips);
    m_Pool->SetVisible(true);
    m_Enable = true;
    m_Scope.Run([this]() -> Routine {
        for (;;) {
            // Waits at the start of each turn, so that `continue` can't loop within one frame
            // while the effect is disabled.
            co_await NextFrame{};
            if (!m_Enable) continue;
            for (const engine::Touch& touch : The<engine::Input>().Touches()) {
                if (touch.Phase == engine::Touch::State::Began) PlayEffect(touch.Position);
            }
        }
    });
}

void ScreenClickEffectComponent::PlayEffect(Vec2 position)
{
    if (!m_Pool || m_Pool->ChildCount() == 0) return;
    // With three bursts the indices run 0, 1, 2, 0, so quick touches use different ones. The check
    // above rules out a division by zero.
    engine::Widget& burst = m_Pool->Child(m_Next++ % m_Pool->ChildCount());
    burst.SetMiddle(The<engine::Gui>().FromPixels(position));
    burst.Play("burst");
}

}
