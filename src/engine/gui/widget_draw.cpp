/*
 * Paints a tree of widgets from the parent down. Draw combines the inherited state with the
 * widget's own matrix, opacity, greyness, wipe and skin, has DrawSelf paint the widget, and hands
 * the state on to the children, which therefore lie on top. DrawSelf paints the background first,
 * then picture, text and hosted object. DrawPicture looks its picture up at the first drawing, so
 * painting can also mark a layout as outdated. The painter's clip is shared by the whole
 * recursion, so Draw restores it after the children.
 */
#include "engine/base/assets.h"
#include "engine/base/clock.h"
#include "engine/draw/texture.h"
#include "engine/gui/gui.h"
#include "engine/gui/parts.h"
#include "engine/gui/pictures.h"
#include "engine/gui/text_block.h"
#include "engine/gui/touch_handler.h"
#include "engine/world/object.h"

#include <algorithm>
#include <cmath>

namespace engine {

using namespace gui;

namespace {
constexpr float PressedScale = 0.94f;
constexpr float Beyond = 40; // interface units by which shadows, badges and bottom edges may extend beyond a cell
}

// Works on a copy of the state, so a widget's changes reach its children but not its siblings.
// Positions and sizes are used as they stand, so the layout has to be up to date before drawing
// starts.
void Widget::Draw(Painter& painter, const PaintState& state)
{
    if (!IsVisible() || m_IsUnused) return;
    PaintState mine = state;
    mine.Alpha *= m_Alpha;
    // The product includes the opacity of the ancestors: 0.05 within 0.05 gives 0.0025, and the
    // widget is skipped with all its children.
    if (mine.Alpha < 0.004f) return;
    mine.Matrix = state.Matrix * ToParent();
    // A skin in ChangingSkin takes precedence over the one in the properties. The skin named by
    // Chosen replaces either while the widget is selected; if the theme does not have it, the
    // first choice stays.
    const Skin* skin = m_Parts && m_Parts->ChangingSkin ? &*m_Parts->ChangingSkin : &m_Props->Skin;
    if (m_IsSelected && !skin->Chosen.empty()) {
        if (const Skin* chosen = The<Gui>().Theme().FindSkin(skin->Chosen)) skin = chosen;
    }
    if (m_Press > 0) { // a pressed button shrinks and moves down
        const float scale = 1 - (1 - PressedScale) * m_Press;
        // The middle is calculated before the axes are scaled and the corner is derived from it
        // afterwards, so the widget shrinks around its middle. A 100 x 40 button with a lip of 10,
        // fully pressed, has its middle at (50, 27) and its corner at (3, 8.2).
        const Vec2 middle = mine.Matrix.TransformPoint(m_Size * 0.5f + Vec2{0, skin->LipHeight * 0.7f * m_Press});
        mine.Matrix.X *= scale;
        mine.Matrix.Y *= scale;
        mine.Matrix.Position = middle - mine.Matrix.X * (m_Size.X / 2) - mine.Matrix.Y * (m_Size.Y / 2);
    }
    mine.IsGrey |= m_IsGrey || !m_IsEnabled;
    const Area area = AreaOf(mine.Matrix, m_Size);
    const float beyond = Beyond * mine.Matrix.Size();
    // A list whose cells all fit has a scroll range of 0 and is not clipped.
    const bool isClipped = m_Node->IsClipped && (m_Node->ScrollableAxis == Axis::None || ScrollRange() > 0);
    const bool isOut = !painter.Clip().Intersects(
        {area.Left - beyond, area.Top - beyond, area.Right + beyond, area.Bottom + beyond});
    // Being outside the clip is not enough to skip a widget, because its children may lie outside
    // its own area and still be visible. It is skipped only if it clips them itself or if its
    // parent is a clipping widget.
    if (isOut && (isClipped || (m_Parent && m_Parent->m_Node->IsClipped))) return;
    // The outermost wipe wins and is inherited, so that the whole subtree is wiped as one surface.
    if (m_Props->Wipe != WipeKind::None && m_Wipe > 0 && mine.Wipe == WipeKind::None) {
        mine.Wipe = m_Props->Wipe;
        mine.WipeAmount = m_Wipe;
        // Maps screen positions to fractions of this widget: in a widget 200 units wide, x = 50
        // becomes 0.25. The lower limit of 1 prevents a division by zero.
        mine.ToWipedWidget = Transform2D{{1 / std::max(m_Size.X, 1.f), 0}, {0, 1 / std::max(m_Size.Y, 1.f)}, {}} *
                             mine.Matrix.Inverse();
    }
    DrawSelf(painter, mine, *skin);
    if (m_Children.empty()) return;

    // Set after DrawSelf, so a widget's own text uses the ink of the surface behind it and only
    // the children use the ink of this skin. A skin without filling leaves the inherited ink in
    // place.
    if (skin->IsFilled()) mine.Ink = skin->Ink ? &*skin->Ink : nullptr;
    const Area clip = painter.Clip();
    // Lists are clipped only in their scroll direction, so that badges and shadows may extend beyond the sides.
    if (isClipped) {
        const float x = m_Node->ScrollableAxis == Axis::Y ? beyond : 0,
                    y = m_Node->ScrollableAxis == Axis::X ? beyond : 0;
        painter.SetClip(clip.Intersection({area.Left - x, area.Top - y, area.Right + x, area.Bottom + y}));
    }
    if (m_IsOrdered) {
        for (Widget* child : m_Parts->DrawOrder) child->Draw(painter, mine);
    } else {
        for (const auto& child : m_Children) child->Draw(painter, mine);
    }
    painter.SetClip(clip);
}

// Returns null if the node names no hole, or if that widget is absent or hidden; DrawSelf then
// paints the skin without a hole.
const Widget* Widget::Hole()
{
    const Widget* hole = m_Node->Hole.empty() ? nullptr : Find(m_Node->Hole);
    return hole && hole->IsVisible() ? hole : nullptr;
}

void Widget::DrawSelf(Painter& painter, const PaintState& state, const Skin& skin)
{
    auto& gui = The<Gui>();
    const Kind kind = m_Node->Kind;
    const engine::Color white{1, 1, 1, 1};
    if (kind == Kind::Bar) {
        // The radius is at most half the height, so the corners of a low bar do not overlap.
        const float radius = std::min(skin.Radius, m_Size.Y / 2);
        painter.DrawShape(state, {}, m_Size, radius, skin.Skew, {0, 0, 0, 0.45f}, {0, 0, 0, 0.3f});
        const float width = m_Size.X * m_Amount;
        if (width >= 1)
            painter.DrawShape(state, {}, {width, m_Size.Y}, radius, skin.Skew, skin.TopColor * m_Color,
                              skin.BottomColor * m_Color, m_Props->HasSheen);
    } else if (const Widget* hole = Hole()) {
        // The middle of the hole is converted through screen coordinates, so the hole may be
        // nested at any depth below this widget.
        const Vec2 half = Vec2{hole->Width(), hole->Height()} * 0.5f;
        painter.DrawHole(state, m_Size, skin, hole->PointIn(*this, half), half);
    } else if (skin.IsFilled() || skin.LineWidth > 0 || skin.ShadowBlur > 0) {
        // Pictures and texts apply m_Color to their content, so their background stays untinted.
        const bool isTinted = kind != Kind::Pic && !m_Text;
        painter.DrawSkin(state, m_Size, skin, isTinted ? m_Color : white, m_Press, m_Props->HasSheen);
    }
    if (kind == Kind::Pic) DrawPicture(painter, state);
    if (m_Text) {
        // The letters read below are those of this arrangement. The flag is false only for
        // unwrapped text whose widget took its width from the text and is still wide enough; half
        // a unit of tolerance absorbs rounding.
        m_Text->Arrange(m_Size,
                        !m_IsFitted || m_Text->IsWrapped() || LayoutOf(0).Size.IsSet ||
                            m_Size.X < m_Text->NaturalWidth(gui.Theme(), gui.Glyphs()) - 0.5f,
                        gui.Theme(), gui.Glyphs());
        // The inherited ink gives way to a colour of the widget's own, including one that was set
        // later and so differs from the style's colour.
        const bool isInked = state.Ink && !m_Props->HasOwnColor && m_Color == m_Props->Style.Color;
        painter.DrawText(state, *m_Text, isInked ? *state.Ink : m_Color, !isInked);
        for (const TextBlock::Letter& letter : m_Text->Letters()) {
            if (letter.Picture < 0) continue;
            if (const TextureRegion* picture = gui.Pictures().Find(m_Text->Picture(letter), gui.Sources.Language)) {
                // The picture is a little larger than the letter and hangs from the line: at size
                // 20 without shrinking it is 23 units high and starts 18.86 above the letter's Y.
                const float size = letter.Size * m_Text->ShrinkFactor() * 1.15f;
                painter.DrawPicture(state, {letter.X, letter.Y - size * 0.82f}, {size, size}, *picture, white);
            }
        }
        if (gui.m_TouchHandler->FocusedInput() == this && std::fmod(The<Clock>().RealTime(), 1.0) < 0.55) {
            // The cursor follows the text but stops 3 units, its own width, before the right edge
            // if the text is too long.
            const float at = std::min(m_Text->NaturalWidth(gui.Theme(), gui.Glyphs()) + 2, m_Size.X - 3);
            const float size = m_Props->Style.Size;
            painter.DrawShape(state, {at, (m_Size.Y - size) / 2}, {3, size}, 1, 0, m_Color, m_Color);
        }
    }
    if (m_Parts && m_Parts->Hosted) painter.DrawObject(state, m_Size * 0.5f, m_Parts->Hosted);
}

void Widget::DrawPicture(Painter& painter, const PaintState& state)
{
    auto& gui = The<Gui>();
    PicturePart& picture = *m_Parts->Picture;
    if (picture.PictureWidget) {
        Widget& drawn = *picture.PictureWidget;
        // The shown widget need not be part of the tree being drawn, so its layout is updated here
        // before its size is read.
        drawn.UpdateLayout();
        const float scale =
            std::min(m_Size.X / std::max(drawn.m_Size.X, 1.f), m_Size.Y / std::max(drawn.m_Size.Y, 1.f));
        const Vec2 corner = (m_Size - drawn.m_Size * scale) * 0.5f;
        PaintState within = state;
        within.Matrix = state.Matrix * Transform2D{{scale, 0}, {0, scale}, corner};
        drawn.Draw(painter, within);
        return;
    }
    // A negative LoadCount means that no lookup has been recorded yet. The lookup further down
    // records one, so this branch is not repeated after it.
    if (!picture.Cutscene && picture.LoadCount < 0 && picture.Address.starts_with("Film/")) {
        // Render the cutscene that the address names, at the size of this widget on the screen.
        const std::string name = picture.Address.substr(5);
        const Vec2 pixels = m_Size * state.Matrix.Size();
        if (The<Assets>().Has("Assets/GameMain/Prefabs/Film/" + name + ".object") && pixels.X >= 1 && pixels.Y >= 1) {
            picture.Cutscene = std::make_unique<Cutscene>(name, int(pixels.X), int(pixels.Y));
            picture.Cutscene->Play();
        }
    }
    if (picture.Figure) {
        picture.Figure->RequestDrawing(); // requests a new image; figures that are not visible are not rendered
        picture.Picture.Page = picture.Figure->Picture();
    } else if (picture.Cutscene) {
        picture.Cutscene->RequestDrawing();
        picture.Picture.Page = picture.Cutscene->Picture();
    }
    if (picture.Figure || picture.Cutscene) {
        picture.Picture.HasStraightAlpha = true;
        picture.Picture.Size =
            picture.Figure ? Vec2{Figure::Width, Figure::Height}
                           : Vec2{float(picture.Picture.Page->Width()), float(picture.Picture.Page->Height())};
    }
    // A picture that was not found is looked up again only after the load count has changed, not
    // at every drawing.
    if (!picture.Picture.Page && picture.LoadCount != gui.Pictures().LoadCount() && !picture.Address.empty()) {
        if (const TextureRegion* found = gui.Pictures().Find(picture.Address, gui.Sources.Language)) {
            picture.Picture = *found;
            // The size was measured without this picture's dimensions being stored, so the fitted
            // widget has to be measured again.
            if (m_IsFitted) InvalidateSize();
        } else if (!gui.Pictures().IsLoading(picture.Address.substr(0, picture.Address.find('/')))) {
            LogOnce(Level::Warning, "no picture \"{0}\"", picture.Address);
        }
        picture.LoadCount = gui.Pictures().LoadCount();
    }
    if (!picture.Picture.Page) return;
    // A picture keeps its proportions. With `bleed` it covers the whole window. If m_Amount is below 1, the right
    // part of the picture is hidden.
    Vec2 size = m_Size, units = picture.Picture.Size;
    if (units.X > 0 && units.Y > 0) {
        // The braces make std::minmax return values instead of references to temporaries. For a
        // 100 x 100 picture in a 200 x 100 widget, narrow is 1 and wide is 2, which gives 100 x
        // 100, or 200 x 200 with `bleed`.
        const auto [narrow, wide] = std::minmax({m_Size.X / units.X, m_Size.Y / units.Y});
        size = units * (m_Node->Bleeds ? wide : narrow);
    }
    // With `bleed`, a picture that is taller than the widget is only cut off at the top.
    Vec2 corner{(m_Size.X - size.X) / 2, (m_Size.Y - size.Y) / (m_Node->Bleeds ? 1 : 2)};
    // The image of a figure has margins: draw it larger, so that the figure itself has the widget's size.
    if (picture.Figure) {
        const float scale = size.Y / Figure::Height;
        corner -= Vec2{Figure::SideMargin, Figure::TopMargin} * scale;
        // The height grows only by the top margin and the corner moves up by the same amount, so
        // the lower edge stays where it was.
        size += Vec2{2 * Figure::SideMargin, Figure::TopMargin} * scale;
    }
    TextureRegion shown = picture.Picture;
    // The texture region and the drawn width shrink by the same factor, so the visible part is not
    // squeezed. The copy keeps the stored picture whole.
    shown.Right = Lerp(shown.Left, shown.Right, m_Amount);
    size.X *= m_Amount;
    painter.DrawPicture(state, corner, size, shown, m_Color, m_Props->HasSheen, m_Props->Skin.Radius);
}

}
