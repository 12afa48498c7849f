/*
 * Keeps the current page of each page set and turns it into what the dependent widgets look like.
 * A widget's condition names a set; the search for its owner starts at the widget itself and
 * climbs through its parents, and FollowPages enters the widget in that set's list of dependents.
 * SetPage stores a new page and runs OnPageChanged, which first has the dependents recompute their
 * state in ApplyPages and then plays the triggered motions. ApplyPages passes changed properties
 * to ApplyProps, which can fade from the old look. A page change reaches a widget only after its
 * FollowPages has run.
 */
#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/gui/gui.h"
#include "engine/gui/motions.h"
#include "engine/gui/parts.h"
#include "engine/gui/text_block.h"
#include "engine/gui/widget.h"

#include <algorithm>
#include <cmath>

// Page sets: they decide which widgets are visible and how they look.
namespace engine {

using namespace gui;

int Widget::FindPageSet(NameOrIndex key) const
{
    const int count = m_Parts ? int(m_Parts->Pages.size()) : 0;
    // An index wins over a name. With two sets, index 1 is valid and index 2 gives -1 without
    // trying the name.
    if (key.Index >= 0) return key.Index < count ? key.Index : -1;
    for (int i = 0; i < count; ++i) {
        if (m_Parts->Pages[size_t(i)].Set->Name == key.Name) return i;
    }
    return -1;
}

bool Widget::HasPages(NameOrIndex pages) const { return FindPageSet(pages) >= 0; }

int Widget::PageIndex(NameOrIndex pages) const
{
    const int set = FindPageSet(pages);
    if (set < 0)
        Fail(Format("there are no pages \"{0}{1}\"", pages.Name, pages.Index < 0 ? "" : std::to_string(pages.Index)));
    return m_Parts->Pages[size_t(set)].Page;
}

void Widget::SetPage(NameOrIndex pages, int page)
{
    const int previous = PageIndex(pages), set = FindPageSet(pages);
    // Without this return, choosing the current page again would run all dependents through
    // ApplyPages for nothing.
    if (previous == page) return;
    m_Parts->Pages[size_t(set)].Page = page;
    OnPageChanged(set, previous);
}

Widget* Widget::FindPageSetOwner(const std::string& name, int& set)
{
    // The nearest set wins, so an inner set hides an outer one of the same name. If none is found,
    // `set` is left at -1.
    for (Widget* widget = this; widget; widget = widget->m_Parent) {
        set = widget->FindPageSet(NameOrIndex(name));
        if (set >= 0) return widget;
    }
    return nullptr;
}

namespace {
template <class F>
void ForConditions(const Node& node, F each)
{
    if (node.ShowCondition) each(*node.ShowCondition);
    if (node.PageToSelect) each(*node.PageToSelect);
    for (const Node::Change& change : node.Changes) each(change.If);
    for (const MotionPlan& motion : node.Motions) {
        if (motion.Trigger) each(*motion.Trigger);
    }
}
}

void Widget::FollowPages()
{
    bool hasPages = false;
    ForConditions(*m_Node, [&](const Condition& condition) {
        int set = 0;
        Widget* owner = FindPageSetOwner(condition.PageSetName, set);
        if (!owner) return;
        auto& dependents = owner->m_Parts->Pages[size_t(set)].Dependents;
        // Nothing else is appended during this loop, so a look at the last entry is enough to
        // enter a widget with several conditions on one set only once.
        if (dependents.empty() || dependents.back() != this) dependents.push_back(this);
        hasPages = true;
    });
    if (hasPages) ApplyPages(true);
}

void Widget::OnPageChanged(int set, int previous)
{
    // A copy, so the loops don't depend on the set's own list while widgets change and motions
    // start.
    const std::vector<Widget*> dependents = m_Parts->Pages[size_t(set)].Dependents;
    const std::string& name = m_Parts->Pages[size_t(set)].Set->Name;
    const int now = m_Parts->Pages[size_t(set)].Page;
    const auto begins = [&](const std::optional<Condition>& condition) {
        // A motion starts only when its condition becomes true. If it holds on pages 1 and 2,
        // going from 0 to 1 plays it, but going from 1 to 2 does not.
        return condition && condition->PageSetName == name && condition->Holds(now) && !condition->Holds(previous);
    };
    // All dependents get their new properties before the first motion starts, so no motion is
    // overwritten by a later ApplyPages of this change.
    for (Widget* dependent : dependents) dependent->ApplyPages(false);
    for (Widget* dependent : dependents) {
        for (const MotionPlan& motion : dependent->m_Node->Motions) {
            if (begins(motion.Trigger)) The<Gui>().m_Motions->Play(*dependent, motion, {});
        }
    }
}

void Widget::ApplyPages(bool isFirst)
{
    const auto holds = [&](const Condition& condition) {
        int set = 0;
        const Widget* owner = FindPageSetOwner(condition.PageSetName, set);
        // A condition whose page set has no owner counts as false.
        return owner && condition.Holds(owner->m_Parts->Pages[size_t(set)].Page);
    };
    if (m_Node->PageToSelect) m_IsSelected = holds(*m_Node->PageToSelect);
    if (m_Node->ShowCondition && holds(*m_Node->ShowCondition) != m_IsOnPage) {
        SetFlag(&Widget::m_IsOnPage, !m_IsOnPage);
        InvalidateSize();
    }
    uint32_t changes = 0;
    float fade = 0;
    // Each change has one bit in a 32-bit mask, so only the first 32 count. If changes 0 and 2
    // hold, the mask is 5; coming from mask 1, only change 2 has flipped and contributes its fade.
    // The longest fade among the flipped changes is used.
    for (size_t i = 0; i < m_Node->Changes.size() && i < 32; ++i) {
        const bool isOn = holds(m_Node->Changes[i].If);
        if (isOn) changes |= 1u << i;
        if (isOn != bool(m_Changes >> i & 1)) fade = std::max(fade, m_Node->Changes[i].Fade);
    }
    if (changes == m_Changes) return;
    m_Changes = changes;
    ApplyProps(The<Gui>().PropsOf(*m_Node, changes), isFirst ? 0 : fade);
}

void Widget::ApplyProps(const Props& props, float fade)
{
    const Props& previous = *m_Props;
    // The transition starts from the old geometry, so pending layout work has to be finished
    // before position and size are recorded.
    if (fade > 0) UpdateLayout();
    const Vec2 position = m_Position, size = m_Size, scale = m_Scale;
    const float alpha = m_Alpha, rotation = m_Rotation;
    const engine::Color color = m_Color;

    m_Props = &props;
    for (int axis = 0; axis < 2; ++axis) {
        if ((axis ? previous.LayoutY == props.LayoutY : previous.LayoutX == props.LayoutX)) continue;
        if (m_Parts) m_Parts->OwnLayouts[axis].reset();
        InvalidateSize();
    }
    // Only properties that differ between the old and new set are written. A value that code has
    // set on the widget survives a change that does not concern it.
    if (previous.Alpha != props.Alpha) m_Alpha = props.Alpha;
    // A negative scale mirrors horizontally only: -2 becomes {-2, 2}.
    if (previous.Scale != props.Scale) m_Scale = {props.Scale, std::abs(props.Scale)};
    if (previous.Rot != props.Rot) m_Rotation = props.Rot;
    if (previous.Amount != props.Amount) m_Amount = props.Amount;
    if (previous.IsGrey != props.IsGrey) m_IsGrey = props.IsGrey;
    if (previous.Touch != props.Touch) SetTouchable(props.Touch != Touching::None);
    if (previous.Flow != props.Flow || previous.GapX != props.GapX || previous.GapY != props.GapY ||
        previous.Align != props.Align)
        InvalidateLayout();
    if (m_Text) {
        m_Text->SetStyle(props.Style, props.IsWrapped, props.Align.value_or(Align::Left));
        if (previous.Style.Color != props.Style.Color) m_Color = props.Style.Color;
        if (previous.Key != props.Key || previous.Text != props.Text) WriteText();
        InvalidateSize();
    } else if (previous.Color != props.Color) {
        m_Color = props.Color;
    }
    if (previous.Src != props.Src && m_Node->Kind == Kind::Pic) SetPicture(props.Src);
    if (fade <= 0) return;
    // The layout is brought up to date again, so that the widget has its final geometry when the
    // transition receives the old one.
    UpdateLayout();
    The<Gui>().m_Motions->StartTransition(*this, fade, previous.Skin, position, size, alpha, scale, rotation, color);
}

}
