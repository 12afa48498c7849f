/*
 * Turns placed pieces of scenery into meshes, colliders, walkable ground and lamps, and reads the
 * layout files that place them. LayoutFile fills a tree of nodes and passes the `build` entries to
 * Scenery::Add, which records ground, walls and lamps at once but leaves the drawing for later.
 * The pieces are drawn together at the first call of SplitTallPieces or MakeModel, so they must be
 * added before either. SplitTallPieces cuts upper parts out of the drawn meshes and MakeModel
 * joins what is left, so the split has to come first.
 */
#include "pack/scenery.h"

#include "engine/base/text.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

namespace pack {

using namespace engine;

// Places a piece at `at`, whose Y is the scene's Z, turned by `turn` degrees around the vertical
// axis.
void Scenery::Add(const Piece& piece, Vec2 at, float turn)
{
    // Keeps only a pointer, so the piece must live longer than this object.
    m_Pieces.push_back({&piece, at, turn});
    const Matrix transform = Matrix::Of({at.X, 0, at.Y}, Euler(0, turn, 0));
    // A half size of 0 means that the piece brings no ground of its own.
    if (piece.GroundHalfSize.X > 0) {
        const Vec2 g = piece.GroundHalfSize;
        const float up = piece.GroundHeight;
        const Vec3 a = transform.TransformPoint({-g.X, up, -g.Y}), b = transform.TransformPoint({-g.X, up, g.Y});
        const Vec3 c = transform.TransformPoint({g.X, up, g.Y}), d = transform.TransformPoint({g.X, up, -g.Y});
        // Two triangles that share the diagonal from a to c cover the rectangle.
        NavMesh.Ground.insert(NavMesh.Ground.end(), {a, b, c, a, c, d});
    }
    // A lamp position of (0, 0, 0) stands for no lamp, so a lamp can't be exactly at the origin of
    // its piece.
    if (piece.LampPosition != Vec3()) m_Lamps.push_back({transform.TransformPoint(piece.LampPosition), piece.IsNeon});
    for (const auto& [low, high, height] : piece.Blocks) {
        NavMeshSource::Outline outline;
        // The corners go around the rectangle in order. Low, high and then the other two would
        // give an outline that crosses itself.
        for (const Vec2 corner : {low, Vec2{low.X, high.Y}, high, Vec2{high.X, low.Y}}) {
            const Vec3 point = transform.TransformPoint({corner.X, 0, corner.Y});
            outline.push_back({point.X, point.Z});
        }
        NavMesh.Blocked.push_back(outline);
        // A block from (-2, -1) to (2, 3) with height 4 has the middle (0, 1) and the size (4, 4).
        // Its collider is then 4 m along each axis, with its centre at (0, 2, 1) in the space of
        // the piece, so that it stands on the ground.
        const Vec2 middle = (low + high) * 0.5f, size = high - low;
        Node& wall = m_Walls.emplace_back();
        wall.Name = piece.Name;
        wall.Position = transform.TransformPoint({middle.X, height / 2, middle.Y});
        wall.Rotation = {0, turn, 0};
        wall.Components.push_back({"BoxCollider", FieldsJson({{"size", ListJson({size.X, height, size.Y})}})});
    }
}

// Returns all streets that can cross a piece. For a street, these are only the streets at a right angle to it.
std::vector<Shape::Area> Scenery::FindCrossingStreets(const PlacedPiece& piece) const
{
    const auto isStreet = [](const PlacedPiece& placed) { return placed.Piece->Name == std::string_view("street"); };
    std::vector<Shape::Area> streets;
    for (const PlacedPiece& placed : m_Pieces) {
        // The sine is above 0.5 for angles between 30° and 150°, in either direction. A street
        // turned by 90° gives 1 and counts as across; one turned by 180° gives 0 and does not. A
        // street compared with itself also gives 0, so it never crosses itself.
        const bool isAcross = std::abs(std::sin(Radians(placed.Rotation - piece.Rotation))) > 0.5f;
        if (!isStreet(placed) || (isStreet(piece) && !isAcross)) continue;
        const Matrix transform = Matrix::Of({placed.Position.X, 0, placed.Position.Y}, Euler(0, placed.Rotation, 0));
        // The inverse takes points of the scene into the street's own space, where its half size
        // applies without any turn.
        streets.push_back({transform.Inverse(), placed.Piece->GroundHalfSize});
    }
    return streets;
}

// Draws each placed piece into its own mesh, in the space of the scene. Does nothing once the
// pieces are drawn.
void Scenery::DrawPieces()
{
    // Counts only the pieces with ground: the first is lifted by 0, the third by 0.0008 m. Even a
    // hundredth piece is raised by less than 4 cm.
    int grounds = 0;
    for (PlacedPiece& placed : m_Pieces) {
        // The mesh name doubles as the mark for a drawn piece. LowerOrUpperPart copies the name,
        // so the mark survives SplitTallPieces and a later MakeModel does not draw the tall parts
        // again.
        if (!placed.Mesh.Name.empty()) return; // the piece is already drawn
        placed.Mesh.Name = placed.Mesh.Material = "Scenery";
        // Counts in quarters: 2.5 becomes 10. The step through int is needed for negative
        // positions, as converting a negative float directly to an unsigned type is undefined.
        const auto number = [](float value) { return uint32_t(int(value * 4)); };
        // The seed comes from the place and turn alone, so the same layout gives the same model,
        // and moving one piece does not change the random details of the others.
        Dice dice(number(placed.Position.X) * 73856093u ^ number(placed.Position.Y) * 19349663u ^
                  number(placed.Rotation));
        // Flat pieces that overlap need different heights, or they flicker.
        const float lift = placed.Piece->GroundHalfSize.X > 0 ? 0.0004f * float(grounds++) : 0;
        const std::vector<Shape::Area> streets = FindCrossingStreets(placed);
        Shape shape(placed.Mesh);
        shape.SetBaseTransform({placed.Position.X, lift, placed.Position.Y}, placed.Rotation);
        shape.SetStreets(streets);
        placed.Piece->Draw(shape, dice);
    }
}

ModelData Scenery::MakeModel()
{
    DrawPieces();
    // One mesh for each square of 15 m, so that the game need not draw those out of sight.
    std::map<std::array<int, 2>, MeshData> meshes;
    for (const PlacedPiece& placed : m_Pieces) {
        // A piece goes as a whole into the square of its position, even if it extends beyond it.
        // Rounding down matters below 0: -3 / 15 gives square -1, where a plain cast would give 0
        // and join two squares into one.
        MeshData& mesh = meshes[{int(std::floor(placed.Position.X / 15)), int(std::floor(placed.Position.Y / 15))}];
        mesh.Name = placed.Mesh.Name;
        mesh.Material = placed.Mesh.Material;
        // Indexes count from the start of a mesh, so those of an appended piece must be shifted.
        // If the square already has 100 vertices, corner 3 of the piece becomes 103. This must be
        // read before the vertices are added.
        const auto first = uint32_t(mesh.Vertices.size());
        mesh.Vertices.insert(mesh.Vertices.end(), placed.Mesh.Vertices.begin(), placed.Mesh.Vertices.end());
        for (const uint32_t corner : placed.Mesh.Triangles) mesh.Triangles.push_back(first + corner);
    }
    ModelData model;
    for (auto& [cell, mesh] : meshes) model.Meshes.push_back(std::move(mesh));
    return model;
}

namespace {

struct Extent {
    // Starts inside out, so that the first vertex sets both ends. A mesh without vertices keeps
    // these values, and its Max.Y then fails the height test in CanHideFigure.
    Vec3 Min{1e9f, 1e9f, 1e9f}, Max{-1e9f, -1e9f, -1e9f};

