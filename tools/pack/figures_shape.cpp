#include "pack/figures_shape.h"

#include <algorithm>

namespace pack::figures {

Paint ToPaint(const Color& colour, float glow)
{
    const auto part = [](float f) { return uint8_t(engine::Clamp01(f) * 255 + 0.5f); };
    return {part(colour.R), part(colour.G), part(colour.B), part(glow)};
}

Paint Mix(Paint a, Paint b, float share)
{
    Paint mixed;
    for (size_t i = 0; i < 4; ++i) mixed[i] = uint8_t(float(a[i]) + (float(b[i]) - float(a[i])) * share + 0.5f);
    return mixed;
}

// Shadows go to blue, light to yellow, as under a cold sky.
Paint Shade(Paint paint, float light)
{
    return light < 1 ? Mix(paint, {22, 26, 46, paint[3]}, 1 - light)
                     : Mix(paint, {255, 246, 224, paint[3]}, light - 1);
}

void Shaper::Face(std::span<const Vec3> corners, std::span<const Paint> paints, std::span<const int> bones,
                  std::span<const int> also)
{
    std::array<Vec3, 16> places;
    const size_t count = corners.size();
    for (size_t i = 0; i < count; ++i) places[i] = m_Frame.Point(corners[i]);
    Vec3 normal;
    for (size_t i = 0; i < count; ++i) normal += Cross(places[i], places[(i + 1) % count]);
    if (LengthSquared(normal) < 1e-14f) return; // a ring without width
    const bool isMirrored = Dot(Cross(m_Frame.X, m_Frame.Y), m_Frame.Z) < 0;
    normal = Normalize(isMirrored ? -normal : normal);
    const auto first = uint32_t(m_Mesh.Corners.size());
    for (size_t i = 0; i < count; ++i) {
        const int bone = bones.empty() || bones[i] < 0 ? m_Bone : bones[i];
        const int second = also.empty() ? -1 : also[i];
        engine::MeshCorner corner{places[i], normal, paints[paints.size() == 1 ? 0 : i], {}, {}, {}};
        corner.Bones = {uint8_t(bone), uint8_t(std::max(second, 0)), 0, 0};
        corner.Weights = second < 0 ? std::array<uint8_t, 4>{255, 0, 0, 0} : std::array<uint8_t, 4>{128, 127, 0, 0};
        m_Mesh.Corners.push_back(corner);
    }
    for (uint32_t i = 2; i < count; ++i) {
        const uint32_t a = first + i - 1, b = first + i;
        for (const uint32_t corner : {first, isMirrored ? b : a, isMirrored ? a : b})
            m_Mesh.Triangles.push_back(corner);
    }
}

void Shaper::Loft(std::span<const Ring> rings, int sides, float square, bool isClosedBelow, bool isClosedAbove)
{
    const auto corner = [&](const Ring& ring, int i) {
        const float angle = (float(i) + 0.5f) / float(sides) * 2 * engine::Pi;
        const float x = std::sin(angle), z = std::cos(angle);
        const float out = 1 + (1 / std::max(std::abs(x), std::abs(z)) - 1) * square;
        return Vec3{ring.Aside + x * out * ring.X, ring.Y, ring.Ahead + z * out * ring.Z};
    };
    for (size_t r = 0; r + 1 < rings.size(); ++r) {
        const Ring &low = rings[r], &high = rings[r + 1];
        for (int i = 0; i < sides; ++i) {
            const Vec3 places[] = {corner(low, i), corner(low, i + 1), corner(high, i + 1), corner(high, i)};
            const Paint paints[] = {low.Colour, low.Colour, high.Colour, high.Colour};
            const int bones[] = {low.Bone, low.Bone, high.Bone, high.Bone};
            const int also[] = {low.Also, low.Also, high.Also, high.Also};
            // Flat ends are triangles.
            if (low.X + low.Z < 1e-4f)
                Face(std::array{places[0], places[2], places[3]}, std::array{paints[0], paints[2], paints[3]},
                     std::array{bones[0], bones[2], bones[3]}, std::array{also[0], also[2], also[3]});
            else if (high.X + high.Z < 1e-4f)
                Face(std::array{places[0], places[1], places[2]}, std::array{paints[0], paints[1], paints[2]},
                     std::array{bones[0], bones[1], bones[2]}, std::array{also[0], also[1], also[2]});
            else
                Face(places, paints, bones, also);
        }
    }
    const auto close = [&](const Ring& ring, bool isAbove) {
        std::vector<Vec3> places;
        for (int i = 0; i < sides; ++i) places.push_back(corner(ring, isAbove ? i : sides - 1 - i));
        const std::vector<int> bones(size_t(sides), ring.Bone), also(size_t(sides), ring.Also);
        Face(places, {&ring.Colour, 1}, bones, also);
    };
    if (isClosedBelow) close(rings.front(), false);
    if (isClosedAbove) close(rings.back(), true);
}

void Shaper::Box(Vec3 centre, Vec3 size, Paint above, Paint below, float taper, float lean)
{
    const float y = size.Y / 2, x = size.X / 2, z = size.Z / 2;
    const auto at = [&](float sx, float sy, float sz) {
        const float t = sy > 0 ? taper : 1;
        return centre + Vec3{sx * x * t, sy * y, sz * z * t + (sy > 0 ? lean : 0)};
    };
    const Vec3 a = at(-1, -1, 1), b = at(1, -1, 1), c = at(1, 1, 1), d = at(-1, 1, 1);
    const Vec3 e = at(-1, -1, -1), f = at(1, -1, -1), g = at(1, 1, -1), h = at(-1, 1, -1);
    const Paint sides[] = {below, below, above, above};
    Face(std::array{a, b, c, d}, sides);
    Face(std::array{f, e, h, g}, sides);
    Face(std::array{e, a, d, h}, sides);
    Face(std::array{b, f, g, c}, sides);
    Face(std::array{d, c, g, h}, above);
    Face(std::array{a, e, f, b}, below);
}

void Shaper::Ball(Vec3 centre, Vec3 radii, int sides, int rings, Paint above, Paint below, float square)
{
    std::vector<Ring> list;
    for (int i = 0; i <= rings; ++i) {
        const float share = float(i) / float(rings), angle = share * engine::Pi;
        const float width = i == 0 || i == rings ? 0 : std::sin(angle);
        list.push_back({centre.Y - std::cos(angle) * radii.Y, width * radii.X, width * radii.Z,
                        Mix(below, above, share), centre.Z, centre.X});
    }
    Loft(list, sides, square, false, false);
}

void Shaper::Tube(Vec3 from, Vec3 to, float widthFrom, float widthTo, int sides, Paint foot, Paint tip)
{
    const Matrix frame = m_Frame;
    const Vec3 way = to - from;
    m_Frame = frame * Matrix::Of(from, engine::FromTo(engine::Up, way));
    Loft(std::array{Ring{0, widthFrom, widthFrom, foot}, Ring{Length(way), widthTo, widthTo, tip}}, sides, 0, true,
         widthTo > 0);
    m_Frame = frame;
}

void Shaper::Spike(Vec3 from, Vec3 to, float width, Paint foot, Paint tip, int sides)
{
    Tube(from, to, width, 0, sides, foot, tip);
}

void Shaper::Sheet(std::span<const Vec3> outline, Vec3 thick, Paint front, Paint back)
{
    std::vector<Vec3> ahead(outline.begin(), outline.end());
    Vec3 normal;
    for (size_t i = 0; i < ahead.size(); ++i) normal += Cross(ahead[i], ahead[(i + 1) % ahead.size()]);
    if (Dot(normal, thick) > 0) std::reverse(ahead.begin(), ahead.end());
    std::vector<Vec3> behind(ahead.rbegin(), ahead.rend());
    for (Vec3& place : behind) place += thick;
    Face(ahead, front);
    Face(behind, back);
    for (size_t i = 0; i < ahead.size(); ++i) {
        const Vec3 a = ahead[i], b = ahead[(i + 1) % ahead.size()];
        Face(std::array{b, a, a + thick, b + thick}, Mix(front, back, 0.5f));
    }
}

}
