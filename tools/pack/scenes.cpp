#include "engine/base/text.h"
#include "engine/world/walk.h"
#include "pack/objects.h"
#include "pack/pieces.h"

#include <array>
#include <cmath>
#include <map>

namespace pack {

using namespace engine;

namespace {

// A scene's scenery: one model, what blocks as colliders, and the ground that is walked on.
class Scenery {
public:
    void Place(const Piece& piece, Vec2 at, float turn)
    {
        m_Placed.push_back({&piece, at, turn});
        const Matrix place = Matrix::Of({at.X, 0, at.Y}, Euler(0, turn, 0));
        if (piece.Ground.X > 0) {
            const Vec2 g = piece.Ground;
            const Vec3 a = place.Point({-g.X, 0, -g.Y}), b = place.Point({-g.X, 0, g.Y}),
                       c = place.Point({g.X, 0, g.Y}), d = place.Point({g.X, 0, -g.Y});
            Walk.Ground.insert(Walk.Ground.end(), {a, b, c, a, c, d});
        }
        for (const Block& block : piece.Blocks) {
            WalkSource::Outline outline;
            for (const Vec2 corner :
                 {block.Low, Vec2{block.Low.X, block.High.Y}, block.High, Vec2{block.High.X, block.Low.Y}}) {
                const Vec3 point = place.Point({corner.X, 0, corner.Y});
                outline.push_back({point.X, point.Z});
            }
            Walk.Blocked.push_back(outline);
            const Vec2 middle = (block.Low + block.High) * 0.5f, size = block.High - block.Low;
            Node& wall = Blocks.emplace_back();
            wall.Name = piece.Name;
            wall.At = place.Point({middle.X, block.Height / 2, middle.Y});
            wall.Turn = {0, turn, 0};
            Part box{"BoxCollider", {}};
            box.Fields.Is = Json::Kind::Object;
            box.Fields.Members.emplace_back("size", ListJson({size.X, block.Height, size.Y}));
            wall.Has.push_back(box);
        }
    }

    ModelData Model()
    {
        const auto isStreet = [](const Placed& placed) { return placed.What->Name == std::string_view("street"); };
        const auto areas = [&](const Placed& piece) { // streets that lie across this one, or all
            std::vector<Shape::Area> streets;
            for (const Placed& placed : m_Placed) {
                const bool isAcross = std::abs(std::sin(Radians(placed.Turn - piece.Turn))) > 0.5f;
                if (isStreet(placed) && (isAcross || !isStreet(piece)))
                    streets.push_back({Matrix::Of({placed.At.X, 0, placed.At.Y}, Euler(0, placed.Turn, 0)).Inverse(),
                                       placed.What->Ground});
            }
            return streets;
        };
        int grounds = 0;
        for (const Placed& placed : m_Placed) {
            const auto number = [](float value) { return uint32_t(int(value * 4)); };
            Dice dice(number(placed.At.X) * 73856093u ^ number(placed.At.Y) * 19349663u ^ number(placed.Turn));
            // Flat pieces that lie over each other must not share a height.
            const float lift = placed.What->Ground.X > 0 ? 0.0004f * float(grounds++) : 0;
            const std::vector<Shape::Area> streets = areas(placed);
            Shape shape(Mesh(placed.At));
            shape.SetBase({placed.At.X, lift, placed.At.Y}, placed.Turn);
            shape.SetStreets(streets);
            placed.What->Draw(shape, dice);
        }
        ModelData model;
        for (auto& [cell, mesh] : m_Meshes) model.Meshes.push_back(std::move(mesh));
        return model;
    }

