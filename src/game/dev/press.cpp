/*
 * Finds widgets by path and touches them as a player would, through the input system. Press and
 * PressWidget refuse a widget that a touch could not reach, so automatic play cannot use hidden or
 * covered buttons. CloseFormOverLobby and LeaveFinishForm do one step per call and run no frames,
 * so the caller repeats them with frames in between.
 */
#include "game/dev/press.h"

#include "engine/app/forms.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "game/core/form_ids.h"
#include "game/core/launch_page.h"
#include "game/core/loading_page.h"
#include "game/run/procedures.h"

namespace game {

engine::Widget& WidgetAt(std::string_view path)
{
    // "MenuForm.bottomCom.battle" splits into the form MenuForm and the path bottomCom.battle. A
    // form without a root widget is passed over as if it were not open.
    const size_t point = path.find('.');
    const std::string_view name = path.substr(0, point);
    for (engine::Form* form : The<engine::Forms>().OpenedForms()) {
        if (form->Name() == name && form->RootWidget())
            return form->RootWidget()->At(point == path.npos ? "" : path.substr(point + 1));
    }
    engine::Fail("{0} is not open", name);
}

void Press(const std::string& path) { PressWidget(WidgetAt(path)); }

bool CanPress(engine::Widget& widget) { return The<engine::Gui>().CanTouch(widget); }

static void Tap(Vec2 position)
{
    auto& input = The<engine::Input>();
    input.Feed({.Kind = engine::InputEvent::Type::TouchDown, .Position = position});
    input.Feed({.Kind = engine::InputEvent::Type::TouchUp, .Position = position});
}

void PressWidget(engine::Widget& widget)
{
    if (!widget.IsShown()) engine::Fail("{0} is hidden", widget.Path());
    const Vec2 position = The<engine::Gui>().MiddleOf(widget);
    if (!CanPress(widget)) {
        const engine::Widget* under = The<engine::Gui>().WidgetAt(position);
        engine::Fail("{0} is covered by {1}", widget.Path(), under ? under->Path() : "nothing");
    }
    Tap(position);
}

bool IsLobbyOpen()
{
    return engine::TheApp().Procedures().IsIn<ProcedureMenu>() && The<engine::Forms>().Find(UIFormId::MenuForm) &&
           !The<LaunchPageComponent>().IsShown() && !The<LoadingPageComponent>().IsShown();
}

bool CloseFormOverLobby()
{
    engine::Widget& button = WidgetAt("MenuForm.bottomCom.battle");
    if (CanPress(button)) return false;
    // The topmost widget at the button's middle may be an inner part of the covering form;
    // climbing to its root makes it comparable with RootWidget().
    const engine::Widget* above = The<engine::Gui>().WidgetAt(The<engine::Gui>().MiddleOf(button));
    while (above && above->Parent()) above = above->Parent();
    const auto forms = The<engine::Forms>().OpenedForms();
    const auto form =
        std::find_if(forms.begin(), forms.end(), [&](const auto* item) { return item->RootWidget() == above; });
    // What covers the button belongs to no open form, so there is nothing to close.
    if (form == forms.end()) return false;
    (*form)->Close();
    return true;
}

bool LeaveFinishForm()
{
    if (!The<engine::Forms>().Find(UIFormId::FinishForm)) return false;
    if (engine::Form* advert = The<engine::Forms>().Find(UIFormId::CommonConfirmTipsForm_Top2)) {
        engine::Widget& watched = advert->RootWidget()->At("window.btnConfirm");
        if (CanPress(watched)) PressWidget(watched);
        // False even if the button was pressed: the page after the battle is still open, and the
        // caller has to try again.
        return false;
    }
    // In the tower, ChallengeAgainButton leaves the page.
    for (const char* button : {"ContinueBtn", "Receive", "ChallengeAgainButton"}) {
        engine::Widget& found = WidgetAt("FinishForm").At(button);
        if (!CanPress(found)) continue;
        PressWidget(found);
        return true;
    }
    return false;
}

}
