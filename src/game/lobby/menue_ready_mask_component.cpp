#include "game/lobby/menue_ready_mask_component.h"

#include "engine/gui/gui.h"
#include "game/core/loading_page.h"

namespace game {

void MenueReadyMaskComponent::ShowMask(float waitTime, std::function<void()> func)
{
    if (!m_Mask) {
        m_Mask = &The<engine::Gui>().Make("Ui_Menu/MenuMask");
        m_Mask->SetOrder(PageOrder - 1);
        m_Mask->SetVisible(false);
    }
    if (m_Mask->IsVisible()) return;
    m_Mask->SetVisible(true);
    m_Mask->SetAlpha(1);
    m_Mask->Play("cover", [this, waitTime, func = std::move(func)] {
        m_Scope.After(
            waitTime,
            [this, func] {
                m_Mask->Play("reveal", [this] { m_Mask->SetVisible(false); });
                if (func) func();
            },
            engine::Time::Real);
    });
}

}
