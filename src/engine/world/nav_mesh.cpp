/*
 * Turns ground triangles and outlines into the bytes of a single Detour tile, and opens and
 * searches such tiles. Baking runs the Recast stages in a fixed order: heights, filters, marked
 * areas, regions, outlines, polygons. Build then packs the result. With links it packs twice,
 * because the link ends are first moved onto the mesh that was packed without them. Read compares
 * stored bytes with their header, OpenNavMesh copies them into a mesh that Detour may change, and
 * NavMeshQuery searches that copy.
 */
#include "engine/world/nav_mesh.h"

#include "engine/base/text.h"
#include "engine/world/nav_mesh_inner.h"

#include <DetourNavMeshBuilder.h>
#include <Recast.h>

#include <cstring>

namespace engine {

namespace {

// Metres. The agent sizes below are whole multiples of these cells: the height is 18 cells and the
// step 3.
constexpr float Cell = 0.2f, CellHeight = 0.1f;
constexpr float AgentHeight = 1.8f, AgentStep = 0.3f, Slope = 40;
constexpr int AreaCount = PlainGround - 1; // area ids for obstacles are 1 to AreaCount; 0 means not walkable
// Recast gives walkable triangles RC_WALKABLE_AREA, so ground that no obstacle marks keeps this
// id. Crowd::Close relies on that to leave such ground open.
static_assert(PlainGround == RC_WALKABLE_AREA);

using Field = LibraryPtr<rcHeightfield, rcFreeHeightField>;
using Compact = LibraryPtr<rcCompactHeightfield, rcFreeCompactHeightfield>;
using Contours = LibraryPtr<rcContourSet, rcFreeContourSet>;
using Polygons = LibraryPtr<rcPolyMesh, rcFreePolyMesh>;
using Details = LibraryPtr<rcPolyMeshDetail, rcFreePolyMeshDetail>;

void Check(bool hasSucceeded, const char* stage)
{
    if (!hasSucceeded) Fail("the walkable mesh cannot be baked: {0}", stage);
}

// Returns the corners as x, y, z for Recast, counter-clockwise in x and z.
std::vector<float> Corners(NavMeshSource::Outline outline)
{
    // Twice the signed area. The corners (0,0), (1,0), (1,1) give 1 and stay as they are; in
    // reverse order they give -1 and are turned round.
    float area = 0;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec2 a = outline[i], b = outline[(i + 1) % outline.size()];
        area += a.X * b.Y - b.X * a.Y;
    }
    // rcOffsetPoly moves the edges to one side of their direction. With the other winding, Widened
    // would shrink the outline.
    if (area < 0) std::reverse(outline.begin(), outline.end());
    std::vector<float> corners;
    for (const Vec2 corner : outline) corners.insert(corners.end(), {corner.X, 0, corner.Y});
    return corners;
}

// Changes the area id from one metre below the mesh up to the height `upTo`. Recast skips cells
// that are already unwalkable, so marking an obstacle cannot open a blocked area again.
void Mark(rcContext& context, const std::vector<float>& corners, int area, float upTo, rcCompactHeightfield& compact)
{
    rcMarkConvexPolyArea(&context, corners.data(), int(corners.size() / 3), compact.bmin[1] - 1, upTo,
                         (unsigned char)(area), compact);
}

std::vector<float> Widened(const std::vector<float>& corners, float by)
{
    // A sharp corner can be cut into two, so there is room for twice the corners and four more.
    // Four corners are 12 floats and get 36, which is room for 12 corners.
    std::vector<float> wide(corners.size() * 2 + 12);
    const int count = rcOffsetPoly(corners.data(), int(corners.size() / 3), by, wide.data(), int(wide.size() / 3));
    Check(count > 0, "an obstacle is not convex");
    wide.resize(size_t(count) * 3);
    return wide;
}

// Packs the polygons and links into one tile. It leaves both meshes unchanged, so it can run again
// with other links. The vectors must live until dtCreateNavMeshData has copied their contents.
std::string Build(const rcPolyMesh& polygons, const rcPolyMeshDetail& details,
                  std::span<const NavMeshSource::Link> links)
{
    std::vector<float> ends, radii;
    std::vector<unsigned short> flags;
    std::vector<unsigned char> areas, ways;
    std::vector<unsigned> ids;
    for (const auto& link : links) {
        ends.insert(ends.end(), {link.From.X, link.From.Y, link.From.Z, link.To.X, link.To.Y, link.To.Z});
        radii.push_back(AgentRadius);
        flags.push_back(NavMeshFlags::Open);
        areas.push_back(RC_WALKABLE_AREA);
        ways.push_back(link.IsBothWays ? DT_OFFMESH_CON_BIDIR : 0);
        ids.push_back(unsigned(ids.size()) + 1);
    }
    dtNavMeshCreateParams params{};
    // These vertices are whole cell numbers counted from bmin, so `cs`, `ch` and the bounds must
    // be those of the bake.
    params.verts = polygons.verts;
    params.vertCount = polygons.nverts;
    params.polys = polygons.polys;
    params.polyCount = polygons.npolys;
    params.nvp = polygons.nvp;
    params.polyFlags = polygons.flags;
    params.polyAreas = polygons.areas;
    params.detailMeshes = details.meshes;
    params.detailVerts = details.verts;
    params.detailVertsCount = details.nverts;
    params.detailTris = details.tris;
    params.detailTriCount = details.ntris;
    params.offMeshConVerts = ends.data();
    params.offMeshConRad = radii.data();
    params.offMeshConFlags = flags.data();
    params.offMeshConAreas = areas.data();
    params.offMeshConDir = ways.data();
    params.offMeshConUserID = ids.data();
    params.offMeshConCount = int(links.size());
    params.walkableHeight = AgentHeight;
    params.walkableRadius = AgentRadius;
    params.walkableClimb = AgentStep;
    std::copy_n(polygons.bmin, 3, params.bmin);
    std::copy_n(polygons.bmax, 3, params.bmax);
    params.cs = Cell;
    params.ch = CellHeight;
    params.buildBvTree = true;
    unsigned char* data = nullptr;
    int size = 0;
    Check(dtCreateNavMeshData(&params, &data, &size), "nothing is walkable");
    // The library allocated the data, so it is copied into the string and then released with
    // dtFree.
    std::string bytes(reinterpret_cast<const char*>(data), size_t(size));
    dtFree(data);
    return bytes;
}

}

