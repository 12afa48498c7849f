/*
 * Turns mesh data into compact vertices on the graphics card and derives coarser meshes for the
 * other levels of detail. Meshes::Get creates the Mesh objects of a level at the first request,
 * and their constructor only measures a bounding sphere. Packing and upload wait until GetGeometry
 * or GetCrowdGeometry is called. Both use Load, which returns null once MeshLoads reports that the
 * upload time is used up; the caller then gets an empty geometry, and a later call tries again.
 */
#include "engine/draw/mesh.h"

#include "engine/base/asset_readers.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"

#include <bit>
#include <chrono>
#include <map>

namespace engine {

namespace {
using Type = VertexAttribute::Type;

// The vertex as it is uploaded. Load lists the type and component count of each member by hand, so
// a change here needs the matching change there.
struct DrawnVertex {
    Vec3 Position;
    int8_t Normal[4], Smooth[4];
    uint8_t Color[4];
    Vec2 Uv;
    uint8_t Bones[4], Weights[4];
};
static_assert(sizeof(DrawnVertex) == 40);

int Round(float f) { return int(f < 0 ? f - 0.5f : f + 0.5f); } // faster than std::lround

void PackNormal(Vec3 normal, int8_t* to)
{
    // The factor is 127 because 128 does not fit into int8_t. A component of 0.5 becomes 63.5 and
    // is rounded to 64.
    to[0] = int8_t(Round(normal.X * 127));
    to[1] = int8_t(Round(normal.Y * 127));
    to[2] = int8_t(Round(normal.Z * 127));
    to[3] = 0;
}

// Returns for each vertex the index of the first vertex within half a millimetre.
std::vector<uint32_t> FirstCornerAtEachPosition(const std::vector<MeshVertex>& corners)
{
    struct Cell {
        std::array<int, 3> Position;
        uint32_t First = uint32_t(-1); // index of the first vertex in this cell; −1: the cell is empty
    };
    // A power of two lets a bit mask replace the division: 3 vertices give bit_ceil(7) = 8 cells.
    // More than half of the cells stay empty, so the search below always ends.
    std::vector<Cell> cells(std::bit_ceil(2 * corners.size() + 1)); // a hash table
    std::vector<uint32_t> first(corners.size());
    for (uint32_t i = 0; i < first.size(); ++i) {
        // Vertices match if they round to the same cell of a half-millimetre grid. X = 0.0101 and
        // 0.0102 become 20.2 and 20.4, both cell 20; 0.0103 becomes 20.6, cell 21.
        const Vec3 at = corners[i].Position * 2000;
        const std::array position{Round(at.X), Round(at.Y), Round(at.Z)};
        size_t hash = 0;
        for (const int number : position) hash = (hash ^ uint32_t(number)) * 0x9E3779B97F4A7C15;
        // Uses the upper half of the product, because the low bits of a product depend only on the
        // low bits of its factors.
        size_t cell = hash >> 32 & (cells.size() - 1);
        while (cells[cell].First != uint32_t(-1) && cells[cell].Position != position)
            cell = (cell + 1) & (cells.size() - 1);
        if (cells[cell].First == uint32_t(-1)) cells[cell] = {position, i};
        first[i] = cells[cell].First;
    }
    return first;
}

std::vector<DrawnVertex> Pack(const MeshData& data)
{
    // Vertices at the same position share one normal for the outline, so that it has no gaps at edges.
    const std::vector<uint32_t> first = FirstCornerAtEachPosition(data.Vertices);
    std::vector<Vec3> smooth(first.size());
    // The sum is collected only at the first vertex of each position, so it must be read through
    // `first`. At the corner of a cube, the normals along X, Y and Z add up to {1, 1, 1}, the
    // diagonal.
    for (size_t i = 0; i < first.size(); ++i) smooth[first[i]] += data.Vertices[i].Normal;
    std::vector<DrawnVertex> packed(data.Vertices.size());
    for (size_t i = 0; i < packed.size(); ++i) {
        const MeshVertex& from = data.Vertices[i];
        DrawnVertex& to = packed[i];
        to.Position = from.Position;
        to.Uv = from.Uv;
        PackNormal(Normalize(from.Normal), to.Normal);
        PackNormal(Normalize(smooth[first[i]]), to.Smooth);
        std::copy(from.Color.begin(), from.Color.end(), to.Color);
        std::copy(from.Bones.begin(), from.Bones.end(), to.Bones);
        std::copy(from.Weights.begin(), from.Weights.end(), to.Weights);
    }
    return packed;
}
}

Mesh::Mesh(std::shared_ptr<const MeshData> data) : m_Data(std::move(data))
{
    if (m_Data->Vertices.empty()) return;
    Vec3 low = m_Data->Vertices.front().Position, high = low;
    for (const MeshVertex& vertex : m_Data->Vertices) {
        const Vec3 p = vertex.Position;
        low = {std::min(low.X, p.X), std::min(low.Y, p.Y), std::min(low.Z, p.Z)};
        high = {std::max(high.X, p.X), std::max(high.Y, p.Y), std::max(high.Z, p.Z)};
    }
    m_Centre = (low + high) / 2;
    // Needs a second pass, because the centre is known only after all vertices have been measured.
    for (const MeshVertex& vertex : m_Data->Vertices)
        m_Radius = std::max(m_Radius, Distance(vertex.Position, m_Centre));
}

std::shared_ptr<Mesh> Mesh::Make(std::span<const Vec3> points, std::span<const uint32_t> triangles, Color color)
{
    auto data = std::make_shared<MeshData>();
    const auto byte = [](float f) { return uint8_t(std::lround(Clamp01(f) * 255)); };
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        if (std::max({triangles[i], triangles[i + 1], triangles[i + 2]}) >= points.size())
            Fail("a triangle of a mesh uses a point that does not exist: the mesh has {0} points", points.size());
        const Vec3 a = points[triangles[i]], b = points[triangles[i + 1]], c = points[triangles[i + 2]];
        const Vec3 normal = Normalize(Cross(b - a, c - a));
        for (const Vec3 position : {a, b, c}) {
            data->Triangles.push_back(uint32_t(data->Vertices.size()));
            // Each triangle gets its own three vertices, so its normal is not shared and it looks
            // flat. The fourth colour byte is 0 whatever the alpha of `color`; SimplifiedMesh may
            // move only such vertices.
            data->Vertices.push_back({position, normal, {byte(color.R), byte(color.G), byte(color.B), 0}});
        }
    }
    return std::make_shared<Mesh>(std::move(data));
}