    WalkSource Walk;
    std::vector<Node> Blocks;

private:
    MeshData& Mesh(Vec2 at) // one for each 15 m, so that what is out of sight need not be drawn
    {
        MeshData& mesh = m_Meshes[{int(std::floor(at.X / 15)), int(std::floor(at.Y / 15))}];
        mesh.Name = mesh.Material = "Scenery";
        return mesh;
    }
    std::map<std::array<int, 2>, MeshData> m_Meshes;
    struct Placed {
        const Piece* What;
        Vec2 At;
        float Turn;
    };
    std::vector<Placed> m_Placed;
};

class SceneReader {
public:
    SceneReader(Job& job, std::string file) : m_Job(job), m_File(std::move(file)) {}

    const Node& Read()
    {
        ReadNodeFile(m_Job, m_File, m_Scene, [this](const std::string& key, const Json& value) {
            if (key == "build")
                Build(value);
            else if (key == "points")
                for (const auto& [path, places] : value.Members) Points(path, places);
            else
                return false;
            return true;
        });
        return m_Scene;
    }

    void Pack()
    {
        const std::string name = m_File.substr(7, m_File.size() - 12); // without "scenes/" and ".json"
        Read();
        if (m_HasScenery) {
            Node& scenery = m_Scene.Make("Scenery");
            Part show{"MeshRenderer", {}};
            show.Fields.Is = Json::Kind::Object;
            show.Fields.Members.emplace_back("model", TextJson("Scenes/" + name));
            scenery.Has.push_back(show);
            scenery.In = std::move(m_Scenery.Blocks);
            m_Job.Write("Models/Scenes/" + name + ".model", WriteModel(m_Scenery.Model()));
        }
        Collect(m_Scene, {});
        if (!m_Scenery.Walk.Ground.empty()) {
            const std::string walk = BakeWalk(m_Scenery.Walk);
            m_Job.Write("Scenes/" + name + ".walk", walk);
            CheckPoints(WalkProbe(*WalkMesh::Read(name, walk)));
        }
        m_Job.Write("Scenes/" + name + ".scene", NodeText(m_Scene));
    }

private:
    void Bad(const Json& where, const std::string& text) { m_Job.Error(m_File, where.Line, text); }

    void Build(const Json& list)
    {
        for (const auto& [none, entry] : list.Members) {
            float n[3] = {};
            bool fits = entry.Is == Json::Kind::List && entry.Members.size() >= 3 && entry.Members.size() <= 4 &&
                        entry.Members[0].second.Is == Json::Kind::Text;
            for (size_t i = 1; fits && i < entry.Members.size(); ++i) {
                fits = entry.Members[i].second.Is == Json::Kind::Number;
                if (fits) n[i - 1] = ToFloat(entry.Members[i].second.Text);
            }
            if (!fits) {
                Bad(entry, "build: [piece, x, z, turn] was expected");
            } else if (const Piece* piece = FindPiece(entry.Members[0].second.Text)) {
                m_Scenery.Place(*piece, {n[0], n[1]}, n[2]);
                m_HasScenery = true;
            } else {
                Bad(entry, Format("build: there is no piece {0}", entry.Members[0].second.Text));
            }
        }
    }

    // One place, a list of places, or a ring of them: x, z, radius, count.
    void Points(const std::string& path, const Json& places)
    {
        Node& node = m_Scene.Make(path);
        m_Points[path] = places.Line;
        std::vector<float> n;
        const Json* ring = places.Find("ring");
        if (ring && ReadNumbers(*ring, n) && n.size() == 4 && n[3] >= 1) {
            node.At = {n[0], 0, n[1]};
            for (int i = 0; i < int(n[3]); ++i) {
                Node& point = node.Make(std::to_string(i + 1));
                point.At = Euler(0, 360 * float(i) / n[3], 0) * (Forward * n[2]);
                point.At = {std::round(point.At.X * 100) / 100, 0, std::round(point.At.Z * 100) / 100};
            }
        } else if (ReadNumbers(places, n) && n.size() == 2) {
            node.At = {n[0], 0, n[1]};
        } else if (places.Is == Json::Kind::List && !places.Members.empty()) {
            int i = 0;
            for (const auto& [none, place] : places.Members) {
                if (!ReadNumbers(place, n) || n.size() != 2) return Bad(place, path + ": [x, z] was expected");
                node.Make(std::to_string(++i)).At = {n[0], 0, n[1]};
            }
        } else {
            Bad(places, path + ": [x, z], a list of such places or a ring was expected");
        }
    }

