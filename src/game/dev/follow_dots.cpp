#include "game/dev/follow_dots.h"

#include "engine/app/forms.h"
#include "engine/gui/widget.h"
#include "game/dev/press.h"

#include <algorithm>

namespace game {

using engine::Widget;

static bool IsDot(const Widget& widget)
{
    std::string name = widget.Name();
    std::transform(name.begin(), name.end(), name.begin(), [](char c) { return char(std::tolower(c)); });
    return name == "redtag" || name == "red" || name == "reddot";
}

static Widget* FindMarked(Widget& around, const std::set<std::string>& without)
{
    for (int i = 0; i < around.ChildCount(); ++i) {
        Widget& child = around.Child(i);
        if (!child.IsVisible()) continue;
        if (IsDot(child)) {
            Widget* marked = child.Parent();
            if (marked && !without.contains(marked->Path()) && CanPress(*marked)) return marked;
        } else if (Widget* found = FindMarked(child, without)) {
            return found;
        }
    }
    return nullptr;
}

bool DotFollower::Press()
{
    const auto forms = engine::The<engine::Forms>().Opened();
    for (auto form = forms.rbegin(); form != forms.rend(); ++form) {
        Widget* widgets = (*form)->Widgets();
        Widget* marked = widgets && widgets->IsShown() ? FindMarked(*widgets, m_Pressed) : nullptr;
        if (!marked) continue;
        m_Pressed.insert(marked->Path());
        PressWidget(*marked);
        return true;
    }
    return false;
}

}