    explicit Extent(const MeshData& mesh)
    {
        for (const MeshVertex& vertex : mesh.Vertices) {
            const Vec3 p = vertex.Position;
            Min = {std::min(Min.X, p.X), std::min(Min.Y, p.Y), std::min(Min.Z, p.Z)};
            Max = {std::max(Max.X, p.X), std::max(Max.Y, p.Y), std::max(Max.Z, p.Z)};
        }
    }
};

// Returns whether a piece can hide a whole figure. The battle camera looks down at 52° and can be on any side, so
// figures are checked on all four sides of the piece.
bool CanHideFigure(const Extent& piece, const std::function<bool(Vec3)>& isWalkable)
{
    constexpr float Step = 0.5f, Figure = 1.8f;
    // Also keeps the reach below positive, as a piece lower than the figure would give a negative
    // one.
    if (piece.Max.Y < 2) return false;
    // How far behind the piece a figure can stand and still be hidden up to its head. A piece 5 m
    // high gives (5 - 1.8) / tan 52°, about 2.5 m.
    const float reach = (piece.Max.Y - Figure) / std::tan(Radians(52.f));
    // Tests a grid of points at height 0, 0.5 m apart, and stops at the first walkable one.
    const auto isAny = [&](Vec2 low, Vec2 high) {
        for (float x = low.X; x <= high.X; x += Step) {
            for (float z = low.Y; z <= high.Y; z += Step) {
                if (isWalkable({x, 0, z})) return true;
            }
        }
        return false;
    };
    const Vec3 low = piece.Min, high = piece.Max;
    // Two strips form a cross: one extends the piece along Z and the other along X. The corners
    // outside both strips are not tested.
    return isAny({low.X, low.Z - reach}, {high.X, high.Z + reach}) ||
           isAny({low.X - reach, low.Z}, {high.X + reach, high.Z});
}

// Returns the triangles of a mesh that are completely below 0.5 m if `isFoot`, otherwise all others.
MeshData LowerOrUpperPart(const MeshData& mesh, bool isFoot)
{
    MeshData part;
    part.Name = mesh.Name;
    part.Material = mesh.Material;
    std::map<uint32_t, uint32_t> newIndexes; // new index of each vertex, by its old index
    // A triangle that reaches 0.5 m with any corner counts as upper. The two calls with `isFoot`
    // true and false therefore share out the triangles with none lost and none doubled.
    for (size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3) {
        const auto triangle = std::span(mesh.Triangles).subspan(i, 3);
        const bool isLow = std::all_of(triangle.begin(), triangle.end(),
                                       [&](uint32_t corner) { return mesh.Vertices[corner].Position.Y < 0.5f; });
        if (isLow != isFoot) continue;
        for (const uint32_t corner : triangle) {
            // Gives a vertex its new index when it is first met and returns that index afterwards.
            // Old corners 7, 9, 4 and then 9, 4, 8 become 0, 1, 2 and 1, 2, 3, so that shared
            // vertices stay shared and unused ones are left out.
            const auto [entry, isNew] = newIndexes.try_emplace(corner, uint32_t(part.Vertices.size()));
            if (isNew) part.Vertices.push_back(mesh.Vertices[corner]);
            part.Triangles.push_back(entry->second);
        }
    }
    return part;
}

// Draws low bases, so that players see what blocks their way while the piece itself is transparent.
void DrawFootprint(Shape& shape, const Piece& piece)
{
    // Metres. Edge: distance from the base's edge to the edge of the piece, so that an opaque piece hides its base.
    // Rim: width of the raised border of the base.
    constexpr float Edge = 0.08f, Rim = 0.12f;
    for (const Block& block : piece.Blocks) {
        const Vec2 low = block.Min + Vec2{Edge, Edge}, high = block.Max - Vec2{Edge, Edge};
        // Both sides must be short to skip the base. A block of 1.1 by 1.1 m shrinks to 0.94 m
        // each way and gets none, but a wall of 4 by 0.3 m keeps its base because of its length.
        if (high.X - low.X < 1 && high.Y - low.Y < 1) continue; // no base for thin pieces such as trunks and posts
        shape.Box({low.X, 0, low.Y}, {high.X, 0.08f, high.Y}, Paint(0x2C3340));
        for (const float x : {low.X, high.X - Rim})
            shape.Box({x, 0, low.Y}, {x + Rim, 0.35f, high.Y}, Paint(0x5B6472));
        for (const float z : {low.Y, high.Y - Rim})
            shape.Box({low.X, 0, z}, {high.X, 0.35f, z + Rim}, Paint(0x5B6472));
    }
}

}

std::vector<Scenery::TallPiece> Scenery::SplitTallPieces(const std::function<bool(Vec3)>& isWalkable)
{
    DrawPieces();
    std::vector<TallPiece> tallPieces;
    for (PlacedPiece& placed : m_Pieces) {
        const Piece& piece = *placed.Piece;
        // The search over the ground comes last because it costs the most. Pieces without blocks
        // stop nobody, so they need no base and are never split.
        if (piece.Blocks.empty() || piece.IsThin || !CanHideFigure(Extent(placed.Mesh), isWalkable)) continue;
        // The number counts split pieces of all kinds, so names don't repeat: "house 1" may be
        // followed by "tower 2". The upper part must be copied here, before the mesh is replaced
        // by its foot.
        tallPieces.push_back(
            {Format("{0} {1}", piece.Name, tallPieces.size() + 1), LowerOrUpperPart(placed.Mesh, false)});
        placed.Mesh = LowerOrUpperPart(placed.Mesh, true);
        Dice dice(uint32_t(tallPieces.size()));
        // Draws into the mesh that holds the foot, so the inside or the base becomes part of the
        // common model and stays opaque.
        Shape inside(placed.Mesh);
        inside.SetBaseTransform({placed.Position.X, 0, placed.Position.Y}, placed.Rotation);
        if (piece.DrawInside)
            piece.DrawInside(inside, dice);
        else
            DrawFootprint(inside, piece);
    }
    return tallPieces;
}

Node Scenery::TallPiece::MakeNode(const std::string& model) const
{
    // The mesh is already in the space of the scene. The node therefore gets no position, and the
    // centre of the collider carries the place instead.
    const Extent bounds(Mesh);
    const Vec3 middle = (bounds.Min + bounds.Max) * 0.5f, size = bounds.Max - bounds.Min;
    Json yes;
    yes.Kind = engine::JsonKind::True;
    Node node;
    node.Name = Name;
    node.Layer = "TransparentObj";
    node.Components.push_back({"BoxCollider", FieldsJson({{"centre", ListJson({middle.X, middle.Y, middle.Z})},
                                                          {"size", ListJson({size.X, size.Y, size.Z})},
                                                          {"trigger", yes}})});
    node.Components.push_back({"MeshRenderer", FieldsJson({{"model", TextJson(model)}})});
    return node;
}

// The walls from Add become children, while the model is only named here. The caller has to write
// it under that name.
Node Scenery::MakeNode(const std::string& name, const std::string& model) const
{
    Node scenery;
    scenery.Name = name;
    scenery.Components.push_back({"MeshRenderer", FieldsJson({{"model", TextJson(model)}})});
    scenery.Children = m_Walls;
    return scenery;
}

namespace {
Json LampParticles() // returns the particles around a lamp
{
    return ParseJson(R"({"draw": "spark", "loop": true, "rate": 3, "life": [1.5, 2.5], "speed": [0.2, 0.6],
        "size": [0.14, 0.1], "colour": ["#FFE9A800", "#FFE9A8", "#FFE9A800"], "shape": "sphere", "radius": 0.5,
        "playsOnAwake": false})");
}
}

