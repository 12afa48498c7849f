/*
 * Creates each cover on first use and then only shows or hides it; timers count real time, so a
 * changed game speed does not lengthen the wait.
 */
#include "game/lobby/menue_ready_mask_component.h"

#include "engine/gui/gui.h"
#include "game/core/loading_page.h"

namespace game {

engine::Widget& MenueReadyMaskComponent::Make(const char* item)
{
    engine::Widget& mask = The<engine::Gui>().Make(item);
    // One below the loading page, which therefore covers the masks.
    mask.SetOrder(LoadingPageOrder - 1);
    mask.SetVisible(false);
    return mask;
}

void MenueReadyMaskComponent::ShowMask(float waitTime, std::function<void()> func)
{
    if (!m_Mask) m_Mask = &Make("Ui_Menu/MenuMask");
    if (m_Mask->IsVisible()) return;
    if (m_StaticMask && m_StaticMask->IsVisible()) ShowStaticMask(waitTime);
    m_Mask->SetVisible(true);
    m_Mask->SetAlpha(1);
    m_Mask->Play("cover", [this, waitTime, func = std::move(func)] {
        m_Scope.After(
            waitTime,
            [this, func] {
                // The mask stays visible until "reveal" ends, so a ShowMask call made by `func` is
                // ignored.
                m_Mask->Play("reveal", [this] { m_Mask->SetVisible(false); });
                if (func) func();
            },
            engine::Time::Real);
    });
}

void MenueReadyMaskComponent::LoadingSwitch(bool enable)
{
    if (!m_Wheel && enable) m_Wheel = &Make("Ui_Menu/LoadingWheel");
    if (!m_Wheel) return;
    m_Wheel->SetVisible(enable);
    if (enable && !m_Wheel->IsPlaying("turn")) m_Wheel->Play("turn");
}

void MenueReadyMaskComponent::ShowStaticMask(float waitTime)
{
    if (!m_StaticMask) {
        if (waitTime <= 0) return;
        m_StaticMask = &Make("Ui_Menu/StaticMask");
    }
    // Drops the timer of an earlier call, which would otherwise hide the mask before the new time
    // is over.
    m_StaticScope.Begin();
    m_StaticMask->SetVisible(waitTime > 0);
    if (waitTime > 0)
        m_StaticScope.After(
            waitTime, [this] { m_StaticMask->SetVisible(false); }, engine::Time::Real);
}

}
