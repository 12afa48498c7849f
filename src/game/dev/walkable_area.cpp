#include "game/dev/walkable_area.h"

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
class ObstacleMap {
public:
    ObstacleMap()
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
using Cell = std::pair<int, int>;
constexpr float CellSize = 0.25f;
constexpr std::array<Cell, 4> Neighbours{{{0, 1}, {1, 0}, {0, -1}, {-1, 0}}};

Vec3 PositionOf(Cell at) { return {float(at.first) * CellSize, 0, float(at.second) * CellSize}; }
Cell CellAt(Vec3 position)
{
    return {int(std::round(position.X / CellSize)), int(std::round(position.Z / CellSize))};
}
bool IsFree(Cell at)
{
    const auto position = The<engine::Navigation>().Nearest(PositionOf(at), 0.06f);
    return position && engine::Distance(position->Horizontal(), PositionOf(at)) < 0.06f;
}

}

std::vector<InvisibleObstacle> FindInvisibleObstacles(const std::vector<Vec3>& starts, const std::vector<Vec3>& ends)
{
    // Metres. If an obstacle stops the leader, a visible object must be within this distance. Leaders stop 0.4 m
    // before an obstacle.
    constexpr float reach = 1.1f;
    const ObstacleMap obstacleMap;
    auto& navigation = The<engine::Navigation>();
    std::vector<Vec3> path, pathPoints; // path: corners of one path; pathPoints: a point per metre of all paths
    for (const Vec3 start : starts) {
        for (const Vec3 end : ends) {
            navigation.FindPath(start, end, path);
            for (size_t i = 1; i < path.size(); ++i) {
                const int metres = int(engine::Distance(path[i - 1], path[i])) + 1;
                for (int k = 0; k <= metres; ++k)
                    pathPoints.push_back(path[i - 1] + (path[i] - path[i - 1]) * (float(k) / float(metres)));
            }
        }
    }
    constexpr float halfRoadWidth = 4.4f; // metres; half the width of a road, with its kerb
    const auto isNearPath = [&](Vec3 position) {
        return std::any_of(pathPoints.begin(), pathPoints.end(),
                           [&](Vec3 one) { return engine::Distance(one.Horizontal(), position) < halfRoadWidth; });
    };
    const auto isSeen = [&](Vec3 from, Vec3 offset) { // true: a visible object is ahead, or up to 40° to the side
        for (int turn = -40; turn <= 40; turn += 4) { // small steps, to find thin poles
            const Vec3 to = engine::Euler(0, float(turn), 0) * offset;
            for (float far = 0.1f; far < reach; far += 0.08f) {
                if (obstacleMap.Has(from + to * far)) return true;
            }
        }
        return false;
    };

    std::vector<InvisibleObstacle> obstacles;
    std::set<Cell> known;
    std::deque<Cell> next;
    for (const Vec3 start : starts) next.push_back(CellAt(start));
    known.insert(next.begin(), next.end());
    for (; !next.empty(); next.pop_front()) {
        const auto [x, z] = next.front();
        const Vec3 cellPosition = PositionOf({x, z});
        for (const auto& [dx, dz] : Neighbours) {
            const Cell neighbour{x + dx, z + dz};
            if (known.contains(neighbour) || !isNearPath(PositionOf(neighbour))) continue;
            if (IsFree(neighbour)) {
                known.insert(neighbour);
                next.push_back(neighbour);
                continue;
            }
            if (IsFree({neighbour.first + dz, neighbour.second + dx}) ||
                IsFree({neighbour.first - dz, neighbour.second - dx}))
                continue; // the leader slides past this obstacle
            const Vec3 direction{float(dx), 0, float(dz)};
            const bool isReported =
                std::any_of(obstacles.begin(), obstacles.end(), [&](const InvisibleObstacle& one) {
                    return engine::Distance(one.Position, cellPosition) < 2;
                });
            if (!isReported && !isSeen(cellPosition, direction)) obstacles.push_back({cellPosition, direction});
        }
    }
    return obstacles;
}

std::vector<Vec3> FindPositionsOutOfView(const std::vector<Vec3>& starts)
{
    // behind: metres from the leader to the camera. seen: metres from the picture's centre to its edge.
    constexpr float behind = 12, seen = 5;
    const engine::SceneObject* bounds = The<engine::World>().Find("CM_Volume_0");
    if (!bounds) return {};
    const auto& volume = bounds->Need<engine::Collider>();
    std::vector<Vec3> unseen;
    std::set<Cell> known;
    std::vector<Cell> next;
    for (const Vec3 start : starts) next.push_back(CellAt(start));
    while (!next.empty()) {
        const Cell at = next.back();
        next.pop_back();
        if (!IsFree(at) || !known.insert(at).second) continue;
        for (const auto& [dx, dz] : Neighbours) next.push_back({at.first + dx, at.second + dz});
        const Vec3 position = PositionOf(at), camera = position + Vec3{0, bounds->Position().Y, -behind};
        const bool isReported =
            std::any_of(unseen.begin(), unseen.end(), [&](Vec3 one) { return engine::Distance(one, position) < 10; });
        if (!isReported && engine::Distance(volume.Nearest(camera), camera) > seen) unseen.push_back(position);
    }
    return unseen;
}

}