Node Scenery::MakeLamps()
{
    // A stable sort keeps lamps at equal distance in the order in which they were added, so the
    // same layout always keeps the same ten.
    std::stable_sort(m_Lamps.begin(), m_Lamps.end(), [](const Lamp& a, const Lamp& b) {
        return LengthSquared(a.Position) < LengthSquared(b.Position);
    });
    if (m_Lamps.size() > 10) m_Lamps.erase(m_Lamps.begin() + 10, m_Lamps.end());
    Node lamps;
    lamps.Name = "Lamps";
    Json paths;
    paths.Kind = engine::JsonKind::List;
    for (const auto& [position, isNeon] : m_Lamps) {
        Node& lamp = lamps.Children.emplace_back();
        // The new child is already counted, so the names begin with "Lamp1".
        lamp.Name = "Lamp" + std::to_string(lamps.Children.size());
        lamp.Position = position;
        lamp.Components.push_back({"Light", FieldsJson({{"kind", TextJson("Point")},
                                                        {"colour", TextJson(isNeon ? "#3FF0A0" : "#FFB068")},
                                                        {"intensity", NumberJson(isNeon ? 0.7f : 1.5f)},
                                                        {"range", NumberJson(12)}})});
        lamp.Components.push_back({"MultiLitsTag", FieldsJson({})});
        if (isNeon) lamp.Components.push_back({"NeonLightColControl", FieldsJson({})});
        lamp.Components.push_back({"SceneFXLitControl", FieldsJson({})});
        lamp.Components.push_back({"ParticleSystem", LampParticles()});
        // These paths start at the top of the scene, so they hold only if the caller puts this
        // node directly under the top node and keeps its name.
        paths.Members.emplace_back("", TextJson("/Lamps/" + lamp.Name));
    }
    lamps.Components.push_back({"MultiLitsContainer", FieldsJson({{"pointLits", paths}})});
    return lamps;
}

