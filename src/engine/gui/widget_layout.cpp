/*
 * Calculates positions and sizes from the parent down, on demand. Changes set flags:
 * m_IsLayoutStale on a widget whose children must be placed again, m_HasStaleChildren on its
 * ancestors. UpdateLayout climbs to the root, and Arrange follows the flags down, placing children
 * one by one with PlaceAlone or in rows with PlaceRows. Both ask Measure for each size, which asks
 * NaturalSize when the content decides, and that may in turn measure the children. The transforms
 * at the end turn the results into matrices for drawing and for converting points.
 */
#include "engine/gui/gui.h"
#include "engine/gui/parts.h"
#include "engine/gui/pictures.h"
#include "engine/gui/text_block.h"

#include <algorithm>
#include <cmath>

// Positions and sizes of widgets. A change only marks the layout as outdated; it is calculated when the layout is
// read or drawn.
namespace engine {

using namespace gui;

namespace {
// A list counts as a row even if it has no flow; PlaceRows then chooses the direction from its
// scroll axis.
bool IsRow(const Node& node, const Props& props) { return node.Kind == Kind::List || props.Flow != Axis::None; }
}

// Axis 0 is X and axis 1 is Y, here and in all methods that take an axis.
const AxisLayout& Widget::LayoutOf(int axis) const
{
    if (m_Parts && m_Parts->OwnLayouts[axis]) return *m_Parts->OwnLayouts[axis];
    return axis ? m_Props->LayoutY : m_Props->LayoutX;
}

// Copies the layout from the properties at the first change, so that later changes affect this
// widget and leave m_Props as it is.
AxisLayout& Widget::OwnLayout(int axis)
{
    const AxisLayout& layout = LayoutOf(axis);
    auto& own = EnsureParts().OwnLayouts[axis];
    if (!own) own = layout;
    return *own;
}

void Widget::InvalidateLayout()
{
    m_IsLayoutStale = true;
    // The climb stops at the first ancestor that is already marked, because whoever marked it has
    // also marked those above it. Setting the flag without climbing would break this, and Arrange
    // would not find the widget.
    for (Widget* ancestor = m_Parent; ancestor && !ancestor->m_HasStaleChildren; ancestor = ancestor->m_Parent)
        ancestor->m_HasStaleChildren = true;
}

// Call this when the content has changed. A parent always has to place its children again, but the
// change goes further up only while the parents are fitted to their content. For a text in a
// fitted box in a panel of fixed size, box and panel are marked and the climb ends.
void Widget::InvalidateSize()
{
    for (Widget* widget = this; widget->m_Parent; widget = widget->m_Parent) {
        widget->m_Parent->InvalidateLayout();
        if (!widget->m_Parent->m_IsFitted) break;
    }
}

// Starts at the root even for a single widget, because its size may depend on any ancestor. It is
// const so that reading methods can call it; if nothing is marked, it costs only the climb.
const Widget& Widget::UpdateLayout() const
{
    const Widget* top = this;
    while (top->m_Parent) top = top->m_Parent;
    if (top->m_IsLayoutStale || top->m_HasStaleChildren) const_cast<Widget*>(top)->Arrange();
    return *this;
}

void Widget::Arrange()
{
    if (m_IsLayoutStale) PlaceChildren();
    // The flags are cleared after PlaceChildren, which sets them again through SetBounds when a
    // child changes size, and before the loop, which visits the children marked in this way.
    m_IsLayoutStale = m_HasStaleChildren = false;
    for (const auto& child : m_Children) {
        if (child->m_IsLayoutStale || child->m_HasStaleChildren) child->Arrange();
    }
}

void Widget::SetBounds(Vec2 position, Vec2 size)
{
    m_Position = position;
    // Children are placed relative to their parent, so a mere move leaves their layout valid.
    if (m_Size == size) return;
    m_Size = size;
    if (!m_Children.empty()) InvalidateLayout();
}

// Returns the widget's size along an axis. `parentSize`: size of the parent along this axis. `other`: the widget's
// size along the other axis; 0: unknown.
float Widget::Measure(const AxisLayout& layout, int axis, float parentSize, float other, bool isInRow)
{
    // The rules are tried in order of precedence: a fixed size, then stretching between two edges,
    // then the available room or the content. Where the content decides, m_IsFitted is set. It is
    // not cleared here, so callers clear it before they measure the first axis.
    if (layout.Size.IsSet) return layout.Size.ToUnits(parentSize);
    const Kind kind = m_Node->Kind;
    // A fitting widget follows its content along its flow only; without a flow, that is the
    // height.
    const bool isAsItsContent = m_Node->IsFitting && axis == (m_Props->Flow == Axis::X ? 0 : 1);
    if (!isInRow && !isAsItsContent && layout.Near.IsSet && layout.Far.IsSet)
        return parentSize - layout.Near.ToUnits(parentSize) - layout.Far.ToUnits(parentSize);
    const float room = std::max(0.f, parentSize - layout.Near.ToUnits(parentSize) - layout.Far.ToUnits(parentSize));
    if (kind == Kind::Text && axis == 0 && !isInRow) {
        const bool isFree = !layout.Near.IsSet && !layout.Far.IsSet && !layout.Middle.IsSet;
        // Wrapped text needs the full width to break its lines, and aligned text without an anchor
        // needs it to have something to be aligned in.
        if (m_Text->IsWrapped() || (isFree && m_Props->Align)) return room;
        m_IsFitted = true;
        return std::min(NaturalSize(axis, other), room);
    }
    if (!isInRow && kind != Kind::Text && kind != Kind::Pic && !isAsItsContent) return room;
    m_IsFitted = true;
    const float natural = NaturalSize(axis, other);
    // Only scrolling widgets and boxes are limited to the room. Others keep their natural size and
    // may extend beyond the parent.
    const bool givesWay = m_Node->ScrollableAxis != Axis::None || kind == Kind::Box;
    if (!isAsItsContent || isInRow || !givesWay || natural <= room) return natural;
    if (!m_Node->IsSnapping || m_Children.empty()) return room;
    Widget& cell = *m_Children.front(); // use a whole number of cells, so that no cell is cut off
    const float gap = axis == 0 || m_Node->Columns == 1 ? m_Props->GapX : m_Props->GapY;
    const float step = cell.Measure(cell.LayoutOf(axis), axis, 0, other, true) + gap;
    // The last cell has no gap after it, hence one gap is added before dividing. With a room of
    // 200, cells of 50 and gaps of 10, floor(210 / 60) = 3 cells take 3 * 60 - 10 = 170. At least
    // one cell is kept even if it does not fit.
    return step > 0 ? std::max(std::floor((room + gap) / step), 1.f) * step - gap : room;
}

float Widget::NaturalSize(int axis, float other)
{
    auto& gui = The<Gui>();
    if (m_Node->Kind == Kind::Text) {
        if (axis == 0) return m_Text->NaturalWidth(gui.Theme(), gui.Glyphs());
        return m_Text->HeightIn(other, gui.Theme(), gui.Glyphs());
    }
    if (m_Node->Kind == Kind::Pic) {
        const PicturePart& picture = *m_Parts->Picture;
        Vec2 units = picture.Picture.Size;
        if (picture.PictureWidget) units = {picture.PictureWidget->Width(), picture.PictureWidget->Height()};
        // Until the first drawing has stored the picture, its size comes straight from the picture
        // collection.
        if (picture.LoadCount < 0 && !picture.PictureWidget) {
            if (const TextureRegion* found = gui.Pictures().Find(picture.Address, gui.Sources.Language))
                units = found->Size;
        }
        const AxisLayout& across = LayoutOf(1 - axis);
        // A fixed size across overrides `other`, which is still 0 when the width is measured
        // first. A 200 x 100 picture with a fixed height of 50 thus gets a width of 200 * 50 / 100
        // = 100.
        if (across.Size.IsSet && across.Size.Fraction == 0) other = across.Size.Units;
        const float otherUnits = AlongAxis(1 - axis, units);
        return other > 0 && otherUnits > 0 ? AlongAxis(axis, units) * other / otherUnits : AlongAxis(axis, units);
    }
    // The widget is neither a text nor a picture: calculate its size from its children.
    Vec2 size;
    AlongAxis(1 - axis, size) = other;
    if (IsRow(*m_Node, *m_Props)) {
        const Vec2 before = m_Size;
        // PlaceRows takes its room from m_Size, so the assumed size is put there during the
        // measuring and the real one is restored afterwards.
        m_Size = size;
        const Vec2 taken = PlaceRows(true);
        m_Size = before;
        return AlongAxis(axis, taken);
    }
    float longest = 0;
    for (const auto& child : m_Children) {
        if (!child->IsVisible() || child->m_IsUnused) continue;
        const AxisLayout& layout = child->LayoutOf(axis);
        const float across = child->Measure(child->LayoutOf(1 - axis), 1 - axis, other, 0, false);
        const bool isSizedByContent = child->m_Node->IsFitting;
        // The parent's size is what is being calculated, so margins count with their fixed units
        // only and the child is measured against a parent of 0. Fitting children are measured as
        // if in a row, since that room of 0 would otherwise cut them down.
        longest = std::max(longest, layout.Near.Units + layout.Far.Units +
                                        child->Measure(layout, axis, 0, across, isSizedByContent));
    }
    return longest;
}

void Widget::PlaceAlone(Widget& child)
{
    if (child.m_Node->Bleeds) {
        const auto& gui = The<Gui>();
        Vec2 corner = gui.FromPixels({0, gui.m_Window.Y});
        // Converts the corner into this widget's coordinates by subtracting the position of every
        // ancestor below the root, so that the child covers the window wherever its parent lies.
        for (const Widget* ancestor = this; ancestor->m_Parent; ancestor = ancestor->m_Parent)
            corner -= ancestor->m_Position;
        child.SetBounds(corner, gui.m_Window / gui.m_Scale);
        return;
    }
    Vec2 position, size;
    child.m_IsFitted = false;
    // The width comes first because the height of a text or picture can depend on it.
    size.X = child.Measure(child.LayoutOf(0), 0, m_Size.X, 0, false);
    size.Y = child.Measure(child.LayoutOf(1), 1, m_Size.Y, size.X, false);
    for (int axis = 0; axis < 2; ++axis) {
        const AxisLayout& layout = child.LayoutOf(axis);
        const float parentSize = AlongAxis(axis, m_Size), length = AlongAxis(axis, size);
        // Middle takes precedence over Near, and Near over Far. In a parent of 300, a child of 100
        // lies at 120 with Middle = 20, and at 180 with Far = 20.
        AlongAxis(axis, position) = layout.Middle.IsSet
                                        ? (parentSize - length) / 2 + layout.Middle.ToUnits(parentSize)
                                    : layout.Near.IsSet ? layout.Near.ToUnits(parentSize)
                                    : layout.Far.IsSet  ? parentSize - length - layout.Far.ToUnits(parentSize)
                                                        : 0;
    }
    child.SetBounds(position, size);
}

// Places the visible children in a row, or in rows of `columns` cells. Returns the total size. With `isMeasuring`,
// nothing is moved.
Vec2 Widget::PlaceRows(bool isMeasuring)
{
    const int axis =
        m_Props->Flow == Axis::X || (m_Props->Flow == Axis::None && m_Node->ScrollableAxis == Axis::X) ? 0 : 1;
    const int columns = axis == 1 && m_Node->Kind == Kind::List ? m_Node->Columns : 1;
    const Align align = m_Props->Align.value_or(Align::Left);
    // If there is only one line of children, GapX is the gap in either direction. Measure makes
    // the same choice when it counts whole cells.
    const float gap = axis == 0 || columns == 1 ? m_Props->GapX : m_Props->GapY;
    const Vec2 room = m_Size;
    const auto aside = [&](float length, float parentSize) {
        return align == Align::Center ? (parentSize - length) / 2 : align == Align::Right ? parentSize - length : 0;
    };
    const auto isIn = [](const Widget& child) { return child.IsVisible() && !child.m_IsUnused; };

    if (columns > 1) {
        // In a room of 320 with three columns and gaps of 10, each cell may take (320 - 20) / 3 =
        // 100.
        const float gapX = m_Props->GapX, cell = (room.X - gapX * float(columns - 1)) / float(columns);
        float y = 0, widest = 0;
        for (size_t next = 0; next < m_Children.size();) {
            const size_t first = next;
            float width = 0, height = 0;
            int placed = 0;
            for (; next < m_Children.size() && placed < columns; ++next) {
                Widget& child = *m_Children[next];
                // Hidden and unused children take no column, so the following cells move up.
                if (!isIn(child)) continue;
                child.m_IsFitted = false;
                Vec2 size;
                size.X = child.Measure(child.LayoutOf(0), 0, cell, 0, false);
                size.Y = child.Measure(child.LayoutOf(1), 1, room.Y, size.X, true);
                if (!isMeasuring) child.SetBounds({width + (placed ? gapX : 0), y}, size);
                width += size.X + (placed ? gapX : 0);
                height = std::max(height, size.Y);
                ++placed;
            }
            // Only hidden children were left: stop before an empty row adds a gap.
            if (placed == 0) break;
            const float shift = aside(width, room.X);
            // The width of a row is known only when it is complete. A single cell of 100, centred
            // in 320, then moves by 110.
            for (size_t i = first; i < next && !isMeasuring && shift != 0; ++i) m_Children[i]->m_Position.X += shift;
            widest = std::max(widest, width);
            y += height + gap;
        }
        // Removes the gap after the last row; the limit keeps an empty list from getting a
        // negative height.
        return {widest, std::max(y - gap, 0.f)};
    }

    float length = 0, thickest = 0;
    int count = 0;
    for (const auto& child : m_Children) {
        if (!isIn(*child)) continue;
        child->m_IsFitted = false;
        Vec2 size;
        if (axis == 0) {
            size.X = child->Measure(child->LayoutOf(0), 0, room.X, 0, true);
            size.Y = child->Measure(child->LayoutOf(1), 1, room.Y, size.X, false);
        } else {
            size.X = child->Measure(child->LayoutOf(0), 0, room.X, 0, false);
            size.Y = child->Measure(child->LayoutOf(1), 1, room.Y, size.X, true);
        }
        // Only the size is final here. The position follows in the second pass, because alignment
        // needs the total length.
        if (!isMeasuring) child->SetBounds(child->m_Position, size);
        length += AlongAxis(axis, size) + (count++ ? gap : 0);
        thickest = std::max(thickest, AlongAxis(1 - axis, size));
    }
    if (!isMeasuring) {
        // A scrolling row that is too long starts at 0. Centred, a length of 500 in a room of 300
        // would start at -100, where the scroll position, which is never negative, could not reach
        // it.
        const bool isLong = length > AlongAxis(axis, room) && m_Node->ScrollableAxis != Axis::None;
        float at = axis == 0 && !isLong ? aside(length, room.X) : 0;
        for (const auto& child : m_Children) {
            if (!isIn(*child)) continue;
            const AxisLayout& layout = child->LayoutOf(1 - axis);
            const float parentSize = AlongAxis(1 - axis, room), thick = AlongAxis(1 - axis, child->m_Size);
            // Across the row, cells are centred vertically in a horizontal row and follow the
            // alignment in a vertical one, unless their own layout has an anchor on that axis.
            float across = axis == 0 ? (parentSize - thick) / 2 : aside(thick, parentSize);
            if (layout.Middle.IsSet)
                across = (parentSize - thick) / 2 + layout.Middle.ToUnits(parentSize);
            else if (layout.Near.IsSet)
                across = layout.Near.ToUnits(parentSize);
            else if (layout.Far.IsSet)
                across = parentSize - thick - layout.Far.ToUnits(parentSize);
            AlongAxis(axis, child->m_Position) = at;
            AlongAxis(1 - axis, child->m_Position) = across;
            at += AlongAxis(axis, child->m_Size) + gap;
        }
    }
    Vec2 taken;
    AlongAxis(axis, taken) = length;
    AlongAxis(1 - axis, taken) = thickest;
    return taken;
}

void Widget::PlaceChildren()
{
    Vec2 taken;
    if (IsRow(*m_Node, *m_Props)) {
        taken = PlaceRows(false);
    } else {
        for (const auto& child : m_Children) {
            PlaceAlone(*child);
            // Hidden children are placed as well, but do not extend the scroll range.
            if (!child->IsVisible()) continue;
            taken.X = std::max(taken.X, child->m_Position.X + child->m_Size.X);
            taken.Y = std::max(taken.Y, child->m_Position.Y + child->m_Size.Y);
        }
    }
    if (m_Parts && m_Parts->Scroll) {
        ScrollPart& scroll = *m_Parts->Scroll;
        const int axis = m_Node->ScrollAxisIndex();
        scroll.Range = std::max(0.f, AlongAxis(axis, taken) - AlongAxis(axis, m_Size));
        if (scroll.Target) scroll.Target = std::min(*scroll.Target, scroll.Range);
        // The position is left alone while the list is held or moving, so a new layout does not
        // make it jump. A content of 500 in a list of 300 gives a range of 200.
        if (!scroll.IsHeld && !scroll.IsMoving) scroll.Position = std::clamp(scroll.Position, 0.f, scroll.Range);
    }
}

void Widget::SetNear(int axis, float value)
{
    // Brings m_Size and m_IsFitted up to date before they are read, and keeps a pending layout
    // from overwriting the new position.
    UpdateLayout();
    AlongAxis(axis, m_Position) = value;
    if (!m_Parent || IsRow(*m_Parent->m_Node, *m_Parent->m_Props)) return; // the row would overwrite this position
    AxisLayout& own = OwnLayout(axis);
    // Removing Far would change the size of a stretched widget, so its present size is fixed
    // first. Fitted widgets continue to follow their content.
    if (!own.Size.IsSet && !m_IsFitted) own.Size = {0, AlongAxis(axis, m_Size), true};
    own.Near = {0, value, true};
    own.Far = own.Middle = {};
}

void Widget::SetSize(int axis, float value)
{
    AxisLayout& own = OwnLayout(axis);
    // Setting the same size again does not outdate the layout.
    if (own.Size == Offset{0, value, true}) return;
    own.Size = {0, value, true};
    InvalidateSize();
}

// Scale and rotation act around the middle: a widget 100 wide at x = 10 with a scale of 0.5 starts
// at 10 + 50 - 25 = 35. The parent's scroll position is subtracted here, so scrolling needs no new
// layout.
Transform2D Widget::ToParent() const
{
    Vec2 position = m_Position + m_Shift;
    if (m_Parent && m_Parent->m_Parts && m_Parent->m_Parts->Scroll)
        AlongAxis(m_Parent->m_Node->ScrollAxisIndex(), position) -= m_Parent->m_Parts->Scroll->Position;
    Transform2D flat;
    if (m_Rotation != 0) {
        const float angle = Radians(m_Rotation), cosine = std::cos(angle), sine = std::sin(angle);
        flat.X = {cosine * m_Scale.X, sine * m_Scale.X};
        flat.Y = {-sine * m_Scale.Y, cosine * m_Scale.Y};
    } else {
        flat.X.X = m_Scale.X;
        flat.Y.Y = m_Scale.Y;
    }
    const Vec2 middle = m_Size * 0.5f;
    flat.Position = position + middle - flat.X * middle.X - flat.Y * middle.Y;
    return flat;
}

// Multiplies the matrices from the inside out. The shrinking of a pressed widget happens only in
// Draw and is not included.
Transform2D Widget::ToScreen() const
{
    UpdateLayout();
    Transform2D flat = ToParent();
    for (const Widget* ancestor = m_Parent; ancestor; ancestor = ancestor->m_Parent)
        flat = ancestor->ToParent() * flat;
    return flat;
}

Vec2 Widget::PointIn(const Widget& other, Vec2 point) const
{
    return other.ToScreen().Inverse().TransformPoint(ToScreen().TransformPoint(point));
}

}
