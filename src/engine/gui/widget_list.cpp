/*
 * Fills, scrolls and orders the children of widgets, mainly of lists. SetCells reuses the existing
 * cells, moves or creates widgets until each row has one from the right template, and then lets a
 * callback fill them in; ShowSamples does this with the sample data of the nodes. Surplus cells
 * stay in m_Children behind the used ones, so List->Count, not the number of children, tells how
 * many cells there are. The scrolling methods update the layout before they rely on the positions
 * and the range calculated there.
 */
#include "engine/base/log.h"
#include "engine/gui/gui.h"
#include "engine/gui/motions.h"
#include "engine/gui/parts.h"
#include "engine/gui/text_block.h"

#include <algorithm>

namespace engine {

using namespace gui;

void Widget::SetCells(int count, const std::function<void(int, Widget&)>& draw,
                      const std::function<std::string(int)>& item)
{
    if (m_Node->Kind != Kind::List || m_Node->Items.empty()) Fail("not a list");
    // Each call gets its own number, by which the loop at the end notices that a callback has
    // called SetCells again.
    const int filling = ++m_Parts->List->Filling;
    count = std::max(count, 0);
    const auto kindOf = [&](int i) {
        // The callback is not asked if there is only one template.
        if (!item || m_Node->Items.size() == 1) return 0;
        const std::string name = item(i);
        const auto found = std::find(m_Node->ItemNames.begin(), m_Node->ItemNames.end(), name);
        if (found == m_Node->ItemNames.end()) Fail(Format("this list has no item \"{0}\"", name));
        return int(found - m_Node->ItemNames.begin());
    };
    // Runs parallel to m_Children: entry i is the template of child i. Each insertion or rotation
    // has to be done on both.
    auto& kinds = m_Parts->List->TemplateIndices;
    for (int i = 0; i < count; ++i) {
        const int kind = kindOf(i);
        // Row i shows the first widget from index i on that was made from the row's template. If there is no such
        // widget, a new one is made.
        const size_t index = size_t(i);
        const auto fitting =
            std::find(kinds.begin() + std::min<ptrdiff_t>(i, ptrdiff_t(kinds.size())), kinds.end(), kind);
        const size_t from = size_t(fitting - kinds.begin());
        if (fitting == kinds.end()) {
            const auto& node = m_Node->Items[size_t(kind)];
            auto made = std::unique_ptr<Widget>(new Widget(node, *node, this));
            made->m_IsItem = true;
            made->m_Name.clear();
            Widget& cell = *made;
            m_Children.insert(m_Children.begin() + i, std::move(made));
            kinds.insert(kinds.begin() + i, kind);
            cell.Make();
        } else if (from != index) {
            // Moves the widget to place i and the ones before it back by one, keeping their order.
            // If the templates are {0, 0, 1} and row 0 needs 1, they become {1, 0, 0}.
            std::rotate(m_Children.begin() + i, m_Children.begin() + ptrdiff_t(from),
                        m_Children.begin() + ptrdiff_t(from) + 1);
            std::rotate(kinds.begin() + i, fitting, fitting + 1);
        }
    }
    m_Parts->List->Count = count;
    // Surplus cells are kept for later calls. After a change from five rows to three, two of them
    // are unused, and layout and drawing skip them.
    for (size_t i = 0; i < m_Children.size(); ++i) m_Children[i]->SetFlag(&Widget::m_IsUnused, i >= size_t(count));
    // Has to follow the insertions and rotations, because the draw order is a separate list of
    // pointers to the children.
    SortChildren();
    InvalidateLayout();
    InvalidateSize();

    auto& motions = *The<Gui>().m_Motions;
    for (int i = 0; i < count; ++i) {
        Widget& cell = *m_Children[size_t(i)];
        motions.FinishAll(cell); // not Stop: a stopped motion would leave parts of the cell halfway
        const Props& written = *cell.m_Props;
        // A reused cell still has the state of its former row, so these values go back to the
        // written ones before the callback changes them. A negative scale mirrors only
        // horizontally: -1 becomes {-1, 1}.
        cell.m_Shift = {};
        cell.m_Alpha = written.Alpha;
        cell.m_Scale = {written.Scale, std::abs(written.Scale)};
        cell.SetFlag(&Widget::m_IsVisible, true);
        if (draw) draw(i, cell);
        // The inner call has already filled the cells with newer content, which this loop would
        // overwrite.
        if (m_Parts->List->Filling != filling) return; // drawing the cell has refilled this list
    }
}

void Widget::ShowSamples()
{
    const auto& sample = m_Node->Sample;
    if (m_Node->Kind == Kind::List) {
        const auto& rows = m_Node->Samples;
        // Without a sample value there is one cell for each sample row. With more cells than rows
        // the rows repeat: of three rows, the fourth cell shows the first again.
        const int count = sample ? int(ReadFloat(sample->Value).value_or(0)) : int(rows.size());
        const auto kind = [&](int i) { // returns the name of the cell widget that sample row i uses
            for (const gui::Attribute& value : rows[size_t(i) % rows.size()].Values) {
                if (value.Name == "item") return value.Value;
            }
            return m_Node->ItemNames.front();
        };
        const auto show = [&](int i, Widget& cell) {
            // The template's own samples come first, so the values of the row replace them.
            cell.ShowSamples();
            // Also prevents a division by zero below, since a sample value can ask for cells
            // without giving rows.
            if (rows.empty()) return;
            for (const gui::Attribute& value : rows[size_t(i) % rows.size()].Values) {
                // A name is tried as a set of pages first and then as a widget within the cell.
                // Names that match neither, as "item" may, are ignored.
                if (cell.HasPages(value.Name)) {
                    cell.SetPage(value.Name, int(ReadFloat(value.Value).value_or(0)));
                } else if (Widget* shown = cell.Find(value.Name)) {
                    if (shown->m_Node->Kind == Kind::Pic) shown->SetPicture(value.Value);
                    if (shown->m_Text) shown->SetText(value.Value);
                }
            }
        };
        SetCells(count, show, rows.empty() ? std::function<std::string(int)>() : kind);
        return;
    }
    if (sample && m_Node->Kind == Kind::Pic) SetPicture(sample->Value);
    if (sample && m_Node->Kind == Kind::Bar) SetAmount(ReadFloat(sample->Value).value_or(0));
    if (sample && m_Text) {
        // A text with a key gets the sample as the values to insert; otherwise the sample is the
        // text itself.
        if (m_Props->Key.empty())
            SetText(sample->Value);
        else
            SetValues(sample->Value);
    }
    for (const auto& child : m_Children) child->ShowSamples();
}

Widget& Widget::Cell(int i)
{
    // Checked against the count, so that unused cells cannot be reached.
    if (i < 0 || i >= CellCount()) Fail(Format("there is no cell {0}", i));
    return *m_Children[size_t(i)];
}

int Widget::CellCount() const
{
    if (m_Node->Kind != Kind::List) Fail("not a list");
    return m_Parts->List->Count;
}

bool Widget::IsInView(int i) const
{
    UpdateLayout();
    if (i < 0 || i >= CellCount()) return false;
    const Widget& cell = *m_Children[size_t(i)];
    const int axis = m_Node->ScrollAxisIndex();
    const float at = AlongAxis(axis, cell.m_Position) - ScrollPosition(), length = AlongAxis(axis, cell.m_Size);
    // A partly visible cell counts, one that only touches the edge does not: at 100 with a length
    // of 50 and a scroll position of 150, it ends at exactly 0 and is out of view.
    return cell.IsVisible() && at + length > 0 && at < AlongAxis(axis, m_Size);
}

void Widget::ScrollTo(int i, bool asFirst, bool glide)
{
    if (!m_Parts || !m_Parts->Scroll) Fail("does not scroll");
    UpdateLayout();
    const Widget& cell = Cell(i);
    const int axis = m_Node->ScrollAxisIndex();
    const float at = AlongAxis(axis, cell.m_Position), length = AlongAxis(axis, cell.m_Size);
    const float room = AlongAxis(axis, m_Size);
    float target = ScrollPosition();
    // Without `asFirst` the list moves only as far as needed. In a room of 300 at position 0, a
    // cell at 280 with a length of 100 gives 80, and a cell that is fully visible moves nothing.
    if (asFirst || at < target)
        target = at;
    else if (at + length > target + room)
        target = at + length - room;
    // Near the end of the list, the range keeps a cell from becoming the first one.
    target = std::clamp(target, 0.f, ScrollRange());
    if (!glide) return SetScrollPosition(target);
    m_Parts->Scroll->Target = target;
    The<Gui>().StartScrolling(*this);
}

float Widget::ScrollPosition() const { return m_Parts && m_Parts->Scroll ? m_Parts->Scroll->Position : 0; }

float Widget::ScrollRange() const
{
    // The range is calculated in PlaceChildren, so a pending layout has to be done first.
    UpdateLayout();
    return m_Parts && m_Parts->Scroll ? m_Parts->Scroll->Range : 0;
}

void Widget::SetScrollPosition(float units)
{
    if (!m_Parts || !m_Parts->Scroll) Fail("does not scroll");
    const float at = std::clamp(units, 0.f, ScrollRange());
    ScrollPart& scroll = *m_Parts->Scroll;
    // A jump ends any gliding, even if the position turns out to be the same.
    scroll.Target.reset();
    scroll.Speed = 0;
    if (scroll.Position == at) return;
    scroll.Position = at;
    // Called last and only after a real change, so a handler that sets the same position again
    // does not call itself endlessly.
    CallHandler("a list's scrolling", m_Parts->Scrolled);
}

// There is one handler; a new one replaces the previous one.
void Widget::OnScroll(Handler handler) { EnsureParts().Scrolled = std::move(handler); }

void Widget::SetOrder(int order)
{
    if (m_Order == order) return;
    m_Order = order;
    if (m_Parent) m_Parent->SortChildren();
}

// Only the draw order is sorted. m_Children keeps its order, on which layout and cell numbers
// depend.
void Widget::SortChildren()
{
    const bool isOrdered =
        std::any_of(m_Children.begin(), m_Children.end(), [](const auto& child) { return child->m_Order != 0; });
    // Skips the work if no child has an order. If the last one has just lost its order,
    // m_IsOrdered is cleared and Draw uses m_Children again.
    if (!isOrdered && !m_IsOrdered) return;
    m_IsOrdered = isOrdered;
    auto& order = EnsureParts().DrawOrder;
    order.clear();
    for (const auto& child : m_Children) order.push_back(child.get());
    // Stable, so children of equal order keep their sequence: the orders {0, 2, 0} draw the first,
    // the third and then the second child, which ends up on top.
    std::stable_sort(order.begin(), order.end(),
                     [](const Widget* a, const Widget* b) { return a->m_Order < b->m_Order; });
}

}