std::string BakeNavMesh(const NavMeshSource& source)
{
    Check(!source.Ground.empty() && source.Ground.size() % 3 == 0, "there is no ground");
    rcContext context(false);
    std::vector<float> points;
    std::vector<int> triangles;
    for (size_t i = 0; i < source.Ground.size(); i += 3) {
        const Vec3 a = source.Ground[i];
        Vec3 b = source.Ground[i + 1], c = source.Ground[i + 2];
        // Turns triangles that face down. Otherwise the slope test would treat them as unwalkable.
        // With a = (0,0,0), b = (1,0,0), c = (0,0,1) the Y of the cross product is -1, so b and c
        // change places.
        if (Cross(b - a, c - a).Y < 0) std::swap(b, c);
        for (const Vec3 p : {a, b, c}) {
            triangles.push_back(int(points.size() / 3));
            points.insert(points.end(), {p.X, p.Y, p.Z});
        }
    }
    const int pointCount = int(points.size() / 3), triangleCount = int(triangles.size() / 3);
    float low[3], high[3];
    rcCalcBounds(points.data(), pointCount, low, high);
    // The lower bound must be a multiple of the cell height. Otherwise flat ground gets a wrong height.
    low[1] = std::floor(low[1] / CellHeight) * CellHeight;
    high[1] += AgentHeight;

    int width = 0, depth = 0;
    rcCalcGridSize(low, high, Cell, &width, &depth);
    // 8192 cells of 0.2 m limit each side to about 1638 m.
    Check(width > 0 && depth > 0 && width <= 8192 && depth <= 8192, "the ground is too small or too wide");
    // Adding a half rounds to the nearest cell, so a quotient just below 3 does not become 2.
    const int step = int(AgentStep / CellHeight + 0.5f), tall = int(AgentHeight / CellHeight + 0.5f);
    const Field field(rcAllocHeightfield());
    Check(rcCreateHeightfield(&context, *field, width, depth, low, high, Cell, CellHeight), "heights");
    // rcMarkWalkableTriangles writes only the walkable entries, so steep triangles keep this
    // initial value.
    std::vector<unsigned char> areas(size_t(triangleCount), RC_NULL_AREA);
    rcMarkWalkableTriangles(&context, Slope, points.data(), pointCount, triangles.data(), triangleCount,
                            areas.data());
    Check(rcRasterizeTriangles(&context, points.data(), pointCount, triangles.data(), areas.data(), triangleCount,
                               *field, step),
          "triangles");
    // This filter makes low steps walkable again, which could undo the work of the ledge filter.
    // So it must run first.
    rcFilterLowHangingWalkableObstacles(&context, step, *field);
    rcFilterLedgeSpans(&context, tall, step, *field);
    rcFilterWalkableLowHeightSpans(&context, tall, *field);

    const Compact compact(rcAllocCompactHeightfield());
    Check(rcBuildCompactHeightfield(&context, tall, step, *field, *compact), "spans");
    // Blocked areas end at this height in metres above zero, so that roofs above them stay walkable.
    constexpr float Height = 0.6f;
    for (const auto& outline : source.Blocked) Mark(context, Corners(outline), RC_NULL_AREA, Height, *compact);
    // Moves the edge inwards by 0.4 / 0.2 = 2 cells. This comes after the blocked areas, so that
    // agents also keep their radius away from those, and before the obstacles, which are widened
    // instead.
    Check(rcErodeWalkableArea(&context, int(std::ceil(AgentRadius / Cell)), *compact), "the edge");
    for (size_t i = 0; i < source.Obstacles.size(); ++i) {
        // Regions do not cross area ids, so polygons end at the obstacle's edge and can be closed
        // separately. Obstacle 0 gets id 1, obstacle 61 gets 62, and obstacle 62 gets 1 again. An
        // id therefore does not identify an obstacle.
        Mark(context, Widened(Corners(source.Obstacles[i]), AgentRadius), int(i % AreaCount) + 1, Height, *compact);
    }
    Check(rcBuildDistanceField(&context, *compact), "distances");
    // The sizes are in cells of 0.04 m²: isolated regions below 64 cells (2.56 m²) are dropped,
    // and those below 400 (16 m²) are merged with a neighbour where possible.
    Check(rcBuildRegions(&context, *compact, 0, 64, 400), "regions");

    const Contours contours(rcAllocContourSet());
    // Outlines may deviate by 1.3 cells (0.26 m), and long edges are split at 60 cells (12 m).
    Check(rcBuildContours(&context, *compact, 1.3f, int(12 / Cell), *contours), "outlines");
    const Polygons polygons(rcAllocPolyMesh());
    Check(rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *polygons), "polygons");
    Check(polygons->npolys > 0, "nothing is walkable");
    const Details details(rcAllocPolyMeshDetail());
    Check(rcBuildPolyMeshDetail(&context, *polygons, *compact, Cell * 6, CellHeight, *details), "details");
    // A polygon without flags would be rejected by the query filters.
    for (int i = 0; i < polygons->npolys; ++i) polygons->flags[i] = NavMeshFlags::Open;

    // Recast places the ground one cell too high, and the detail mesh two cells too high.
    polygons->bmin[1] -= CellHeight;
    // The detail vertices are in metres and not relative to bmin, so they are moved one by one.
    for (int i = 0; i < details->nverts; ++i) details->verts[i * 3 + 1] -= CellHeight * 2;

    std::string bytes = Build(*polygons, *details, {});
    if (source.Links.empty()) return bytes;
    NavMesh plain;
    plain.Bytes = std::move(bytes);
    const NavMeshQuery probe(plain);
    std::vector<NavMeshSource::Link> links = source.Links;
    for (auto& link : links) {
        for (Vec3* end : {&link.From, &link.To}) {
            // Detour connects a link only to ground close to its ends, so ends up to 1 m away are
            // moved onto the mesh.
            const auto position = probe.Nearest(*end, 1);
            if (!position) Fail("a link ends at {0}, {1}, {2}, which is not walkable", end->X, end->Y, end->Z);
            *end = *position;
        }
    }
    return Build(*polygons, *details, links);
}

