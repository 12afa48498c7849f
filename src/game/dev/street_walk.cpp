#include "game/dev/street_walk.h"

#include "engine/base/assets.h"
#include "engine/base/fields.h"
#include "engine/draw/renderer.h"
#include "engine/motion/model.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/core/engine_names.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <set>

namespace game {

namespace {

using engine::Vec3;

// A map of the scene from above, in squares of 0.1 m: marks visible objects that a player would notice as obstacles.
class Drawn {
public:
    Drawn()
    {
        struct Looks { // only the name of a renderer's model, because models are not loaded without a display
            std::string Model;
            void Fields(engine::Archive& a) { a("model", Model); }
        };
        for (const engine::MeshRenderer* renderer : The<engine::World>().All<engine::MeshRenderer>()) {
            Looks looks;
            engine::ReadJson(engine::WriteJson(*renderer), looks);
            const std::string model = "Assets/GameMain/Models/" + looks.Model + ".model";
            if (!The<engine::Assets>().Has(model)) continue;
            const engine::Matrix transform = renderer->Object().ToWorld();
            const auto data = The<engine::Assets>().LoadNow<engine::ModelData>(model);
            for (const engine::MeshData& mesh : data->Meshes) {
                for (size_t i = 0; i + 2 < mesh.Triangles.size(); i += 3) {
                    const auto corner = [&](size_t k) {
                        return transform.TransformPoint(mesh.Vertices[mesh.Triangles[i + k]].Position);
                    };
                    Add(corner(0), corner(1), corner(2));
                }
            }
        }
    }
    bool Has(Vec3 point) const { return m_Squares[SquareOf(point)]; }

private:
    static constexpr float Low = 0.15f, High = 2, Side = 0.1f;
    static constexpr int Row = 4096; // squares per row; the map is wider than any scene
    static size_t SquareOf(Vec3 point)
    {
        const auto along = [](float metres) {
            return size_t(std::clamp(int(std::floor(metres / Side)) + Row / 2, 0, Row - 1));
        };
        return along(point.Z) * Row + along(point.X);
    }
    void Add(Vec3 a, Vec3 b, Vec3 c)
    {
        if (std::max({a.Y, b.Y, c.Y}) < Low || std::min({a.Y, b.Y, c.Y}) > High) return;
        const float longest = std::max({engine::Distance(a, b), engine::Distance(b, c), engine::Distance(c, a)});
        const int steps = std::max(int(longest / Side) + 1, 1);
        for (int i = 0; i <= steps; ++i) {
            for (int k = 0; k <= steps - i; ++k) {
                const Vec3 point = a + (b - a) * (float(i) / float(steps)) + (c - a) * (float(k) / float(steps));
                if (point.Y >= Low && point.Y <= High) m_Squares[SquareOf(point)] = true;
            }
        }
    }
    std::vector<bool> m_Squares = std::vector<bool>(size_t(Row) * Row);
};

// A cell of a grid with 0.25 m between the cells, used to search for walkable positions.
using Step = std::pair<int, int>;
constexpr float StepLength = 0.25f;
constexpr std::array<Step, 4> AllWays{{{0, 1}, {1, 0}, {0, -1}, {-1, 0}}};

Vec3 PlaceOf(Step at) { return {float(at.first) * StepLength, 0, float(at.second) * StepLength}; }
Step StepAt(Vec3 position)
{
    return {int(std::round(position.X / StepLength)), int(std::round(position.Z / StepLength))};
}
bool IsFree(Step at)
{
    const auto position = The<engine::Navigation>().Nearest(PlaceOf(at), 0.06f);
    return position && engine::Distance(position->Horizontal(), PlaceOf(at)) < 0.06f;
}

}

std::vector<EmptyPush> FindEmptyPushes(const std::vector<Vec3>& starts, const std::vector<Vec3>& ends)
{
    // Metres. If an obstacle stops the leader, a visible object must be within this distance. Leaders stop 0.4 m
    // before an obstacle.
    constexpr float reach = 1.1f;
    const Drawn drawn;
    auto& navigation = The<engine::Navigation>();
    std::vector<Vec3> path, ways; // path: corners of one path; pathPoints: a point per metre of all paths
    for (const Vec3 start : starts) {
        for (const Vec3 end : ends) {
            navigation.Path(start, end, path);
            for (size_t i = 1; i < path.size(); ++i) {
                const int metres = int(engine::Distance(path[i - 1], path[i])) + 1;
                for (int k = 0; k <= metres; ++k)
                    ways.push_back(path[i - 1] + (path[i] - path[i - 1]) * (float(k) / float(metres)));
            }
        }
    }
    constexpr float street = 4.4f; // metres; half the width of a road, with its kerb
    const auto isOnWay = [&](Vec3 position) {
        return std::any_of(ways.begin(), ways.end(),
                           [&](Vec3 one) { return engine::Distance(one.Horizontal(), position) < street; });
    };
    const auto isSeen = [&](Vec3 from, Vec3 offset) { // true: a visible object is ahead, or up to 40° to the side
        for (int turn = -40; turn <= 40; turn += 4) { // small steps, to find thin poles
            const Vec3 to = engine::Euler(0, float(turn), 0) * offset;
            for (float far = 0.1f; far < reach; far += 0.08f) {
                if (drawn.Has(from + to * far)) return true;
            }
        }
        return false;
    };

    std::vector<EmptyPush> pushes;
    std::set<Step> known;
    std::deque<Step> next;
    for (const Vec3 start : starts) next.push_back(StepAt(start));
    known.insert(next.begin(), next.end());
    for (; !next.empty(); next.pop_front()) {
        const auto [x, z] = next.front();
        const Vec3 here = PlaceOf({x, z});
        for (const auto& [dx, dz] : AllWays) {
            const Step there{x + dx, z + dz};
            if (known.contains(there) || !isOnWay(PlaceOf(there))) continue;
            if (IsFree(there)) {
                known.insert(there);
                next.push_back(there);
                continue;
            }
            if (IsFree({there.first + dz, there.second + dx}) || IsFree({there.first - dz, there.second - dx}))
                continue; // the leader slides past this obstacle
            const Vec3 ahead{float(dx), 0, float(dz)};
            const bool isReported = std::any_of(pushes.begin(), pushes.end(), [&](const EmptyPush& one) {
                return engine::Distance(one.Position, here) < 2;
            });
            if (!isReported && !isSeen(here, ahead)) pushes.push_back({here, ahead});
        }
    }
    return pushes;
}

std::vector<Vec3> FindUnseen(const std::vector<Vec3>& starts)
{
    // behind: metres from the leader to the camera. seen: metres from the picture's centre to its edge.
    constexpr float behind = 12, seen = 5;
    const engine::SceneObject* bounds = The<engine::World>().Find("CM_Volume_0");
    if (!bounds) return {};
    const auto& volume = bounds->Need<engine::Collider>();
    std::vector<Vec3> unseen;
    std::set<Step> known;
    std::vector<Step> next;
    for (const Vec3 start : starts) next.push_back(StepAt(start));
    while (!next.empty()) {
        const Step at = next.back();
        next.pop_back();
        if (!IsFree(at) || !known.insert(at).second) continue;
        for (const auto& [dx, dz] : AllWays) next.push_back({at.first + dx, at.second + dz});
        const Vec3 here = PlaceOf(at), camera = here + Vec3{0, bounds->Position().Y, -behind};
        const bool isReported =
            std::any_of(unseen.begin(), unseen.end(), [&](Vec3 one) { return engine::Distance(one, here) < 10; });
        if (!isReported && engine::Distance(volume.Nearest(camera), camera) > seen) unseen.push_back(here);
    }
    return unseen;
}

}
