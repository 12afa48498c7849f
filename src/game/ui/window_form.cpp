/*
 * Closes a popup when its optional "bg" widget is touched and makes its "window" pop up at
 * opening.
 */
#include "game/ui/window_form.h"

#include "engine/gui/tweens.h"

namespace game {

void WindowForm::OnInit()
{
    GameForm::OnInit();
    if (Widget* ground = Root().Find("bg")) ground->OnClick([this] { CloseBtn(); });
}

void WindowForm::OnOpen(const std::any& data)
{
    GameForm::OnOpen(data);
    Widget* window = Root().Find("window");
    if (!IsOpen() || !window || window->HasMotion("OpenAni")) return; // the window has its own animation
    // Grows from 0.8 past full size to 1.05, then settles at 1, in 0.15 seconds altogether.
    window->SetScale(0.8f);
    engine::Sequence pop(m_Scope);
    pop.Add(engine::ScaleTo(m_Scope, *window, 1.05f, 0.1f)).Add(engine::ScaleTo(m_Scope, *window, 1, 0.05f));
    pop.RealTime();
}

}
