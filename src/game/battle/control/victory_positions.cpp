#include "game/battle/control/victory_positions.h"

#include "engine/draw/camera.h"
#include "engine/draw/mesh.h"
#include "engine/draw/renderer.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/core/constants.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace game {

namespace {

using Triangle = std::array<Vec3, 3>;

// Returns whether the line from `start` to `start` + `line` crosses the triangle.
bool IsCrossed(Vec3 start, Vec3 line, const Triangle& triangle)
{
    const Vec3 a = triangle[1] - triangle[0], b = triangle[2] - triangle[0], across = Cross(line, b);
    const float area = Dot(a, across);
    if (area == 0) return false; // the line is parallel to the triangle
    const Vec3 offset = start - triangle[0], normal = Cross(offset, a);
    const float u = Dot(offset, across) / area, v = Dot(line, normal) / area, share = Dot(b, normal) / area;
    return u >= 0 && v >= 0 && u + v <= 1 && share >= 0 && share <= 1;
}

// Returns the triangles of the scenery around a point. Colliders are not enough: signs and the arms of lamps have
// none. Houses and trees are left out, because they become transparent.
std::vector<Triangle> FindScenery(Vec3 middle, float radius)
{
    constexpr float MinHeight = 0.3f; // metres; lower things hide no hero
    std::vector<Triangle> found;
    const engine::SceneObject* scenery = The<engine::World>().Find("Scenery");
    const auto* renderer = scenery ? scenery->Get<engine::MeshRenderer>() : nullptr;
    if (!renderer) return found;
    const engine::Matrix toWorld = scenery->ToWorld();
    for (const engine::MeshRef& mesh : renderer->Parts()) {
        const auto& vertices = mesh->Data().Vertices;
        const auto& indices = mesh->Data().Triangles;
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            Triangle triangle;
            for (size_t vertex = 0; vertex < 3; ++vertex)
                triangle[vertex] = toWorld.TransformPoint(vertices[indices[i + vertex]].Position);
            const bool isNear = Distance(triangle[0].Horizontal(), middle.Horizontal()) < radius;
            if (isNear &&
                std::any_of(triangle.begin(), triangle.end(), [](Vec3 point) { return point.Y > MinHeight; }))
                found.push_back(triangle);
        }
    }
    return found;
}

bool IsPositionFree(Vec3 position)
{
    constexpr float ChestHeight = 1.1f, Room = 0.75f; // metres above the ground; free metres needed around a hero
    std::array<engine::Collider*, 1> wall{};
    return The<engine::Physics>().FindInSphere(position + engine::Up * ChestHeight, Room,
                                               Constant::Layer::DefaultLayerMask, wall,
                                               engine::ColliderFilter::Solid) == 0;
}

// Returns whether nothing crosses a hero at `position` in the picture of a camera at `eye`.
bool IsSeen(Vec3 position, Vec3 eye, Vec3 right, const std::vector<Triangle>& scenery)
{
    // metres from the middle of the hero's feet
    constexpr float HalfWidth = 0.6f, ShinHeight = 0.4f, ChestHeight = 1.1f, HeadHeight = 1.7f;
    const auto point = [&](float aside, float height) { return position + right * aside + engine::Up * height; };
    for (const float height : {ShinHeight, ChestHeight}) {
        const Vec3 offset = eye - point(0, height);
        if (The<engine::Physics>().RayCast(point(0, height), Normalize(offset), Length(offset),
                                           Constant::Layer::DefaultLayerMask, engine::ColliderFilter::Solid))
            return false;
    }
    // Three views from side to side find everything upright, however thin. The last one finds what lies across.
    const Triangle views[] = {{eye, point(-HalfWidth, ShinHeight), point(HalfWidth, ShinHeight)},
                              {eye, point(-HalfWidth, ChestHeight), point(HalfWidth, ChestHeight)},
                              {eye, point(-HalfWidth / 2, HeadHeight), point(HalfWidth / 2, HeadHeight)},
                              {eye, point(0, ShinHeight), point(0, HeadHeight)}};
    return std::none_of(scenery.begin(), scenery.end(), [&](const Triangle& triangle) {
        return std::any_of(std::begin(views), std::end(views), [&](const Triangle& view) {
            return IsCrossed(triangle[0], triangle[1] - triangle[0], view) ||
                   IsCrossed(triangle[1], triangle[2] - triangle[1], view) ||
                   IsCrossed(triangle[2], triangle[0] - triangle[2], view);
        });
    });
}