std::shared_ptr<NavMesh> NavMesh::Read(const std::string& name, std::string_view bytes)
{
    // Detour does not check the sizes in the header, so compare them with the length of the file.
    dtMeshHeader head{};
    // Detour pads each section to a multiple of 4 bytes; 5 bytes would take 8.
    size_t size = (sizeof head + 3) & ~size_t(3);
    // If the bytes are too short for a header, `head` stays zero and the test of `magic` below
    // fails.
    if (bytes.size() >= size) {
        std::memcpy(&head, bytes.data(), sizeof head);
        // The cast makes a count of -1 a huge number instead of letting it reduce the sum.
        const auto add = [&](int count, size_t each) { size += (size_t(unsigned(count)) * each + 3) & ~size_t(3); };
        add(head.vertCount, sizeof(float) * 3);
        add(head.polyCount, sizeof(dtPoly));
        add(head.maxLinkCount, sizeof(dtLink));
        add(head.detailMeshCount, sizeof(dtPolyDetail));
        add(head.detailVertCount, sizeof(float) * 3);
        add(head.detailTriCount, 4);
        add(head.bvNodeCount, sizeof(dtBVNode));
        add(head.offMeshConCount, sizeof(dtOffMeshConnection));
    }
    if (head.magic != DT_NAVMESH_MAGIC || head.version != DT_NAVMESH_VERSION || size != bytes.size())
        Fail("{0} is not a walkable mesh", name);
    auto mesh = std::make_shared<NavMesh>();
    mesh->Bytes = bytes;
    return mesh;
}

