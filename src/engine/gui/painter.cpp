/*
 * Each drawing call turns into rectangles of four vertices, already converted from interface units
 * to pixels, plus batches that say which run of rectangles shares a clip area and at most one
 * picture texture. Begin empties both lists and has to come first in a frame; the clip area then
 * applies to whatever is drawn after it is set. Shapes, pictures, holes and letters all get their
 * vertices from Rectangle, which extends the last batch or opens a new one, and then fill in the
 * corners. The lists keep the order of the calls, so callers draw from back to front.
 */
#include "engine/gui/painter.h"

#include "engine/gui/glyphs.h"
#include "engine/gui/text_block.h"

#include <algorithm>
#include <cmath>

namespace engine::gui {

Transform2D Transform2D::Inverse() const
{
    const float area = X.X * Y.Y - X.Y * Y.X;
    if (std::abs(area) < 1e-9f) return {{0, 0}, {0, 0}, {-1e9f, -1e9f}}; // a widget of size 0 contains no point
    Transform2D inverse{{Y.Y / area, -X.Y / area}, {-Y.X / area, X.X / area}, {}};
    // Position is still zero during this call, so only the inverted axes act on it. Scale 2 at
    // position (10, 0) gives scale 0.5 at (-5, 0).
    inverse.Position = -inverse.TransformPoint(Position);
    return inverse;
}

// Areas that don't overlap give an empty area, never an inverted one: 0–10 and 20–30 across give
// Left = Right = 20.
Area Area::Intersection(const Area& other) const
{
    const float left = std::max(Left, other.Left), top = std::max(Top, other.Top);
    return {left, top, std::max(std::min(Right, other.Right), left), std::max(std::min(Bottom, other.Bottom), top)};
}

// The upright box around all four transformed corners, since under rotation or mirroring any
// corner can be the outermost.
Area AreaOf(const Transform2D& matrix, Vec2 size)
{
    const Vec2 a = matrix.Position, b = matrix.TransformPoint({size.X, 0}), c = matrix.TransformPoint({0, size.Y}),
               d = matrix.TransformPoint(size);
    return {std::min({a.X, b.X, c.X, d.X}), std::min({a.Y, b.Y, c.Y, d.Y}), std::max({a.X, b.X, c.X, d.X}),
            std::max({a.Y, b.Y, c.Y, d.Y})};
}

namespace {
// Red goes into the lowest byte and alpha into the highest. Clamping comes first, so that a
// channel above 1 can't spill into its neighbour; adding 0.5 rounds, so 0.5 becomes 128.
uint32_t Pack(const Color& color)
{
    const auto byte = [](float f) { return uint32_t(Clamp01(f) * 255 + 0.5f); };
    return byte(color.R) | byte(color.G) << 8 | byte(color.B) << 16 | byte(color.A) << 24;
}

uint16_t Unit(float f) { return uint16_t(Clamp01(f) * 65535 + 0.5f); }
}

void Painter::Begin(Area window)
{
    m_Vertices.clear();
    m_Batches.clear();
    m_Clip = window;
}

// Appends four vertices and returns the first. The pointer holds only until the next call, because
// growing the vector can move it. New vertices are zero, so callers may leave out fields that
// their kind doesn't use.
Vertex* Painter::Rectangle(const PaintState& state, Kind kind, const std::shared_ptr<Texture>* page)
{
    // Shapes and letters use no picture texture, so they can join the previous batch.
    const bool isNew = m_Batches.empty() || m_Batches.back().Clip != m_Clip || m_Batches.back().Object ||
                       (page && m_Batches.back().Page && m_Batches.back().Page != *page);
    if (isNew) {
        Batch& batch = m_Batches.emplace_back();
        // Counted in rectangles and taken before the new vertices are added.
        batch.First = int(m_Vertices.size() / 4);
        batch.Clip = m_Clip;
    }
    Batch& batch = m_Batches.back();
    // A batch begun by shapes or letters adopts the first picture's texture. Shape, picture A,
    // letter, picture A thus make one batch; a picture B after them starts a second.
    if (page && !batch.Page) batch.Page = *page;
    ++batch.Count;
    m_Vertices.resize(m_Vertices.size() + 4);
    Vertex* vertices = &m_Vertices[m_Vertices.size() - 4];
    for (int i = 0; i < 4; ++i) {
        vertices[i].Kind = kind;
        vertices[i].IsGrey = state.IsGrey;
        vertices[i].Wipe = uint8_t(state.Wipe);
        vertices[i].WipeAmount = Unit(state.WipeAmount);
    }
    return vertices;
}

namespace {
void SetUpVertex(const PaintState& state, Vertex& vertex, Vec2 point, bool hasSheen, Vec2 part)
{
    vertex.X = point.X;
    vertex.Y = point.Y;
    // Under a wipe, the position is measured in the widget being wiped rather than in this
    // rectangle, so its children disappear along with it as one surface. Points outside that
    // widget are clamped to its edge.
    if (state.Wipe != WipeKind::None) part = state.ToWipedWidget.TransformPoint(point);
    vertex.AcrossWiped = Unit(part.X);
    vertex.DownWiped = Unit(part.Y);
    vertex.HasSheen = hasSheen;
}
}

void Painter::Shape(const PaintState& state, Kind kind, Vec2 at, Vec2 size, float radius, float skew, float edge,
                    Color top, Color bottom, bool hasSheen)
{
    top.A *= state.Alpha;
    bottom.A *= state.Alpha;
    if ((top.A <= 0 && bottom.A <= 0) || size.X <= 0 || size.Y <= 0) return;
    Vertex* vertices = Rectangle(state, kind, nullptr);
    const float scale = state.Matrix.Size();
    // In interface units: a shadow grows by its blur, other shapes by one pixel. At scale 2, a
    // shape 100 wide has HalfWidth 100, while U runs from -101 to 101.
    const float beyond = kind == Shadow ? edge : scale > 0 ? 1 / scale : 0; // margin for the smooth edge
    const Vec2 half = size * 0.5f;
    const float slant = skew == 0 ? 0 : std::tan(Radians(skew));
    const uint32_t colors[] = {Pack(top), Pack(bottom)};
    for (int i = 0; i < 4; ++i) {
        // Bit 0 of i selects the right side and bit 1 the bottom, as in all the loops over corners
        // here.
        const float x = i & 1 ? 1.f : -1.f, y = i & 2 ? 1.f : -1.f;
        const Vec2 local{x * (half.X + beyond), y * (half.Y + beyond)};
        // Only the position on screen is slanted. U and V keep the upright coordinates, so they
        // still describe a plain rectangle around the middle.
        const Vec2 point = state.Matrix.TransformPoint(at + half + Vec2{local.X - local.Y * slant, local.Y});
        SetUpVertex(state, vertices[i], point, hasSheen, {i & 1 ? 1.f : 0.f, i & 2 ? 1.f : 0.f});
        vertices[i].U = local.X * scale;
        vertices[i].V = local.Y * scale;
        vertices[i].Color = colors[i >> 1];
        vertices[i].HalfWidth = half.X * scale;
        vertices[i].HalfHeight = half.Y * scale;
        // A radius can't exceed half the shorter side: 30 on a shape of 100 by 40 becomes 20.
        vertices[i].Radius = std::min(radius, std::min(half.X, half.Y)) * scale;
        vertices[i].Edge = edge * scale;
    }
}

void Painter::DrawShape(const PaintState& state, Vec2 at, Vec2 size, float radius, float skew, Color top,
                        Color bottom, bool hasSheen)
{
    Shape(state, Fill, at, size, radius, skew, 0, top, bottom, hasSheen);
}

// Layers go from back to front: shadow, lip, face, line. Only the face can have the sheen.
void Painter::DrawSkin(const PaintState& state, Vec2 size, const Skin& skin, const Color& tint, float pressed,
                       bool hasSheen)
{
    if (skin.ShadowBlur > 0) {
        // Takes just the alpha of the tint, so a coloured tint leaves the shadow black. Shape
        // applies the state's alpha later.
        const Color shade{0, 0, 0, 0.55f * tint.A};
        Shape(state, Shadow, {0, skin.ShadowDown}, size, skin.Radius, skin.Skew, skin.ShadowBlur, shade, shade);
    }
    if (skin.LipHeight > 0) {
        // The lip slides up under the face as the button goes down: a height of 8 shows 8 at rest,
        // 4 when half pressed and 0 when fully pressed.
        const Vec2 down{0, skin.LipHeight * (1 - pressed)};
        Shape(state, Fill, down, size, skin.Radius, skin.Skew, 0, skin.LipColor * tint, skin.LipColor * tint);
    }
    Shape(state, Fill, {}, size, skin.Radius, skin.Skew, 0, skin.TopColor * tint, skin.BottomColor * tint, hasSheen);
    if (skin.LineWidth > 0) {
        const Color line = skin.LineColor * tint;
        Shape(state, Ring, {}, size, skin.Radius, skin.Skew, skin.LineWidth, line, line);
    }
}

void Painter::DrawPicture(const PaintState& state, Vec2 at, Vec2 size, const TextureRegion& picture,
                          const Color& tint, bool hasSheen, float radius)
{
    Color color = tint;
    color.A *= state.Alpha;
    if (color.A <= 0 || !picture.Page) return;
    Vertex* vertices = Rectangle(state, PictureKind, &picture.Page);
    const float scale = state.Matrix.Size();
    for (int i = 0; i < 4; ++i) {
        const Vec2 part{i & 1 ? 1.f : 0.f, i & 2 ? 1.f : 0.f};
        SetUpVertex(state, vertices[i], state.Matrix.TransformPoint(at + part * size), hasSheen, part);
        vertices[i].U = i & 1 ? picture.Right : picture.Left;
        vertices[i].V = i & 2 ? picture.Bottom : picture.Top;
        vertices[i].Color = Pack(color);
        vertices[i].HalfWidth = size.X * scale / 2;
        vertices[i].HalfHeight = size.Y * scale / 2;
        vertices[i].Radius = radius * scale;
        // For pictures this field is a flag, 1 or 0, not a width.
        vertices[i].Edge = picture.HasStraightAlpha;
    }
}

void Painter::DrawHole(const PaintState& state, Vec2 size, const Skin& skin, Vec2 middle, Vec2 radii)
{
    const Color tint{1, 1, 1, state.Alpha};
    Vertex* vertices = Rectangle(state, Hole, nullptr);
    const float scale = state.Matrix.Size();
    for (int i = 0; i < 4; ++i) {
        const Vec2 part{i & 1 ? 1.f : 0.f, i & 2 ? 1.f : 0.f};
        SetUpVertex(state, vertices[i], state.Matrix.TransformPoint(part * size), false, part);
        // Pixels from the middle of the ellipse, not of the widget: with width 200, middle 50 and
        // scale 1, U runs from -50 to 150.
        vertices[i].U = (part.X * size.X - middle.X) * scale;
        vertices[i].V = (part.Y * size.Y - middle.Y) * scale;
        vertices[i].Color = Pack((i & 2 ? skin.BottomColor : skin.TopColor) * tint);
        // For a hole these are the radii of the ellipse. The minimum keeps them above zero even
        // when the hole is fully closed.
        vertices[i].HalfWidth = std::max(radii.X * scale, 0.01f);
        vertices[i].HalfHeight = std::max(radii.Y * scale, 0.01f);
    }
}

void Painter::DrawText(const PaintState& state, const TextBlock& text, const Color& color, bool hasOutline, Vec2 at)
{
    const TextStyle& style = text.Style();
    const float scale = state.Matrix.Size(), shrunk = text.ShrinkFactor();
    // True if the text is neither rotated nor mirrored along X.
    const bool isLevel = state.Matrix.X.Y == 0 && state.Matrix.X.X > 0;
    const float side = float(m_Glyphs.TextureWidth());
    const int shown =
        text.VisibleLetters < 0 ? text.LetterCount() : std::min(text.VisibleLetters, text.LetterCount());
    const auto draw = [&](const TextBlock::Letter& letter, float outline, float drop, Color color) {
        const Glyphs::Glyph& drawn =
            m_Glyphs.Draw(letter.Style, letter.Code, letter.Size * shrunk * scale, outline * scale);
        if (drawn.Width == 0) return;
        color.A *= state.Alpha;
        Vertex* vertices = Rectangle(state, LetterKind, nullptr);
        Vec2 pen = state.Matrix.TransformPoint(at + Vec2{letter.X, letter.Y + drop});
        if (isLevel) pen = {std::round(pen.X), std::round(pen.Y)}; // whole pixels keep letters sharp
        // Directions of length 1: they turn the glyph with the text without scaling it a second
        // time.
        const Vec2 across = scale > 0 ? state.Matrix.X / scale : Vec2{},
                   down = scale > 0 ? state.Matrix.Y / scale : Vec2{};
        const uint32_t packed = Pack(color);
        for (int i = 0; i < 4; ++i) {
            const float x = i & 1 ? drawn.Width : 0, y = i & 2 ? drawn.Height : 0;
            SetUpVertex(state, vertices[i], pen + across * (drawn.Left + x) + down * (y - drawn.Up), false, {});
            // The texture's width divides both coordinates, which relies on a square texture.
            vertices[i].U = (float(drawn.X) + x) / side;
            vertices[i].V = (float(drawn.Y) + y) / side;
            vertices[i].Color = packed;
        }
    };
    // Spaces count as visible letters too, although the loops below skip them.
    const auto letters = text.Letters().first(size_t(std::max(shown, 0)));
    // All outlines come before all letters, so that no outline covers the letter next to it.
    if (hasOutline && style.Outline > 0 && !text.IsDense()) {
        for (const TextBlock::Letter& letter : letters) {
            if (letter.Code > ' ')
                draw(letter, style.Outline, style.Drop, style.OutlineColor * Color{1, 1, 1, color.A});
        }
    }
    for (const TextBlock::Letter& letter : letters) {
        // A letter with its own colour still takes the alpha of `color`, so it fades with the
        // rest.
        if (letter.Code > ' ') draw(letter, 0, 0, letter.HasColor ? letter.Color * Color{1, 1, 1, color.A} : color);
    }
}

// An object gets a batch of its own without rectangles. Rectangle never extends such a batch, so
// what is drawn next stays behind it in the list.
void Painter::DrawObject(const PaintState& state, Vec2 middle, Ref<SceneObject> object)
{
    Batch& batch = m_Batches.emplace_back();
    batch.First = int(m_Vertices.size() / 4);
    batch.Clip = m_Clip;
    batch.Object = std::move(object);
    batch.ObjectTransform = state.Matrix.Moved(middle);
    batch.ObjectAlpha = state.Alpha;
}

}