bool CanWalk(Vec3 from, Vec3 to)
{
    std::vector<Vec3> path;
    if (The<engine::Navigation>().FindPath(from, to, path) != engine::PathKind::Complete) return false;
    float length = 0;
    for (size_t i = 1; i < path.size(); ++i) length += Distance(path[i - 1], path[i]);
    return length < 1.5f * Distance(from, to) + 0.5f;
}

}

std::vector<Vec3> FindVictoryPositions(const Roles& heroes)
{
    // Minimum distances between two heroes in metres: the first in every direction, and also either the second
    // sideways or the third in depth, so that no hero hides another.
    constexpr float MinDistance = 1.1f, MinSideDistance = 0.8f, MinDepthDistance = 1.6f;
    // Metres from the first hero: step and limit of the search; distance within which a hero may keep his position.
    constexpr float Step = 0.5f, SearchRadius = 6, KeepRadius = 2.5f;
    constexpr float CameraDistance = 7; // metres from the camera to the first hero in the picture
    // metres to each side of the picture's middle, for each metre from the camera
    constexpr float MaxSideShare = 0.23f;
    // metres that a hero may be nearer to the camera than the first; the rewards hide the faces of nearer heroes
    constexpr float MaxNearer = 0.5f;
    if (heroes.empty()) return {};
    const engine::Camera* camera = engine::Camera::Main();
    const Vec3 toCamera = (camera ? camera->Object().Forward() * -1.f : engine::Up) * CameraDistance;
    const Vec3 right = camera ? camera->Object().Right() : engine::Right, ahead = Cross(right, engine::Up);
    const auto scenery = FindScenery(heroes.front()->Object().Position(), 1.5f * SearchRadius);
    std::vector<Vec3> positions;
    const auto fits = [&](Vec3 position, float maxNearer) {
        const Vec3 eye = (positions.empty() ? position : positions.front()) + toCamera;
        const Vec3 offset = position - eye;
        const bool isInPicture = std::abs(Dot(offset, right)) < MaxSideShare * -Dot(offset, Normalize(toCamera));
        const bool isTooNear = !positions.empty() && Dot(positions.front() - position, ahead) > maxNearer;
        return isInPicture && !isTooNear && IsPositionFree(position) &&
               std::none_of(positions.begin(), positions.end(),
                            [&](Vec3 other) {
                                const Vec3 gap = position - other;
                                return engine::Length(gap) < MinDistance ||
                                       (std::abs(Dot(gap, right)) < MinSideDistance &&
                                        std::abs(Dot(gap, ahead)) < MinDepthDistance);
                            }) &&
               IsSeen(position, eye, right, scenery);
    };
    const auto find = [&](Vec3 heroPosition, float maxNearer) -> std::optional<Vec3> {
        const Vec3 middle = positions.empty() ? heroPosition : positions.front();
        if (Distance(heroPosition, middle) < KeepRadius && fits(heroPosition, maxNearer)) return heroPosition;
        for (float distance = Step; distance <= SearchRadius; distance += Step) {
            for (float angle = 0; angle < 360; angle += 22.5f) {
                const Vec3 wanted = middle + engine::AngleAxis(angle, engine::Up) * engine::Forward * distance;
                const auto position = The<engine::Navigation>().Nearest(wanted, 0.3f);
                if (position && fits(*position, maxNearer) && CanWalk(heroPosition, *position)) return position;
            }
        }
        return {};
    };
    for (const RoleBase* hero : heroes) {
        const Vec3 heroPosition = hero->Object().Position();
        std::optional<Vec3> found = find(heroPosition, MaxNearer);
        if (!found) found = find(heroPosition, SearchRadius); // better hidden than outside the picture
        positions.push_back(found.value_or(heroPosition));
    }
    return positions;
}

}