namespace {
// Spreads the upload of new meshes over several frames, so that no frame takes too long.
struct MeshLoads {
    // Maximum time for uploads per frame. Further meshes stay invisible until the next frame.
    static constexpr std::chrono::milliseconds MaxPerFrame{2};
    int64_t Frame = -1;
    std::chrono::steady_clock::duration Spent{};
    Geometry Nothing{int(sizeof(DrawnVertex)), {}};

    bool IsOver()
    {
        if (std::exchange(Frame, The<Clock>().FrameCount()) != Frame) Spent = {};
        // Without AssetReaders there is no limit. The time is checked before an upload, not during
        // it: after 1.9 ms, a mesh that takes 5 ms is still uploaded completely.
        return Has<AssetReaders>() && Spent > MaxPerFrame;
    }
};
}

std::unique_ptr<Geometry> Mesh::Load() const
{
    if (The<MeshLoads>().IsOver()) return nullptr;
    const auto begin = std::chrono::steady_clock::now();
    auto geometry = std::make_unique<Geometry>(int(sizeof(DrawnVertex)),
                                               std::initializer_list<VertexAttribute>{
                                                   {0, 3, Type::Float, offsetof(DrawnVertex, Position)},
                                                   {1, 3, Type::SignedUnitByte, offsetof(DrawnVertex, Normal)},
                                                   {2, 3, Type::SignedUnitByte, offsetof(DrawnVertex, Smooth)},
                                                   {3, 4, Type::UnitByte, offsetof(DrawnVertex, Color)},
                                                   {4, 2, Type::Float, offsetof(DrawnVertex, Uv)},
                                                   {5, 4, Type::Byte, offsetof(DrawnVertex, Bones)},
                                                   {6, 4, Type::UnitByte, offsetof(DrawnVertex, Weights)},
                                               });
    const std::vector<DrawnVertex> corners = Pack(*m_Data);
    geometry->SetVertices(corners.data(), int(corners.size()));
    geometry->SetIndices(m_Data->Triangles);
    The<MeshLoads>().Spent += std::chrono::steady_clock::now() - begin;
    return geometry;
}

Geometry& Mesh::GetGeometry() const
{
    // A null result is not stored as a failure: the pointer stays empty and the next call tries
    // again.
    if (!m_Geometry) m_Geometry = Load();
    return m_Geometry ? *m_Geometry : The<MeshLoads>().Nothing;
}