LayoutFile::LayoutFile(Job& job, std::string file) : m_Job(job), m_File(std::move(file))
{
    // The callback takes the two extra keys of a layout and returns false for others, to tell
    // ReadNodeFile that it did not use them.
    ReadNodeFile(job, m_File, Top, [this](const std::string& key, const Json& value) {
        if (key == "build")
            AddPieces(value);
        else if (key == "points")
            for (const auto& [path, places] : value.Members) AddPoints(path, places);
        else
            return false;
        return true;
    });
}

void LayoutFile::AddPieces(const Json& list)
{
    for (const auto& [none, entry] : list.Members) {
        // Zeros, so that an entry without a turn gets 0.
        float n[3] = {};
        bool fits = entry.Kind == engine::JsonKind::List && entry.Members.size() >= 3 && entry.Members.size() <= 4 &&
                    entry.Members[0].second.Kind == engine::JsonKind::Text;
        for (size_t i = 1; fits && i < entry.Members.size(); ++i) {
            fits = entry.Members[i].second.Kind == engine::JsonKind::Number;
            // Entry 0 is the name, so the numbers move down by one: ["house", 4, -6, 90] gives the
            // position (4, -6) and the turn 90. The size check above keeps the index within the
            // array.
            if (fits) n[i - 1] = ToFloat(entry.Members[i].second.Text);
        }
        if (!fits) {
            ReportError(entry, "build: expected [piece, x, z] or [piece, x, z, turn]");
        } else if (const Piece* piece = FindPiece(entry.Members[0].second.Text)) {
            Pieces.Add(*piece, {n[0], n[1]}, n[2]);
        } else {
            // An error does not end the loop, so one run reports all bad entries of the list.
            ReportError(entry, Format("build: there is no piece {0}", entry.Members[0].second.Text));
        }
    }
}

