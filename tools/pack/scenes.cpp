/*
 * Packs scene files, the style presets for scenes and the separate models of scenery pieces. For a
 * scene, SceneReader loads the layout, bakes and checks the navigation mesh, splits off tall
 * pieces and then writes the model and the tree of nodes. These steps build on each other: baking
 * needs the links and obstacles of the nodes, splitting needs the baked mesh, and the common model
 * needs the split. Problems in the content go to the Job as errors with the file and, where known,
 * the line.
 */
#include "engine/base/text.h"
#include "game/scene/main_ui_scene.h"
#include "game/scene/vcam.h"
#include "pack/components.h"
#include "pack/records.h"
#include "pack/scenery.h"

#include <algorithm>
#include <cmath>

namespace pack {

using namespace engine;

namespace {

// Handles one scene file, which the constructor already reads. Pack adds nodes to the layout's
// tree, so it must run only once for each reader.
class SceneReader {
public:
    explicit SceneReader(Job& job) : m_Job(job), m_File(job.Source()), m_Layout(job, m_File) {}

    void Pack()
    {
        const std::string name = NameInFolder("scenes/", m_File);
        // Must come before baking, as it adds links and obstacles to the source of the navigation
        // mesh.
        CollectNavMesh(m_Layout.Top, {});
        // Without ground nobody can walk, so there is nothing to bake, and the points are not
        // checked. Tall pieces then stay whole in the common model.
        if (!m_Layout.Pieces.NavMesh.Ground.empty()) {
            const std::string baked = BakeNavMesh(m_Layout.Pieces.NavMesh);
            m_Job.Write("Scenes/" + name + ".walk", baked);
            // Reads back the data just written, so the checks use the same mesh that the scene
            // gets.
            const NavMeshQuery walk(*NavMesh::Read(name, baked));
            CheckPoints(walk);
            // Must come before MakeModel below, or the tall parts would be in the common model as
            // well as in their own.
            SplitPieces("Scenes/" + name, walk);
        }
        if (!m_Layout.Pieces.IsEmpty()) {
            m_Layout.Top.Children.push_back(m_Layout.Pieces.MakeNode("Scenery", "Scenes/" + name));
            m_Layout.Top.Children.push_back(m_Layout.Pieces.MakeLamps());
            m_Job.Write("Models/Scenes/" + name + ".model", WriteModel(m_Layout.Pieces.MakeModel()));
        }
        // Comes after the last node is added, so that the checks and the written scene see the
        // same finished tree, including the lamps and their paths.
        ReplaceSceneName(m_Layout.Top, name);
        CheckPaths(m_Job, m_File, m_Layout.Top);
        CheckCutscenes(m_Job, m_Layout.Top);
        m_Job.Write("Scenes/" + name + ".scene", NodeText(m_Layout.Top));
    }

private:
    void SplitPieces(const std::string& folder, const NavMeshQuery& walk)
    {
        const std::vector<Vec3> starts = Starts();
        // Without a start no point can be reached, so no piece would be split anyway.
        if (starts.empty()) return;
        const auto isWalkable = [&](Vec3 point) {
            // Being on the mesh is not enough: ground that heroes can't reach, such as a closed
            // yard, is no reason to split a piece. The cheaper test comes first, so paths are
            // searched only for points on the mesh.
            return walk.Nearest(point, 0.02f) &&
                   std::any_of(starts.begin(), starts.end(), [&](Vec3 start) { return walk.HasPath(start, point); });
        };
        for (const Scenery::TallPiece& piece : m_Layout.Pieces.SplitTallPieces(isWalkable)) {
            // The node and the file must use the same name. For example, "Scenes/town/house 3" is
            // stored as "Models/Scenes/town/house 3.model".
            const std::string its = folder + "/" + piece.Name;
            m_Layout.Top.Children.push_back(piece.MakeNode(its));
            ModelData model;
            model.Meshes.push_back(piece.Mesh);
            m_Job.Write("Models/" + its + ".model", WriteModel(model));
        }
    }

