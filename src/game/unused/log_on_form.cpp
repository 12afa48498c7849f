/*
 * Makes the page on enabling and leaves its removal to the scope, which skips a page that is
 * already gone.
 */
#include "game/unused/log_on_form.h"

#include "engine/gui/gui.h"

namespace game {

void LogOnForm::OnEnable()
{
    m_UI = &The<engine::Gui>().Make(m_UIPanel);
    m_UI->SetVisible(true);
    m_Scope.AtEnd([this] {
        if (m_UI) m_UI->Remove();
    });
}

}
