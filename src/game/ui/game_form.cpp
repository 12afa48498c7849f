#include "game/ui/game_form.h"

#include "engine/gui/gui.h"
#include "engine/gui/package.h"
#include "game/core/common_utility.h"
#include "game/core/form_ids.h"
#include "game/core/guide_events.h"
#include "game/core/new_day.h"
#include "game/core/queries.h"

namespace game {

void GameForm::OnInit()
{
    if (!RootWidget()) engine::Fail("no interface package contains the form \"{0}\"", Name());
    m_Root = RootWidget();
    m_Form = this;
    BindAll();
    if (!m_IsBound) FailMissing();
}

// Resets the selected pages of all widgets to their start values. Skips lists, because they are filled again.
static void ResetPages(Widget& widget)
{
    for (const engine::gui::PageSet& pages : widget.GetNode().Pages) widget.SetPage(pages.Name, pages.Start);
    if (widget.GetNode().Kind == engine::gui::Kind::List) return;
    for (int i = 0; i < widget.ChildCount(); ++i) ResetPages(widget.Child(i));
}

void GameForm::OnOpen(const std::any& data)
{
    m_Data = data;
    ResetPages(Root()); // otherwise widgets would keep the pages that were selected when the form closed
    Start();
    m_Scope.On<NewDayEvent>([this] { InvalidateParts(); });
    OpenParts();
    if (!IsOpen()) return; // OnOpened has closed the form
    RefreshParts();
    Root().PlayAll("OpenAni");
}

void GameForm::OnUncovered() { InvalidateParts(); } // the player may have changed something on the form above

void GameForm::OnUpdate(float elapsed, float realElapsed) { View::UpdateParts(elapsed, realElapsed); }

void GameForm::OnClose(bool isShutdown)
{
    Stop(isShutdown);
    if (isShutdown) return;
    Root().FinishMotions();
    for (const std::string_view name : engine::Words(Root().GetNode().Reveals)) {
        if (const auto other = FormByName(name)) The<engine::Forms>().SetVisible(*other, true);
    }
    if (ClearsTip()) Fire(UIFlyTextEventArgs{});
}

bool GameForm::ClearsTip() const { return true; }

void GameForm::SetUiSize() { Root().SetX((The<engine::Gui>().Root().Width() - Root().Width()) / 2); }

void GameForm::CheckGuide()
{
    if (IsGuideOn()) Fire(CheckNewGuide{});
}

}