    // Links and obstacles are components like any other, but the mesh must know them.
    void Collect(const Node& node, const Matrix& above)
    {
        const Matrix place = above * node.Place();
        for (const Part& part : node.Has) {
            const auto vector = [&](const char* name, Vec3 otherwise) {
                std::vector<float> n;
                const Json* value = part.Fields.Find(name);
                return value && ReadNumbers(*value, n) && n.size() == 3 ? Vec3{n[0], n[1], n[2]} : otherwise;
            };
            if (part.Class == "NavLink") {
                const Json* both = part.Fields.Find("bothWays");
                m_Scenery.Walk.Links.push_back({place.Point(vector("from", {})), place.Point(vector("to", {})),
                                                !both || both->Is == Json::Kind::True});
            } else if (part.Class == "NavObstacle") {
                const Vec3 centre = vector("centre", {}), half = vector("size", {1, 2, 1}) * 0.5f;
                WalkSource::Outline outline;
                for (const Vec2 side : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}}) {
                    const Vec3 corner = place.Point(centre + Vec3{half.X * side.X, 0, half.Z * side.Y});
                    outline.push_back({corner.X, corner.Z});
                }
                m_Scenery.Walk.Obstacles.push_back(outline);
            }
        }
        for (const Node& child : node.In) Collect(child, place);
    }

    // Whoever is born must stand on the ground and find the heroes.
    void CheckPoints(const WalkProbe& walk)
    {
        const Node* start = m_Scene.Child("PlayerBorn");
        const Node* groups = m_Scene.Child("BornPosRoot");
        if (!groups) return;
        const auto check = [&](const std::string& name, Vec3 at) {
            int line = 0;
            for (const auto& [path, number] : m_Points) {
                if (path == "BornPosRoot/" + name) line = number;
            }
            const auto place = walk.Nearest(at, 0.5f);
            if (!place || Distance(place->Level(), at.Level()) > 0.1f)
                m_Job.Error(m_File, line, Format("{0}: the point {1}, {2} is not on the mesh", name, at.X, at.Z));
            else if (std::abs(place->Y) > 0.001f || at.Y != 0)
                m_Job.Error(m_File, line, Format("{0}: the point {1}, {2} is not at height 0", name, at.X, at.Z));
            else if (start && !walk.HasWay(at, start->At))
                m_Job.Error(m_File, line, Format("{0}: no way leads from {1}, {2} to PlayerBorn", name, at.X, at.Z));
        };
        for (const Node& group : groups->In) {
            for (const Node& point : group.In) check(group.Name, (groups->Place() * group.Place()).Point(point.At));
        }
        if (start) {
            const auto place = walk.Nearest(start->At, 0.5f);
            if (!place) m_Job.Error(m_File, 0, "PlayerBorn is not on the mesh");
        }
    }

    Job& m_Job;
    const std::string m_File;
    Node m_Scene;
    Scenery m_Scenery;
    bool m_HasScenery = false;
    std::map<std::string, int> m_Points; // paths and their lines
};

}

void PackScene(Job& job) { SceneReader(job, job.Source()).Pack(); }

Node ReadScene(Job& job, const std::string& scene) { return SceneReader(job, "scenes/" + scene + ".json").Read(); }

// Each piece also by itself, for objects and templates.
void PackPieces(Job& job)
{
    for (const Piece& piece : AllPieces()) {
        ModelData model;
        MeshData& mesh = model.Meshes.emplace_back();
        mesh.Name = mesh.Material = "Scenery";
        Shape shape(mesh);
        Dice dice(7);
        piece.Draw(shape, dice);
        job.Write(std::string("Models/Pieces/") + piece.Name + ".model", WriteModel(model));
    }
}

}