// Reads one position, a list of positions, or {"ring": [x, z, radius, count]}.
void LayoutFile::AddPoints(const std::string& path, const Json& places)
{
    Node& node = Top.GetOrCreate(path);
    // Kept because a node does not tell its line, which later checks of the points need for their
    // messages.
    PointLines[path] = places.Line;
    std::vector<float> n;
    const Json* ring = places.Find("ring");
    if (ring && ReadNumbers(*ring, n) && n.size() == 4 && n[3] >= 1) {
        // The node is the centre and its children are relative to it. The ring [10, 5, 4, 4] puts
        // the node at (10, 0, 5) and the points "1" to "4" around it at 0°, 90°, 180° and 270°,
        // each 4 m away.
        node.Position = {n[0], 0, n[1]};
        for (int i = 0; i < int(n[3]); ++i) {
            Node& point = node.GetOrCreate(std::to_string(i + 1));
            point.Position = Euler(0, 360 * float(i) / n[3], 0) * (Forward * n[2]);
            // Rounds to whole centimetres, which removes tiny remainders of the rotation, such as
            // a value near 0 that should be 0.
            point.Position = {std::round(point.Position.X * 100) / 100, 0, std::round(point.Position.Z * 100) / 100};
        }
    } else if (ReadNumbers(places, n) && n.size() == 2) {
        // Tested before the general list: [3, 4] is one position for the node itself, while [[3,
        // 4]] is a list that creates the child "1".
        node.Position = {n[0], 0, n[1]};
    } else if (places.Kind == engine::JsonKind::List && !places.Members.empty()) {
        int i = 0;
        for (const auto& [name, position] : places.Members) {
            // The first bad position ends the reading of this path; points created before it stay.
            if (!ReadNumbers(position, n) || n.size() < 2 || n.size() > 3)
                return ReportError(position, path + ": expected [x, z], or [x, y, z] on a roof");
            node.GetOrCreate(std::to_string(++i)).Position =
                n.size() == 2 ? Vec3{n[0], 0, n[1]} : Vec3{n[0], n[1], n[2]};
        }
    } else {
        ReportError(places, path + ": expected [x, z], a list of them, or {\"ring\": [x, z, radius, count]}");
    }
}

}