// Gives Detour its own copy, because it writes links and flags into the data. So one NavMesh can
// be opened several times and keeps its bytes.
DetourMesh OpenNavMesh(const NavMesh& mesh)
{
    auto* data = static_cast<unsigned char*>(dtAlloc(mesh.Bytes.size(), DT_ALLOC_PERM));
    std::memcpy(data, mesh.Bytes.data(), mesh.Bytes.size());
    DetourMesh opened(dtAllocNavMesh());
    if (dtStatusFailed(opened->init(data, int(mesh.Bytes.size()), DT_TILE_FREE_DATA))) {
        // The mesh takes ownership only if `init` succeeds, so the copy is still released here.
        dtFree(data);
        Fail("the walkable mesh cannot be opened");
    }
    return opened;
}

std::optional<std::pair<dtPolyRef, Vec3>> NearestOn(const dtNavMeshQuery& query, const dtQueryFilter& filter,
                                                    Vec3 point, float distance, float height)
{
    const float half[3]{distance, height, distance};
    dtPolyRef polygon = 0;
    Vec3 position;
    if (dtStatusFailed(query.findNearestPoly(&point.X, half, &filter, &polygon, &position.X)) || !polygon) return {};
    // Detour searches a box, whose corners lie farther away than `distance`. With a distance of 1,
    // a point at (0.9, 0.9) is 1.27 m away and is rejected.
    if (Distance(position.Horizontal(), point.Horizontal()) > distance + 1e-3f) return {};
    return std::pair{polygon, position};
}

// Query points into Mesh. Members are destroyed in reverse order, so Query must stay declared
// after Mesh.
struct NavMeshQuery::Inner {
    DetourMesh Mesh;
    DetourQuery Query{dtAllocNavMeshQuery()};
    dtQueryFilter Filter;
};

NavMeshQuery::NavMeshQuery(const NavMesh& mesh) : m_Inner(new Inner{OpenNavMesh(mesh)})
{
    // The number of nodes limits how far a search can spread before it ends with a partial path.
    Check(dtStatusSucceed(m_Inner->Query->init(m_Inner->Mesh.get(), 4096)), "search");
}

// Defined here because unique_ptr needs the complete type Inner to delete it.
NavMeshQuery::~NavMeshQuery() = default;

std::optional<Vec3> NavMeshQuery::Nearest(Vec3 point, float distance) const
{
    const auto found = NearestOn(*m_Inner->Query, m_Inner->Filter, point, distance, distance);
    return found ? std::optional(found->second) : std::nullopt;
}

bool NavMeshQuery::HasPath(Vec3 from, Vec3 to) const
{
    const auto start = NearestOn(*m_Inner->Query, m_Inner->Filter, from, 0.5f, 2);
    const auto end = NearestOn(*m_Inner->Query, m_Inner->Filter, to, 0.5f, 2);
    if (!start || !end) return false;
    std::vector<dtPolyRef> path(2048);
    int count = 0;
    m_Inner->Query->findPath(start->first, end->first, &start->second.X, &end->second.X, &m_Inner->Filter,
                             path.data(), &count, int(path.size()));
    // If the goal cannot be reached, findPath returns a path to the closest polygon it found. So
    // the last polygon must be compared with the goal. A path of more than 2048 polygons is cut
    // off and also gives false.
    return count > 0 && path[size_t(count) - 1] == end->first;
}

}