    static void ReplaceSceneName(Node& node, const std::string& scene) // replaces "$scene" by the scene's name
    {
        for (ComponentData& component : node.Components) {
            for (auto& [field, value] : component.Fields.Members) {
                // Replaces only a field whose whole text is "$scene". Longer texts and values
                // inside lists or nested objects stay as they are.
                if (value.Kind == engine::JsonKind::Text && value.Text == "$scene") value.Text = scene;
            }
        }
        for (Node& child : node.Children) ReplaceSceneName(child, scene);
    }

    // Collects the links and obstacles of the navigation mesh from the components of all objects.
    void CollectNavMesh(const Node& node, const Matrix& parentTransform)
    {
        // Carries the transforms of the parents along, so that links and obstacles of nested
        // objects end up in the space of the scene.
        const Matrix transform = parentTransform * node.Transform();
        for (const ComponentData& part : node.Components) {
            // Returns the fallback, without an error, if the field is absent or does not have
            // exactly three numbers.
            const auto vector = [&](const char* name, Vec3 fallback) {
                std::vector<float> n;
                const Json* value = part.Fields.Find(name);
                return value && ReadNumbers(*value, n) && n.size() == 3 ? Vec3{n[0], n[1], n[2]} : fallback;
            };
            const std::string component = ClassOf(part.Class);
            if (component == "NavLink") {
                const Json* both = part.Fields.Find("bothWays");
                m_Layout.Pieces.NavMesh.Links.push_back({transform.TransformPoint(vector("from", {})),
                                                         transform.TransformPoint(vector("to", {})),
                                                         !both || both->Kind == engine::JsonKind::True});
            } else if (component == "NavObstacle") {
                // The default size of 1 by 2 by 1 m gives half sizes of 0.5, 1 and 0.5. The height
                // is not used, as the outline keeps only X and Z. A size of [2, 2, 4] around the
                // origin gives corners at X ±1 and Z ±2.
                const Vec3 centre = vector("centre", {}), half = vector("size", {1, 2, 1}) * 0.5f;
                NavMeshSource::Outline outline;
                for (const Vec2 side : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}}) {
                    const Vec3 corner = transform.TransformPoint(centre + Vec3{half.X * side.X, 0, half.Z * side.Y});
                    outline.push_back({corner.X, corner.Z});
                }
                m_Layout.Pieces.NavMesh.Obstacles.push_back(outline);
            }
        }
        for (const Node& child : node.Children) CollectNavMesh(child, transform);
    }

    // Returns the positions where heroes can start: those of the objects "PlayerBorn", "PlayerBorn2" …
    std::vector<Vec3> Starts() const
    {
        std::vector<Vec3> starts;
        // Looks only at direct children of the top node, so their positions are used without a
        // parent's transform.
        for (const Node& node : m_Layout.Top.Children) {
            if (node.Name.starts_with("PlayerBorn")) starts.push_back(node.Position);
        }
        return starts;
    }