Geometry& Mesh::GetCrowdGeometry() const
{
    // Crowds need a geometry of their own, because the instance attributes are added to it. Their
    // numbers continue after 0–6 from Load. They read five rows of four floats, so the first 80
    // bytes of CrowdInstance must keep this layout.
    if (!m_CrowdGeometry && (m_CrowdGeometry = Load()))
        m_CrowdGeometry->AddInstances(int(sizeof(CrowdInstance)), {{7, 4, Type::Float, 0},
                                                                   {8, 4, Type::Float, 16},
                                                                   {9, 4, Type::Float, 32},
                                                                   {10, 4, Type::Float, 48},
                                                                   {11, 4, Type::Float, 64}});
    return m_CrowdGeometry ? *m_CrowdGeometry : The<MeshLoads>().Nothing;
}

MeshData SimplifiedMesh(const MeshData& mesh, float size)
{
    // Vertices of different bones are never merged: an arm would stick to the body that it touches in the rest pose.
    std::map<std::array<int, 4>, Vec3> positions;
    const auto positionOf = [&](const MeshVertex& vertex) {
        if (vertex.Color[3] > 0) return vertex.Position;
        // Rounds to the nearest multiple of `size`, which must not be 0. With 0.05, a coordinate
        // of 0.07 falls into cell 1 and 0.08 into cell 2.
        const auto cell = [size](float f) { return int(std::floor(f / size + 0.5f)); };
        const std::array key{cell(vertex.Position.X), cell(vertex.Position.Y), cell(vertex.Position.Z),
                             int(vertex.Bones[0])};
        // `emplace` keeps an existing entry, so the first vertex in a cell sets the position for
        // all later ones; nothing is averaged.
        return positions.emplace(key, vertex.Position).first->second;
    };
    MeshData coarse = mesh;
    coarse.Vertices.clear();
    coarse.Triangles.clear();
    std::vector<uint32_t> numbers(mesh.Vertices.size(), uint32_t(-1));
    for (size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3) {
        const auto corner = [&](size_t k) -> const MeshVertex& { return mesh.Vertices[mesh.Triangles[i + k]]; };
        const Vec3 a = positionOf(corner(0)), b = positionOf(corner(1)), c = positionOf(corner(2));
        // A triangle with two corners at one position has no area. Exact comparison works, because
        // merged corners copy the same map entry.
        if (a == b || b == c || c == a) continue;
        for (size_t k = 0; k < 3; ++k) {
            uint32_t& number = numbers[mesh.Triangles[i + k]];
            if (number == uint32_t(-1)) {
                number = uint32_t(coarse.Vertices.size());
                // Vertices are copied at their first use, so those whose triangles have all
                // vanished are left out. Only the position changes; normal, texture coordinates
                // and weights stay their own.
                coarse.Vertices.push_back(corner(k));
                coarse.Vertices.back().Position = positionOf(corner(k));
            }
            coarse.Triangles.push_back(number);
        }
    }
    return coarse;
}

std::span<const MeshRef> Meshes::Get(const Asset<ModelData>& model, int level)
{
    if (!model) return {};
    ModelMeshes& made = m_ByModel[model.Get()];
    // The map is keyed by the model's address. Holding the asset keeps that address from being
    // reused for another model.
    made.Model = model;
    auto& parts = made.Parts[level];
    if (!parts.empty()) return parts;
    static constexpr float sizes[LevelCount]{0, 0.05f, 0.13f};
    for (const MeshData& data : model->Meshes) {
        // The shared pointer keeps the whole model alive as long as its mesh.
        const auto owner = std::make_shared<Asset<ModelData>>(model);
        const std::shared_ptr<const MeshData> whole(owner, &data);
        parts.push_back(std::make_shared<Mesh>(
            level == 0 ? whole : std::make_shared<const MeshData>(SimplifiedMesh(data, sizes[level]))));
    }
    return parts;
}

const MeshRef& Meshes::Quad()
{
    if (!m_Quad) {
        // This order makes the normal point up: the edges {0, 0, 1} and {1, 0, 1} of the first
        // triangle have the cross product {0, 1, 0}.
        const Vec3 points[] = {{-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f}};
        const uint32_t triangles[] = {0, 1, 2, 0, 2, 3};
        m_Quad = Mesh::Make(points, triangles);
    }
    return m_Quad;
}

}
