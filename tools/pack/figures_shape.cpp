/*
 * Builds coloured meshes with bone weights from simple shapes. Each shape ends in Face, which adds
 * vertices and triangles to m_Mesh and notes their range in m_Faces; Ball and Tube get there
 * through Loft, and Spike through Tube. Loft moves the faces of open ends to m_Lids, where they
 * only help to decide what is hidden. Finish must come last: it drops hidden faces, which needs
 * those ranges, and then joins equal vertices, which makes the ranges meaningless.
 */
#include "pack/figures_shape.h"

#include <algorithm>
#include <map>

namespace pack::figures {

Paint ToPaint(const Color& color, float glow)
{
    // Clamping keeps the result within a byte, and adding 0.5 rounds to the nearest value: 0.5
    // becomes 128.
    const auto part = [](float f) { return uint8_t(engine::Clamp01(f) * 255 + 0.5f); };
    return {part(color.R), part(color.G), part(color.B), part(glow)};
}

Paint Mix(Paint a, Paint b, float share)
{
    Paint mixed;
    // `share` must be within 0-1, or the result may not fit a byte. Parts of 100 and 200 with a
    // share of 0.25 give 125. The fourth part, the glow, is mixed as well.
    for (size_t i = 0; i < 4; ++i) mixed[i] = uint8_t(float(a[i]) + (float(b[i]) - float(a[i])) * share + 0.5f);
    return mixed;
}

// Makes a colour darker and more blue, or lighter and more yellow.
Paint Shade(Paint paint, float light)
{
    // The target has the paint's own glow, so glow stays as it is. A light of 0.8 mixes in 20% of
    // the dark colour, 1.3 mixes in 30% of the pale one; the valid range is 0-2.
    return light < 1 ? Mix(paint, {22, 26, 46, paint[3]}, 1 - light)
                     : Mix(paint, {255, 246, 224, paint[3]}, light - 1);
}

namespace {
// Splits a convex face into triangles that all start at its first corner: four corners give 0, 1,
// 2 and 0, 2, 3. The vertices must be consecutive.
void Fan(engine::MeshData& mesh, uint32_t first, uint32_t count)
{
    for (uint32_t i = 2; i < count; ++i)
        for (const uint32_t corner : {first, first + i - 1, first + i}) mesh.Triangles.push_back(corner);
}
}

// Takes at most 16 corners, anticlockwise as seen from outside, and either one paint or one per
// corner. A missing or negative bone means the current m_Bone; a negative second bone means none.
// Vertices are not shared between faces, so each face has its own flat normal.
void MeshBuilder::Face(std::span<const Vec3> corners, std::span<const Paint> paints, std::span<const int> bones,
                       std::span<const int> secondBones)
{
    std::array<Vec3, 16> positions;
    const size_t count = corners.size();
    for (size_t i = 0; i < count; ++i) positions[i] = m_Transform.TransformPoint(corners[i]);
    Vec3 normal;
    // The sum of these products is perpendicular to the face and twice its area long, so it also
    // works if two corners coincide.
    for (size_t i = 0; i < count; ++i) normal += Cross(positions[i], positions[(i + 1) % count]);
    if (LengthSquared(normal) < 1e-14f) return; // the face has no area, for example at a ring without width
    normal = Normalize(normal);
    const auto first = uint32_t(m_Mesh.Vertices.size());
    for (size_t i = 0; i < count; ++i) {
        const int bone = bones.empty() || bones[i] < 0 ? m_Bone : bones[i];
        const int second = secondBones.empty() ? -1 : secondBones[i];
        engine::MeshVertex vertex{positions[i], normal, paints[paints.size() == 1 ? 0 : i], {}, {}, {}};
        vertex.Bones = {uint8_t(bone), uint8_t(std::max(second, 0)), 0, 0};
        vertex.Weights = second < 0 ? std::array<uint8_t, 4>{255, 0, 0, 0} : std::array<uint8_t, 4>{128, 127, 0, 0};
        m_Mesh.Vertices.push_back(vertex);
    }
    m_Faces.push_back({first, uint32_t(count)});
    Fan(m_Mesh, first, uint32_t(count));
}

// Scales vertices from index `from` on about the centres of their bones, with `centres` indexed by
// bone. A vertex on two bones uses a point between both centres, at 127/255 of the way. Normals
// stay valid because the factor is the same in all directions.
void MeshBuilder::Scale(size_t from, float factor, std::span<const Vec3> centres)
{
    for (size_t i = from; i < m_Mesh.Vertices.size(); ++i) {
        engine::MeshVertex& vertex = m_Mesh.Vertices[i];
        const float share = float(vertex.Weights[1]) / 255;
        const Vec3 centre = Lerp(centres[vertex.Bones[0]], centres[vertex.Bones[1]], share);
        vertex.Position = centre + (vertex.Position - centre) * factor;
    }
}

// Joins each ring to the next with a band of faces. Rings must run from bottom to top, or the
// faces would point inwards. The ends have one corner per side, so Face's limit of 16 applies to
// `sides`.
void MeshBuilder::Loft(std::span<const Ring> rings, int sides, float square, bool isClosedBelow, bool isClosedAbove)
{
    const auto corner = [&](const Ring& ring, int i) {
        const float angle = (float(i) + 0.5f) / float(sides) * 2 * engine::Pi;
        const float x = std::sin(angle), z = std::cos(angle);
        // Pushes corners from an ellipse (`square` 0) out to a rectangle (1). With four sides, the
        // first corner is at 45°, where x and z are 0.707; `out` becomes 1.414 and the corner
        // lands at the full half width and half depth.
        const float out = 1 + (1 / std::max(std::abs(x), std::abs(z)) - 1) * square;
        return Vec3{ring.OffsetX + x * out * ring.HalfWidth, ring.Y, ring.OffsetZ + z * out * ring.HalfDepth};
    };
    for (size_t r = 0; r + 1 < rings.size(); ++r) {
        const Ring &low = rings[r], &high = rings[r + 1];
        for (int i = 0; i < sides; ++i) {
            const Vec3 corners[] = {corner(low, i), corner(low, i + 1), corner(high, i + 1), corner(high, i)};
            const Paint paints[] = {low.Color, low.Color, high.Color, high.Color};
            const int bones[] = {low.Bone, low.Bone, high.Bone, high.Bone};
            const int secondBones[] = {low.SecondBone, low.SecondBone, high.SecondBone, high.SecondBone};
            // Next to a ring without width, faces are triangles.
            if (low.HalfWidth + low.HalfDepth < 1e-4f)
                Face(std::array{corners[0], corners[2], corners[3]}, std::array{paints[0], paints[2], paints[3]},
                     std::array{bones[0], bones[2], bones[3]},
                     std::array{secondBones[0], secondBones[2], secondBones[3]});
            else if (high.HalfWidth + high.HalfDepth < 1e-4f)
                Face(std::array{corners[0], corners[1], corners[2]}, std::array{paints[0], paints[1], paints[2]},
                     std::array{bones[0], bones[1], bones[2]},
                     std::array{secondBones[0], secondBones[1], secondBones[2]});
            else
                Face(corners, paints, bones, secondBones);
        }
    }
    const auto close = [&](const Ring& ring, bool isAbove) {
        std::vector<Vec3> positions;
        // The lower end lists its corners in reverse, so that it faces down.
        for (int i = 0; i < sides; ++i) positions.push_back(corner(ring, isAbove ? i : sides - 1 - i));
        const std::vector<int> bones(size_t(sides), ring.Bone), secondBones(size_t(sides), ring.SecondBone);
        Face(positions, {&ring.Color, 1}, bones, secondBones);
    };
    for (const bool isAbove : {false, true}) {
        const size_t faces = m_Faces.size();
        close(isAbove ? rings.back() : rings.front(), isAbove);
        const bool isLid = !(isAbove ? isClosedAbove : isClosedBelow);
        // Both ends are built, even open ones, so that an open end still hides what is inside. Its
        // triangles stay in the mesh until RemoveHiddenFaces rebuilds it from m_Faces alone. An
        // end without width adds no face; without the check on the count, a side face would be
        // moved instead.
        if (isLid && m_Faces.size() > faces) {
            m_Lids.push_back(m_Faces.back());
            m_Faces.pop_back();
        }
    }
}

// `taper` scales the upper side and `lean` shifts it along z, while the lower side keeps its full
// size. With a taper of 0 the upper side has no area and Face skips it.
void MeshBuilder::Box(Vec3 centre, Vec3 size, Paint above, Paint below, float taper, float lean)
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

void MeshBuilder::Patch(Vec3 centre, float width, float height, Paint paint, float turn)
{
    const float x = width / 2, y = height / 2;
    const Vec3 aside = engine::AngleAxis(turn, engine::Up) * engine::Right;
    Face(std::array{centre - aside * x - engine::Up * y, centre + aside * x - engine::Up * y,
                    centre + aside * x + engine::Up * y, centre - aside * x + engine::Up * y},
         paint);
}

void MeshBuilder::Ball(Vec3 centre, Vec3 radii, int sides, int rings, Paint above, Paint below, float square)
{
    std::vector<Ring> list;
    for (int i = 0; i <= rings; ++i) {
        const float share = float(i) / float(rings), angle = share * engine::Pi;
        // The poles get a width of exactly 0, since the sine of a rounded pi is not quite 0. Loft
        // then makes triangles there and adds no end faces.
        const float width = i == 0 || i == rings ? 0 : std::sin(angle);
        list.push_back({centre.Y - std::cos(angle) * radii.Y, width * radii.X, width * radii.Z,
                        Mix(below, above, share), centre.Z, centre.X});
    }
    Loft(list, sides, square, false, false);
}

void MeshBuilder::Tube(Vec3 from, Vec3 to, float widthFrom, float widthTo, int sides, Paint foot, Paint tip)
{
    const Matrix frame = m_Transform;
    const Vec3 offset = to - from;
    // Loft builds along y, so the transform is turned for a moment to make y run from `from` to
    // `to`. It must be restored afterwards, or later shapes would inherit it.
    m_Transform = frame * Matrix::Of(from, engine::FromToRotation(engine::Up, offset));
    Loft(std::array{Ring{0, widthFrom, widthFrom, foot}, Ring{Length(offset), widthTo, widthTo, tip}}, sides, 0, true,
         widthTo > 0);
    m_Transform = frame;
}

void MeshBuilder::Spike(Vec3 from, Vec3 to, float width, Paint foot, Paint tip, int sides)
{
    Tube(from, to, width, 0, sides, foot, tip);
}

void MeshBuilder::Sheet(std::span<const Vec3> outline, Vec3 thick, Paint front, Paint back)
{
    std::vector<Vec3> ahead(outline.begin(), outline.end());
    Vec3 normal;
    for (size_t i = 0; i < ahead.size(); ++i) normal += Cross(ahead[i], ahead[(i + 1) % ahead.size()]);
    // The front must face away from `thick`, so an outline given the other way round is reversed.
    // The back uses the opposite order, and the edges rely on this order to face outwards.
    if (Dot(normal, thick) > 0) std::reverse(ahead.begin(), ahead.end());
    std::vector<Vec3> behind(ahead.rbegin(), ahead.rend());
    for (Vec3& position : behind) position += thick;
    Face(ahead, front);
    Face(behind, back);
    for (size_t i = 0; i < ahead.size(); ++i) {
        const Vec3 a = ahead[i], b = ahead[(i + 1) % ahead.size()];
        Face(std::array{b, a, a + thick, b + thick}, Mix(front, back, 0.5f));
    }
}

namespace {

// Returns the distance from `from` along `direction` to a triangle. 0: the line misses it.
float DistanceToTriangle(Vec3 from, Vec3 direction, Vec3 a, Vec3 b, Vec3 c)
{
    // Möller-Trumbore test: u and v locate the hit within the triangle, which counts from either
    // side. A line parallel to the triangle or a hit behind the start gives 0, like a miss.
    const Vec3 ab = b - a, ac = c - a, across = Cross(direction, ac);
    const float flat = Dot(ab, across);
    if (std::abs(flat) < 1e-12f) return 0;
    const Vec3 off = from - a, turned = Cross(off, ab);
    const float u = Dot(off, across) / flat, v = Dot(direction, turned) / flat;
    return u < 0 || v < 0 || u + v > 1 ? 0 : std::max(Dot(ac, turned) / flat, 0.f);
}

}

// Keeps a face if, from at least one of its test points, one direction is free of faces of the
// same part. `parts` gives the part for each bone index and must not be negative. Other parts do
// not hide a face, and faces that join two parts always stay.
void MeshBuilder::RemoveHiddenFaces(std::span<const int> parts)
{
    struct Cover {
        Vec3 A, B, C;
        int Part;
    };
    const auto partOf = [&](const std::pair<uint32_t, uint32_t>& face) { // the face's part; -1: it joins two parts
        int part = -2;
        for (uint32_t i = 0; i < face.second; ++i) {
            const engine::MeshVertex& vertex = m_Mesh.Vertices[face.first + i];
            for (size_t k = 0; k < 2; ++k) {
                if (vertex.Weights[k] == 0) continue;
                const int other = parts[vertex.Bones[k]];
                part = part == -2 || part == other ? other : -1;
            }
        }
        return part;
    };
    std::vector<Cover> covers;
    for (const auto* faces : {&m_Faces, &m_Lids}) {
        for (const auto& face : *faces) {
            const auto at = [&](uint32_t i) { return m_Mesh.Vertices[face.first + i].Position; };
            for (uint32_t i = 2; i < face.second; ++i) covers.push_back({at(0), at(i - 1), at(i), partOf(face)});
        }
    }
    std::array<Vec3, 26> directions;
    for (size_t i = 0, n = 0; i < 27; ++i) {
        // The 26 neighbours of a cube's centre give the directions; 13 is the centre itself. The
        // extra 0.03 tilts them slightly, so that they do not run exactly along upright or level
        // faces.
        if (i != 13) directions[n++] = Normalize(Vec3{float(i % 3) - 1, float(i / 3 % 3) - 1, float(i / 9) - 1.03f});
    }
    const auto isSeen = [&](const std::pair<uint32_t, uint32_t>& face) {
        const int part = partOf(face);
        if (part < 0) return true;
        Vec3 middle;
        for (uint32_t i = 0; i < face.second; ++i) middle += m_Mesh.Vertices[face.first + i].Position;
        middle = middle * (1 / float(face.second));
        for (uint32_t i = 0; i <= face.second; ++i) {
            const Vec3 normal = m_Mesh.Vertices[face.first].Normal;
            const Vec3 corner = i == face.second ? middle : m_Mesh.Vertices[face.first + i].Position;
            // Test points lie just inside the corners, plus one in the middle, and 0.0005 above
            // the face, so that the face does not hide itself.
            const Vec3 from = Lerp(middle, corner, 0.94f) + normal * 0.0005f;
            for (const Vec3& direction : directions) {
                if (Dot(direction, normal) < 0.08f) continue;
                const auto isBefore = [&](const Cover& cover) {
                    return cover.Part == part && DistanceToTriangle(from, direction, cover.A, cover.B, cover.C) > 0;
                };
                if (std::none_of(covers.begin(), covers.end(), isBefore)) return true;
            }
        }
        return false;
    };
    engine::MeshData seen{m_Mesh.Name, m_Mesh.Material, {}, {}};
    for (const auto& face : m_Faces) {
        if (!isSeen(face)) continue;
        const auto first = uint32_t(seen.Vertices.size());
        const auto from = m_Mesh.Vertices.begin() + face.first;
        seen.Vertices.insert(seen.Vertices.end(), from, from + face.second);
        // Vertices move to new indices, so triangles are made anew and not copied.
        Fan(seen, first, face.second);
    }
    m_Mesh = std::move(seen);
    m_Faces.clear();
    m_Lids.clear();
}

// Joins equal vertices of faces if the edge between them is nearly flat. This halves the number of vertices.
void MeshBuilder::JoinVertices()
{
    // A cosine, about 35 degrees: edges sharper than this keep separate vertices and look hard.
    constexpr float Blunt = 0.82f;
    engine::MeshData joined{m_Mesh.Name, m_Mesh.Material, {}, {}};
    std::vector<Vec3> first; // for each joined vertex: normal of the first face that has it
    std::map<std::array<int, 3>, std::vector<uint32_t>> near;
    for (const uint32_t index : m_Mesh.Triangles) {
        const engine::MeshVertex& vertex = m_Mesh.Vertices[index];
        // Rounds positions to a grid of 0.25 mm, so that tiny differences in calculation do not
        // keep vertices apart.
        const auto cell = [](float metres) { return int(std::lround(metres * 4000)); };
        auto& candidates = near[{cell(vertex.Position.X), cell(vertex.Position.Y), cell(vertex.Position.Z)}];
        const auto same = std::find_if(candidates.begin(), candidates.end(), [&](uint32_t i) {
            const engine::MeshVertex& other = joined.Vertices[i];
            return other.Color == vertex.Color && other.Bones == vertex.Bones && other.Weights == vertex.Weights &&
                   Dot(first[i], vertex.Normal) > Blunt;
        });
        if (same != candidates.end()) {
            joined.Triangles.push_back(*same);
            // Normals are added up here and made unit length at the end, which smooths the shading
            // across the joined faces.
            joined.Vertices[*same].Normal += vertex.Normal;
            continue;
        }
        candidates.push_back(uint32_t(joined.Vertices.size()));
        joined.Triangles.push_back(candidates.back());
        joined.Vertices.push_back(vertex);
        first.push_back(vertex.Normal);
    }
    for (engine::MeshVertex& vertex : joined.Vertices) vertex.Normal = Normalize(vertex.Normal);
    m_Mesh = std::move(joined);
}

// Call this once, after the last shape: it clears the list of faces, so a second call would leave
// an empty mesh.
void MeshBuilder::Finish(std::span<const int> parts)
{
    RemoveHiddenFaces(parts);
    JoinVertices();
}

}
