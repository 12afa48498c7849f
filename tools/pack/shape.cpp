/*
 * Turns boxes, prisms, cylinders, balls and flat patches into coloured triangles in one mesh. The
 * shape methods compute corners in local coordinates and hand them to Face, which alone writes
 * vertices and triangles. Face uses the transforms, sway and surface set at that moment, so set
 * these before drawing. Each random roll advances the caller's Dice, so the order of calls shapes
 * the result.
 */
#include "pack/shape.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace pack {

using namespace engine;

namespace {

float Channel(uint32_t rgb, int shift) { return float(rgb >> shift & 255); }

// Rounds each channel and clamps it to 0-255, so that a colour brightened by Shade cannot spill
// into the next channel: 250 * 1.08 = 270 becomes 255.
uint32_t Rgb(float r, float g, float b)
{
    const auto byte = [](float value) { return uint32_t(std::clamp(value + 0.5f, 0.f, 255.f)); };
    return byte(r) << 16 | byte(g) << 8 | byte(b);
}

}

Paint Mix(Paint a, Paint b, float t)
{
    const auto part = [&](int shift) { return Lerp(Channel(a.Rgb, shift), Channel(b.Rgb, shift), t); };
    return {Rgb(part(16), part(8), part(0)), Lerp(a.Glow, b.Glow, t)};
}

Paint Shade(Paint paint, float factor)
{
    return {Rgb(Channel(paint.Rgb, 16) * factor, Channel(paint.Rgb, 8) * factor, Channel(paint.Rgb, 0) * factor),
            paint.Glow};
}

// Advances the state by three xorshift steps and takes its top 24 bits, which a float holds
// exactly, as a fraction from 0 to just under 1. A state of 0 would stay 0.
float Dice::Roll(float low, float high)
{
    m_State ^= m_State << 13, m_State ^= m_State >> 17, m_State ^= m_State << 5;
    return low + (high - low) * float(m_State >> 8) / float(1 << 24);
}

Paint Dice::PickColor(std::initializer_list<uint32_t> colors) { return colors.begin()[Pick(int(colors.size()))]; }

// Call this before SetTransform and SetSurface, because it clears the transform and sets the
// surface to Dry. The sway stays as it was.
void Shape::SetBaseTransform(Vec3 position, float turn)
{
    m_Base = Matrix::Of(position, Euler(0, turn, 0));
    m_Transform = {};
    m_Surface = Surface::Dry;
}

// Moves the point through both current transforms into the world, then into each street's own
// coordinates, centred on the origin. Height plays no part, and the 0.01 lets a point on the very
// edge count as inside.
bool Shape::IsOnStreet(Vec2 point) const
{
    return std::any_of(m_Streets.begin(), m_Streets.end(), [&](const Area& street) {
        const Vec3 there = street.FromWorld.TransformPoint(ToWorld({point.X, 0, point.Y}));
        return std::abs(there.X) < street.HalfSize.X + 0.01f && std::abs(there.Z) < street.HalfSize.Y + 0.01f;
    });
}

void Shape::SetTransform(Vec3 position, float turn, float tilt)
{
    m_Transform = Matrix::Of(position, Euler(tilt, turn, 0));
}

void Shape::Face(std::initializer_list<Vec3> corners, Paint paint)
{
    const std::vector<Paint> paints(corners.size(), paint);
    Face(std::span(corners.begin(), corners.size()), paints);
}

