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
    return Contains(names, Lower(widget.Name()));
}

// If `widget` is a red dot, returns its button; if it is an enabled reward button, returns `widget`; null: neither.
static Widget* Promise(Widget& widget)
{
    if (IsAny(widget, {"redtag", "red", "reddot"})) return widget.Parent();
    const bool gives = IsAny(
        widget, {"receive", "receivebtn", "btnreceive", "collect", "collectbtn", "dailybtn", "freebtn", "btnfree"});
    return gives && widget.IsEnabled() && !widget.IsGrey() ? &widget : nullptr;
}

static Widget* FindPromise(Widget& around, const std::set<std::string>& without)
{
    for (int i = 0; i < around.ChildCount(); ++i) {
        Widget& child = around.Child(i);
        if (!child.IsVisible()) continue;
        Widget* found = Promise(child);
        if (found && !without.contains(found->Path()) && CanPress(*found)) return found;
        if (Widget* below = FindPromise(child, without)) return below;
    }
    return nullptr;
}

bool DotFollower::Press()
{
    const auto forms = engine::The<engine::Forms>().Opened();
    for (auto form = forms.rbegin(); form != forms.rend(); ++form) {
        Widget* widgets = (*form)->Widgets();
        Widget* marked = widgets && widgets->IsShown() ? FindPromise(*widgets, m_Pressed) : nullptr;
        if (!marked) continue;
        m_Pressed.insert(marked->Path());
        PressWidget(*marked);
        return true;
    }
    return false;
}

}