    // Checks that each spawn point of enemies is on the ground and has a path to a start position of the heroes.
    void CheckPoints(const NavMeshQuery& walk)
    {
        const std::vector<Vec3> starts = Starts();
        const Node* groups = m_Layout.Top.FindChild("BornPosRoot");
        if (!groups) return;
        const auto check = [&](const std::string& name, Vec3 at) {
            const auto written = m_Layout.PointLines.find("BornPosRoot/" + name);
            // Points that did not come from `points` have no known line and are reported with 0.
            const int line = written == m_Layout.PointLines.end() ? 0 : written->second;
            // Searches wider than the limits below allow, so that a point slightly off the ground
            // gets an exact message. A point at height 0 above ground at 0.2 m is found and then
            // fails the height limit of 0.06 m. The tests form a chain, so a point reports only
            // its first problem.
            const auto position = walk.Nearest(at, 0.5f);
            if (!position || Distance(position->Horizontal(), at.Horizontal()) > 0.1f)
                m_Job.Error(m_File, line,
                            Format("{0}: the point {1}, {2} is not on walkable ground", name, at.X, at.Z));
            else if (std::abs(position->Y - at.Y) > 0.06f)
                m_Job.Error(m_File, line,
                            Format("{0}: the point {1}, {2} has the height {3}, but the ground there has {4}", name,
                                   at.X, at.Z, at.Y, position->Y));
            else if (!starts.empty() &&
                     std::none_of(starts.begin(), starts.end(), [&](Vec3 start) { return walk.HasPath(at, start); }))
                m_Job.Error(m_File, line,
                            Format("{0}: there is no path from {1}, {2} to PlayerBorn", name, at.X, at.Z));
        };
        for (const Node& group : groups->Children) {
            for (const Node& point : group.Children)
                check(group.Name, (groups->Transform() * group.Transform()).TransformPoint(point.Position));
        }
        for (const Vec3 start : starts) {
            if (!walk.Nearest(start, 0.5f)) m_Job.Error(m_File, 0, "PlayerBorn is not on walkable ground");
        }
    }

    Job& m_Job;
    const std::string m_File;
    // Must stay below m_File: members are initialised in the order of their declaration, and this
    // one is built from that name.
    LayoutFile m_Layout;
};

}

void PackScene(Job& job)
{
    // The presets are in a subfolder of scenes/ and also end in ".json", so they arrive here too;
    // PackStyle handles them.
    if (!job.Source().starts_with("scenes/styles/")) SceneReader(job).Pack();
}

// Packs a preset for scenes. The beginning of its name gives its kind: "Weather", "Map" for colours of the chapter
// map, "Camera" for camera settings; all others are times of day.
void PackStyle(Job& job)
{
    const std::string name = NameInFolder("scenes/styles/", job.Source());
    // Takes an empty record of the wanted type, fills it from the file, writes it and returns it,
    // so that the caller can check its fields.
    const auto pack = [&](auto preset) {
        ReadRecord(job, job.Source(), preset);
        job.Write("Scenes/Styles/" + name + ".style", WriteJson(preset));
        return preset;
    };
    const auto check = [&](const std::string& particles) {
        // An empty name means no particles. Otherwise an object file must exist: "Rain" needs
        // objects/Effects/Rain.json.
        const std::string file = "objects/Effects/" + particles + ".json";
        if (!particles.empty() && !job.Has(file)) job.Error(job.Source(), 0, "there is no " + file);
    };
    if (name.starts_with("Weather"))
        check(pack(game::IWeather()).weatherParticle);
    else if (name.starts_with("Camera"))
        pack(game::IVcamSetting());
    else if (name.starts_with("Map"))
        pack(game::IMainUIAmbient());
    else
        check(pack(game::IStyleScene()).sceneParticle);
}

// The result has the nodes of the file and those from `points`, but no scenery, walls or lamps,
// because only SceneReader::Pack adds these to the tree.
Node ReadScene(Job& job, const std::string& scene) { return LayoutFile(job, "scenes/" + scene + ".json").Top; }

// Packs each piece of scenery as a separate model, for objects that refer to it by name.
void PackSceneryPieces(Job& job)
{
    for (const Piece& piece : AllPieces()) {
        ModelData model;
        MeshData& mesh = model.Meshes.emplace_back();
        mesh.Name = mesh.Material = "Scenery";
        Shape shape(mesh);
        // New dice with a fixed seed for each piece, so that adding or moving a piece in the list
        // does not change the models of the others.
        Dice dice(7);
        piece.Draw(shape, dice);
        // The name becomes the file name, so two pieces with the same name would write to the same
        // file.
        job.Write(std::string("Models/Pieces/") + piece.Name + ".model", WriteModel(model));
    }
}

}
