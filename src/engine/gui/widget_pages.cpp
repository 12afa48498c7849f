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

int Widget::PageSet(Key key) const
{
    const int count = m_Parts ? int(m_Parts->Pages.size()) : 0;
    if (key.Index >= 0) return key.Index < count ? key.Index : -1;
    for (int i = 0; i < count; ++i) {
        if (m_Parts->Pages[size_t(i)].Set->Name == key.Name) return i;
    }
    return -1;
}

bool Widget::HasPages(Key pages) const { return PageSet(pages) >= 0; }

int Widget::Page(Key pages) const
{
    const int set = PageSet(pages);
    if (set < 0)
        Fail(Format("there are no pages \"{0}{1}\"", pages.Name, pages.Index < 0 ? "" : std::to_string(pages.Index)));
    return m_Parts->Pages[size_t(set)].Page;
}

void Widget::SetPage(Key pages, int page)
{
    const int former = Page(pages), set = PageSet(pages);
    if (former == page) return;
    m_Parts->Pages[size_t(set)].Page = page;
    OnPageChanged(set, former);
}

Widget* Widget::PagesFor(const std::string& name, int& set)
{
    for (Widget* widget = this; widget; widget = widget->m_Parent) {
        set = widget->PageSet(Key(name));
        if (set >= 0) return widget;
    }
    return nullptr;
}

namespace {
template <class F>
void ForConditions(const Node& node, F each)
{
    if (node.Show) each(*node.Show);
    if (node.Sets) each(*node.Sets);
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
        Widget* owner = PagesFor(condition.Pages, set);
        if (!owner) return;
        auto& dependents = owner->m_Parts->Pages[size_t(set)].Dependents;
        if (dependents.empty() || dependents.back() != this) dependents.push_back(this);
        hasPages = true;
    });
    if (hasPages) ApplyPages(true);
}

void Widget::OnPageChanged(int set, int former)
{
    const std::vector<Widget*> dependents = m_Parts->Pages[size_t(set)].Dependents;
    const std::string& name = m_Parts->Pages[size_t(set)].Set->Name;
    const int now = m_Parts->Pages[size_t(set)].Page;
    const auto begins = [&](const std::optional<Condition>& condition) {
        return condition && condition->Pages == name && condition->Holds(now) && !condition->Holds(former);
    };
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
        const Widget* owner = PagesFor(condition.Pages, set);
        return owner && condition.Holds(owner->m_Parts->Pages[size_t(set)].Page);
    };
    if (m_Node->Sets) m_IsSelected = holds(*m_Node->Sets);
    if (m_Node->Show && holds(*m_Node->Show) != m_IsOnPage) {
        SetFlag(&Widget::m_IsOnPage, !m_IsOnPage);
        InvalidateSize();
    }
    uint32_t changes = 0;
    float fade = 0;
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
    const Props& former = *m_Props;
    if (fade > 0) UpdateLayout();
    const Vec2 position = m_Position, size = m_Size, scale = m_Scale;
    const float alpha = m_Alpha, rotation = m_Rotation;
    const engine::Color color = m_Color;

    m_Props = &props;
    for (int axis = 0; axis < 2; ++axis) {
        if ((axis ? former.Down == props.Down : former.Across == props.Across)) continue;
        if (m_Parts) m_Parts->Own[axis].reset();
        InvalidateSize();
    }
    if (former.Alpha != props.Alpha) m_Alpha = props.Alpha;
    if (former.Scale != props.Scale) m_Scale = {props.Scale, std::abs(props.Scale)};
    if (former.Rot != props.Rot) m_Rotation = props.Rot;
    if (former.Amount != props.Amount) m_Amount = props.Amount;
    if (former.IsGrey != props.IsGrey) m_IsGrey = props.IsGrey;
    if (former.Touch != props.Touch) SetTouchable(props.Touch != Touching::None);
    if (former.Flow != props.Flow || former.GapX != props.GapX || former.GapY != props.GapY ||
        former.Align != props.Align)
        InvalidateLayout();
    if (m_Text) {
        m_Text->SetStyle(props.Style, props.IsWrapped, props.Align.value_or(Align::Left));
        if (former.Style.Color != props.Style.Color) m_Color = props.Style.Color;
        if (former.Key != props.Key || former.Text != props.Text) WriteText();
        InvalidateSize();
    } else if (former.Color != props.Color) {
        m_Color = props.Color;
    }
    if (former.Src != props.Src && m_Node->Kind == Kind::Pic) SetPicture(props.Src);
    if (fade <= 0) return;
    UpdateLayout();
    The<Gui>().m_Motions->StartTransition(*this, fade, former.Skin, position, size, alpha, scale, rotation, color);
}

}