// Needs at least three corners and a paint for each. Faces never share vertices, so each keeps its
// own flat normal.
void Shape::Face(std::span<const Vec3> corners, std::span<const Paint> paints)
{
    const uint32_t first = uint32_t(m_Mesh.Vertices.size());
    const Vec3 a = ToWorld(corners[0]);
    Vec3 normal;
    // Adds up the triangles that fan out from corner 0, so that larger ones count for more and one
    // without area does no harm.
    for (size_t i = 2; i < corners.size(); ++i) normal += Cross(ToWorld(corners[i - 1]) - a, ToWorld(corners[i]) - a);
    normal = Normalize(normal);
    const bool isGround = normal.Y > 0.99f;
    for (size_t i = 0; i < corners.size(); ++i) {
        MeshVertex vertex;
        vertex.Position = ToWorld(corners[i]);
        vertex.Normal = normal;
        // This is the height in the world, not in the shape: a corner at 0 keeps 0.72 of its
        // brightness, at 0.8 m 0.86 and at 1.6 m all of it.
        const float shade = isGround || paints[i].Glow > 0 ? 1 : Lerp(0.72f, 1.f, vertex.Position.Y / 1.6f);
        const Paint paint = Shade(paints[i], shade);
        vertex.Color = {uint8_t(paint.Rgb >> 16), uint8_t(paint.Rgb >> 8), uint8_t(paint.Rgb),
                        uint8_t(std::clamp(paint.Glow, 0.f, 1.f) * 255)};
        vertex.Weights[1] = uint8_t(m_Sway * 255);
        // Gives 0 for Pavement, 0.5 for Street and 1 for Dry, so the order of the enum matters.
        vertex.Uv.X = float(m_Surface) / 2;
        m_Mesh.Vertices.push_back(vertex);
    }
    // Four corners give the triangles 0 1 2 and 0 2 3, which fits convex faces only.
    for (uint32_t i = 2; i < corners.size(); ++i)
        m_Mesh.Triangles.insert(m_Mesh.Triangles.end(), {first, first + i - 1, first + i});
}

void Shape::Box(Vec3 low, Vec3 high, Paint paint, float taper)
{
    const Vec3 l{low.X + taper, high.Y, low.Z + taper}, h{high.X - taper, high.Y, high.Z - taper};
    const Vec3 foot[4] = {low, {low.X, low.Y, high.Z}, {high.X, low.Y, high.Z}, {high.X, low.Y, low.Z}};
    const Vec3 top[4] = {l, {l.X, l.Y, h.Z}, h, {h.X, l.Y, l.Z}};
    for (int i = 0; i < 4; ++i) Face({foot[i], foot[(i + 1) & 3], top[(i + 1) & 3], top[i]}, paint);
    Face({top[0], top[1], top[2], top[3]}, Shade(paint, 1.08f));
    // Only a box that starts above 0.2 in local height gets a bottom. Its corners run backwards so
    // that it faces down.
    if (low.Y > 0.2f) Face({foot[3], foot[2], foot[1], foot[0]}, Shade(paint, 0.7f));
}

// Draws a box that is larger than `low` to `high` by `width` on each side, and only visible from inside.
void Shape::BoxOutline(Vec3 low, Vec3 high, float width, Paint paint)
{
    const Vec3 l = low - Vec3{1, 1, 1} * width, h = high + Vec3{1, 1, 1} * width;
    const Vec3 foot[4] = {l, {l.X, l.Y, h.Z}, {h.X, l.Y, h.Z}, {h.X, l.Y, l.Z}};
    const Vec3 top[4] = {{l.X, h.Y, l.Z}, {l.X, h.Y, h.Z}, h, {h.X, h.Y, l.Z}};
    // Going from top to foot reverses the corner order used in Box, which turns the faces inward.
    for (int i = 0; i < 4; ++i) Face({top[i], top[(i + 1) & 3], foot[(i + 1) & 3], foot[i]}, paint);
    Face({top[3], top[2], top[1], top[0]}, paint);
    Face({foot[0], foot[1], foot[2], foot[3]}, paint);
}

void Shape::Prism(Vec3 foot, float radius, float topRadius, float height, int sides, Paint paint)
{
    std::vector<Vec3> low, high;
    for (int i = 0; i < sides; ++i) {
        // The half step turns a four-sided prism so that its sides lie along the axes. `radius`
        // reaches to the corners, so radius 1 gives sides about 1.41 wide.
        const float angle = 2 * Pi * (float(i) + 0.5f) / float(sides); // corners are clockwise seen from above
        const Vec3 direction{std::sin(angle), 0, std::cos(angle)};
        low.push_back(foot + direction * radius);
        high.push_back(foot + direction * topRadius + Up * height);
    }
    for (size_t i = 0; i < low.size(); ++i) {
        const size_t next = (i + 1) % low.size();
        // With a topRadius of 0 the upper corners meet in one point, so triangles are enough and
        // no top is needed. The bottom stays open either way.
        if (topRadius > 0)
            Face({low[i], low[next], high[next], high[i]}, paint);
        else
            Face({low[i], low[next], high[i]}, paint);
    }
    if (topRadius > 0) Face(high, std::vector<Paint>(high.size(), Shade(paint, 1.08f)));
}

