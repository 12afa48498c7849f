// Flat objects in the world: sprites, lines, texts and round shadows.
#include "engine/base/fields.h"
#include "engine/base/services.h"
#include "engine/draw/renderer.h"

namespace engine {

namespace {
struct Side { // orientation of a flat object
    Vec3 Right, Up;
};
// An object that faces the camera takes over the camera's axes, so its own rotation has no effect.
// Its scale applies in both cases, so the two vectors need not have length 1.
Side SideOf(const SceneObject& object, const DrawList& list, bool facesCamera)
{
    const Vec3 scale = object.Scale();
    const Vec3 right = facesCamera ? list.Eye().X : object.Rotation() * Right;
    const Vec3 up = facesCamera ? list.Eye().Y : object.Rotation() * Up;
    return {right * scale.X, up * scale.Y};
}
}

void Sprite::Fields(Archive& a)
{
    a("picture", m_PictureName)("colour", m_Color)("size", m_Size)("fill", m_Fill);
    a("round", m_IsRound)("order", m_Order)("facesCamera", m_FacesCamera);
}

void Sprite::OnCreate()
{
    Renderer::OnCreate();
    if (!m_PictureName.empty()) m_Asset = The<Assets>().Load<Texture>("Assets/GameMain/" + m_PictureName);
}

void Sprite::AddToDrawList(DrawList& list)
{
    const Vec3 middle = Object().Position();
    const Side side = SideOf(Object(), list, m_FacesCamera);
    // Both vectors reach from the middle to an edge. The sum of their lengths is never less than
    // half the diagonal: for a sprite of 2 × 1 it is 1.5, and half the diagonal is about 1.12.
    const Vec3 right = side.Right * (m_Size.X / 2), up = side.Up * (m_Size.Y / 2);
    if (m_Fill <= 0 || !list.Sees(middle, Length(right) + Length(up))) return;
    MarkVisible();
    const Color color = m_Color * Tint();
    const Texture* picture = m_Picture ? m_Picture.get() : m_Asset.Get();
    // Places a corner by its texture coordinates: {0, 0} is the upper left corner, {0.5, 0.5} the
    // middle. Shape and picture are cut together, so a partly filled sprite does not squeeze its
    // picture.
    const auto put = [&](FlatVertex& vertex, Vec2 uv) {
        vertex.Position = middle + right * (uv.X * 2 - 1) + up * (1 - uv.Y * 2);
        // Sprites at the same position: a higher order is closer to the camera.
        vertex.Position += Normalize(list.Eye().Position - vertex.Position) * (0.004f * float(m_Order));
        vertex.Uv = uv;
        vertex.SetColor(color);
    };
    const Vec3 order = list.Eye().Z * (-0.01f * float(m_Order));
    if (!m_IsRound || m_Fill >= 1) {
        FlatVertex* vertices = list.AddFlat(ActiveMaterial(), picture, 1, middle + order);
        const Vec2 uvs[] = {{0, 1}, {0, 0}, {m_Fill, 0}, {m_Fill, 1}};
        for (int i = 0; i < 4; ++i) put(vertices[i], uvs[i]);
        return;
    }
    // Fill the sprite clockwise from the top, in up to twelve slices.
    const int slices = std::max(1, int(std::ceil(m_Fill * 12)));
    // For a fill of 0.3, 0.3 × 12 = 3.6 gives 4 slices, and the last one runs only from 0.25 to
    // 0.3. The fill is below 1 here, so 12 slices are the maximum.
    FlatVertex* vertices = list.AddFlat(ActiveMaterial(), picture, slices, middle + order);
    const auto edge = [](float turn) { // returns the point on the square's edge at this part of a full turn
        const float x = std::sin(turn * 2 * Pi), y = std::cos(turn * 2 * Pi);
        // Stretches the direction until its longer component is 0.5. An eighth of a turn has x = y
        // = 0.707, which gives {1, 0}, the upper right corner. The divisor cannot become 0.
        const float reach = 0.5f / std::max(std::abs(x), std::abs(y));
        return Vec2{0.5f + x * reach, 0.5f - y * reach};
    };
    for (int i = 0; i < slices; ++i, vertices += 4) {
        const float from = float(i) / 12, to = std::min(float(i + 1) / 12, m_Fill);
        put(vertices[0], {0.5f, 0.5f});
        put(vertices[1], edge(from));
        // The point halfway lets a slice bend around a corner of the square: slice 1 runs from
        // 1/12 to 2/12, and its middle, 0.125, is the upper right corner.
        put(vertices[2], edge((from + to) / 2));
        put(vertices[3], edge(to));
    }
}

void Line::SetPoint(int i, Vec3 point)
{
    if (i < 0) return;
    // All new points start at this position: setting point 4 of a line with two points also puts
    // points 2 and 3 there.
    if (size_t(i) >= m_Points.size()) m_Points.resize(size_t(i) + 1, point);
    m_Points[size_t(i)] = point;
}

void Line::Fields(Archive& a)
{
    a("points", m_Points)("startWidth", m_Start)("endWidth", m_End);
    a("startColour", m_StartColor)("endColour", m_EndColor);
    a("tiled", m_IsTiled)("facesCamera", m_FacesCamera)("local", m_IsLocal)("hidden", m_Hidden);
}

void Line::AddToDrawList(DrawList& list)
{
    if (m_Points.size() < 2) return;
    AddToDrawList(list, ActiveMaterial(), Tint());
    // Made at the first call and shared by all lines. The shader must exist, because Make returns
    // null for an unknown one and the result is dereferenced below.
    static const MaterialRef hidden = Material::Make("HiddenLine");
    if (m_Hidden > 0) AddToDrawList(list, *hidden, Tint() * Color{1, 1, 1, m_Hidden});
    MarkVisible();
}

void Line::AddToDrawList(DrawList& list, const Material& material, Color tint)
{
    const Matrix transform = m_IsLocal ? Object().ToWorld() : Matrix{};
    const auto at = [&](size_t i) { return transform.TransformPoint(m_Points[i]); };
    const size_t parts = m_Points.size() - 1;
    FlatVertex* vertices = list.AddFlat(material, m_Texture.get(), int(parts), at(parts / 2));
    const Vec3 own = Object().Rotation() * Forward;
    const auto across = [&](size_t i) { // direction across the line at a point
        // Runs from the previous point to the next, so that two sections share the same side
        // vector where they meet and leave no gap. At both ends of the line only one section
        // counts.
        const Vec3 along = at(std::min(i + 1, parts)) - at(i > 0 ? i - 1 : 0);
        return Normalize(Cross(m_FacesCamera ? list.Eye().Position - at(i) : own, along));
    };
    // The shown part of the line, counted in sections. With 4 sections and a value of 0.6,
    // progress is 2.4: two sections are full, the third is drawn to 0.4 and the fourth has no
    // length. The value comes from the active material in the hidden pass too, so both passes end
    // at the same point.
    static const Name lineProgress{"_LineProgress"};
    const float progress =
        ActiveMaterial().Has(lineProgress) ? ActiveValue(lineProgress).Float() * float(parts) : float(parts);
    float gone = 0;
    for (size_t i = 0; i < parts; ++i, vertices += 4) {
        // `drawn` is the visible part of this section of the line, 0–1.
        const float length = Distance(at(i), at(i + 1)), drawn = Clamp01(progress - float(i));
        for (int end = 0; end < 2; ++end) {
            const size_t point = i + size_t(end);
            const float share = float(point) / float(parts);
            // Tiled lines count U by length, so the picture repeats. Otherwise U goes from 0 to 1
            // by point number, however far apart the points are.
            const float u = m_IsTiled ? gone + (end ? length : 0) : share;
            const Vec3 side = across(point) * (Lerp(m_Start, m_End, share) / 2);
            FlatVertex &lower = vertices[end ? 3 : 0], &upper = vertices[end ? 2 : 1];
            const Vec3 position = end ? Lerp(at(i), at(i + 1), drawn) : at(i);
            lower.Position = position - side;
            upper.Position = position + side;
            lower.Uv = {u, 1};
            upper.Uv = {u, 0};
            lower.SetColor(Lerp(m_StartColor, m_EndColor, share) * tint);
            upper.SetColor(Lerp(m_StartColor, m_EndColor, share) * tint);
        }
        gone += length;
    }
}

namespace {
struct Writer {
    std::function<Text3D::Letters(const std::string&)> Write;
};
}

void Text3D::SetLayoutFunction(std::function<Letters(const std::string&)> writer)
{
    The<Writer>().Write = std::move(writer);
}
void Text3D::Fields(Archive& a)
{
    a("text", m_Text)("colour", m_Color)("size", m_Size)("facesCamera", m_FacesCamera);
}

void Text3D::AddToDrawList(DrawList& list)
{
    const auto& write = The<Writer>().Write;
    // The text is laid out again on each call, so these tests come before `write`.
    if (m_Text.empty() || !write || !list.Sees(Object().Position(), m_Size * float(m_Text.size()))) return;
    const Letters letters = write(m_Text);
    if (letters.All.empty()) return;
    const Side side = SideOf(Object(), list, m_FacesCamera);
    const Vec3 middle = Object().Position();
    // Two quads per letter: with 3 letters, quads 0–2 are the shadows and 3–5 the letters.
    FlatVertex* vertices = list.AddFlat(ActiveMaterial(), letters.Picture.get(), 2 * int(letters.All.size()), middle);
    const Color color = m_Color * Tint(), shade{0.03f, 0.05f, 0.08f, 0.8f * color.A};
    for (size_t n = 0; n < 2 * letters.All.size(); ++n) { // all shadows first, so that letters cover them
        const bool isShadow = n < letters.All.size();
        const Letter& letter = letters.All[n % letters.All.size()];
        const Vec2 low = letter.LowerLeft, high = letter.UpperRight, uv = letter.UvLowerLeft,
                   uvTo = letter.UvUpperRight;
        const Vec2 positions[] = {low, {low.X, high.Y}, high, {high.X, low.Y}};
        const Vec2 uvs[] = {uv, {uv.X, uvTo.Y}, uvTo, {uvTo.X, uv.Y}};
        for (int i = 0; i < 4; ++i, ++vertices) {
            // The offset is added before scaling, so the shadow grows with the text: at size 0.5
            // it lies 0.025 to the right and 0.035 lower.
            const Vec2 position = (positions[i] + (isShadow ? Vec2{0.05f, -0.07f} : Vec2{})) * m_Size;
            vertices->Position = middle + side.Right * position.X + side.Up * position.Y;
            vertices->Uv = uvs[i];
            vertices->Shape = FlatVertex::Letters;
            vertices->SetColor(isShadow ? shade : color);
        }
    }
    MarkVisible();
}

void Oval::Fields(Archive& a) { a("radius", m_Radius)("dark", m_Dark); }

void Oval::AddToDrawList(DrawList& list)
{
    Vec3 middle = Object().Position();
    // The shadow stays on the ground. It fades while its owner is in the air or sinks into the ground.
    const float height = middle.Y < 0 ? -middle.Y * 4 : middle.Y,
                radius = m_Radius * Object().Scale().X * (1 + height * 0.2f);
    middle.Y = 0.03f;
    // For an owner at Y = 2, the radius is 1.4 times as large and the darkness is halved; Y = −0.5
    // gives the same, as depth counts four times. Nothing is left at 4 above or 1 below the
    // ground.
    const float dark = m_Dark * Clamp01(1 - height / 4);
    if (dark <= 0 || !list.Sees(middle, radius)) return;
    // Only the position passed to AddFlat moves along the camera's Z axis, opposite to the shift
    // that a higher sprite order gives. The vertices stay on the ground.
    FlatVertex* vertices = list.AddFlat(ActiveMaterial(), nullptr, 1, middle + list.Eye().Z * 5);
    const Vec2 sides[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    for (int i = 0; i < 4; ++i) {
        vertices[i].Position = middle + Vec3{sides[i].X, 0, sides[i].Y} * radius;
        vertices[i].Uv = sides[i] * 0.5f + Vec2{0.5f, 0.5f};
        vertices[i].Shape = FlatVertex::Soft;
        vertices[i].SetColor({0.03f, 0.04f, 0.07f, dark});
    }
}

}
