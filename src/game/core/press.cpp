/*
 * Operates the user interface from code by feeding touches to the input, so that a press takes the
 * same way as a finger's. WidgetAt finds a widget by its path, and PressWidget taps its middle
 * after checking that the touch would reach it. CanPress makes this check without tapping. Press
 * and PressWidget report an unreachable widget through engine::Fail, while LeaveFinishForm returns
 * false if it finds nothing to tap.
 */
#include "game/core/press.h"

#include "engine/app/forms.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "game/core/form_ids.h"
#include "game/core/names.h"

namespace game {

engine::Widget& WidgetAt(const std::string& path)
{
    // "FinishForm.Receive" splits into the form FinishForm and the widget Receive; a path without
    // a point means the form's root widget.
    const size_t point = path.find('.');
    const std::string name = path.substr(0, point);
    for (engine::Form* form : The<engine::Forms>().Opened()) {
        if (form->Name() == name && form->Widgets())
            return form->Widgets()->At(point == path.npos ? "" : path.substr(point + 1));
    }
    engine::Fail("{0} is not open", name);
}

void Press(const std::string& path) { PressWidget(WidgetAt(path)); }

namespace {

Vec2 PlaceIn(engine::Widget& widget, float down) // on its middle line, 0 at its upper edge, 1 at its lower
{
    auto& gui = The<engine::Gui>();
    return gui.ToScreen(widget.PointIn(gui.Screen(), {widget.Width() / 2, widget.Height() * down}));
}

bool WouldGet(engine::Widget& widget, Vec2 place)
{
    // The topmost widget may be a child, such as a label on a button, so the search climbs through
    // the parents until it meets the wanted widget.
    const engine::Widget* above = The<engine::Gui>().Under(place);
    while (above && above != &widget) above = above->Parent();
    return above && widget.IsShown();
}

void Tap(Vec2 place)
{
    auto& input = The<engine::Input>();
    input.Feed({.Kind = engine::InputEvent::What::TouchDown, .Place = place});
    input.Feed({.Kind = engine::InputEvent::What::TouchUp, .Place = place});
}

}

bool CanPress(engine::Widget& widget) { return WouldGet(widget, PlaceIn(widget, 0.5f)); }

void PressWidget(engine::Widget& widget)
{
    if (!widget.IsShown()) engine::Fail("{0} is hidden", widget.Path());
    const Vec2 place = PlaceIn(widget, 0.5f);
    if (!WouldGet(widget, place)) {
        const engine::Widget* under = The<engine::Gui>().Under(place);
        engine::Fail("{0} lies below {1}", widget.Path(), under ? under->Path() : "nothing");
    }
    Tap(place);
}

bool LeaveFinishForm()
{
    // Checked first, because WidgetAt below fails if the form is not open.
    if (!The<engine::Forms>().Find(UIFormId::FinishForm)) return false;
    for (const char* button :
         {"ContinueBtn", "Receive", "ContinueMaskBtn"}) { // they come with the end of its opening
        engine::Widget* found = WidgetAt("FinishForm").Find(button);
        if (!found || !found->IsShown()) continue;
        // If something covers the button's middle, a place near its lower edge is tried.
        for (const float down : {0.5f, 0.95f}) { // the last one lies behind all others
            if (!WouldGet(*found, PlaceIn(*found, down))) continue;
            Tap(PlaceIn(*found, down));
            return true;
        }
    }
    return false;
}

}