void Shape::Cylinder(Vec3 from, Vec3 to, float radius, Paint paint, int sides)
{
    const Quat rotation = FromToRotation(Up, to - from);
    std::vector<Vec3> low, high;
    for (int i = 0; i < sides; ++i) {
        const float angle = 2 * Pi * float(i) / float(sides);
        const Vec3 side = rotation * Vec3{std::sin(angle) * radius, 0, std::cos(angle) * radius};
        low.push_back(from + side);
        high.push_back(to + side);
    }
    for (size_t i = 0; i < low.size(); ++i) {
        const size_t next = (i + 1) % low.size();
        Face({low[i], low[next], high[next], high[i]}, paint);
    }
    Face(high, std::vector<Paint>(high.size(), paint));
    // The lower end must face away from the upper one. Reverse only after the sides are drawn, as
    // they need the original order.
    std::reverse(low.begin(), low.end());
    Face(low, std::vector<Paint>(low.size(), paint));
}

void Shape::Ball(Vec3 centre, Vec3 radius, Paint paint, Dice& dice, float rough)
{
    constexpr int rings = 4, sides = 7;
    Vec3 at[rings + 1][sides];
    for (int ring = 0; ring <= rings; ++ring) {
        const float height = -std::cos(Pi * float(ring) / rings), width = std::sin(Pi * float(ring) / rings);
        for (int i = 0; i < sides; ++i) {
            const float angle = 2 * Pi * (float(i) + 0.5f * float(ring)) / sides;
            // The seven copies of each pole must stay in one point, so only the three rings
            // between the poles are roughened. That takes 21 rolls per ball.
            const float size = ring > 0 && ring < rings ? dice.Roll(1 - rough, 1 + rough) : 1;
            at[ring][i] = centre + radius * Vec3{std::sin(angle) * width, height, std::cos(angle) * width} * size;
        }
    }
    // Each ring is turned by half a side against the next one, so all faces are triangles.
    for (int ring = 0; ring < rings; ++ring) {
        // The upper shade of a ring equals the lower shade of the next, so they meet without a
        // step: 0.72 to 0.82, then 0.82 to 0.92.
        const Paint low = Shade(paint, 0.72f + 0.1f * float(ring)), high = Shade(paint, 0.82f + 0.1f * float(ring));
        for (int i = 0; i < sides; ++i) {
            const int next = (i + 1) % sides;
            const Vec3 up[] = {at[ring][i], at[ring][next], at[ring + 1][i]};
            const Vec3 down[] = {at[ring][next], at[ring + 1][next], at[ring + 1][i]};
            const Paint upPaints[] = {low, low, high}, downPaints[] = {low, high, high};
            // Next to a pole, one of the two triangles has no area and is left out. That leaves 42
            // triangles.
            if (ring > 0) Face(up, upPaints);
            if (ring < rings - 1) Face(down, downPaints);
        }
    }
}

void Shape::Plate(Vec2 low, Vec2 high, float height, Paint paint)
{
    Face({{low.X, height, low.Y}, {low.X, height, high.Y}, {high.X, height, high.Y}, {high.X, height, low.Y}}, paint);
}

void Shape::Spot(Vec2 centre, Vec2 radius, float height, Paint paint, Dice& dice, int sides)
{
    std::vector<Vec3> corners;
    for (int i = 0; i < sides; ++i) {
        const float angle = 2 * Pi * float(i) / float(sides), size = dice.Roll(0.75f, 1.1f);
        corners.push_back(
            {centre.X + std::sin(angle) * radius.X * size, height, centre.Y + std::cos(angle) * radius.Y * size});
    }
    Face(corners, std::vector<Paint>(corners.size(), paint));
}

}
