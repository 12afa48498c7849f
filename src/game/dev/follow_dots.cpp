/*
 * Looks for a button worth pressing in the opened forms, going from the last form back to the
 * first and depth first inside each, and presses the first one found. A call presses at most one
 * button and remembers its path, so repeated calls work through the rest until PressNext returns
 * false.
 */
#include "game/dev/follow_dots.h"

#include "engine/app/forms.h"
#include "engine/gui/widget.h"
#include "game/core/engine_names.h"
#include "game/dev/press.h"

#include <algorithm>

namespace game {

using engine::Widget;

static std::string Lower(std::string name)
{
    std::transform(name.begin(), name.end(), name.begin(), [](char c) { return char(std::tolower(c)); });
    return name;
}

static bool IsAny(const Widget& widget, std::initializer_list<const char*> names)
{
    // `names` must be in lower case, because only the widget's own name is converted.
    return Contains(names, Lower(widget.Name()));
}

// If `widget` is a red dot, returns its button; if it is an enabled reward button, returns `widget`; null: neither.
static Widget* ButtonToPress(Widget& widget)
{
    if (IsAny(widget, {"redtag", "red", "reddot"})) return widget.Parent();
    const bool gives = IsAny(
        widget, {"receive", "receivebtn", "btnreceive", "collect", "collectbtn", "dailybtn", "freebtn", "btnfree"});
    return gives && widget.IsEnabled() && !widget.IsGrey() ? &widget : nullptr;
}

static Widget* FindButtonToPress(Widget& ancestor, const std::set<std::string>& pressedPaths)
{
    for (int i = 0; i < ancestor.ChildCount(); ++i) {
        Widget& child = ancestor.Child(i);
        if (!child.IsVisible()) continue;
        Widget* found = ButtonToPress(child);
        // A button that was already pressed, or cannot be pressed now, does not end the search:
        // the widgets below `child` and its later siblings still get their turn.
        if (found && !pressedPaths.contains(found->Path()) && CanPress(*found)) return found;
        if (Widget* below = FindButtonToPress(child, pressedPaths)) return below;
    }
    return nullptr;
}

bool RedDotPresser::PressNext()
{
    const auto forms = engine::The<engine::Forms>().OpenedForms();
    for (auto form = forms.rbegin(); form != forms.rend(); ++form) {
        Widget* widgets = (*form)->RootWidget();
        Widget* marked = widgets && widgets->IsShown() ? FindButtonToPress(*widgets, m_Pressed) : nullptr;
        if (!marked) continue;
        m_Pressed.insert(marked->Path());
        PressWidget(*marked);
        return true;
    }
    return false;
}

}
