/*
 * Computes where the winning heroes stand and how the camera glides to show them.
 * FindVictoryPositions searches outward from a start point and tests each candidate with FindRows,
 * which rejects places that CanWalk finds hard to reach. GlideTo and ShowBetween detach the
 * camera's target from what it follows before they tween it, because following would compete with
 * the tween. The moves run in the caller's Scope, while the positions and distances are returned
 * at once, before any movement has happened.
 */
#include "game/battle/control/last_picture.h"

#include "engine/draw/camera.h"
#include "engine/draw/camera_rig.h"
#include "engine/motion/tween.h"
#include "engine/world/navigation.h"
#include "engine/world/world.h"
#include "game/battle/actors/role_base.h"
#include "game/scene/vcam.h"

#include <algorithm>

namespace game {

// True if a complete path exists and is not much of a detour, so that a spot behind a wall does
// not count as near. For points 4 m apart the path must be shorter than 1.5 * 4 + 0.5 = 6.5 m. The
// extra half metre lets very close or equal points pass.
static bool CanWalk(Vec3 from, Vec3 to)
{
    std::vector<Vec3> path;
    if (The<engine::Navigation>().FindPath(from, to, path) != engine::PathKind::Complete) return false;
    float length = 0;
    for (size_t i = 1; i < path.size(); ++i) length += Distance(path[i - 1], path[i]);
    return length < 1.5f * Distance(from, to) + 0.5f;
}

// Returns positions for `count` heroes in two rows that face the camera, the first at `front`. Fewer: no free ground.
static std::vector<Vec3> FindRows(Vec3 front, size_t count)
{
    // Metres to the right of `front` and behind it. No hero stands right behind another.
    static constexpr Vec2 Offsets[] = {{0, 0},        {1, 0},       {-1, 0},      {0.5f, 1.3f},
                                       {-0.5f, 1.3f}, {1.5f, 1.3f}, {-1.5f, 1.3f}};
    constexpr float Tolerance = 0.2f; // metres
    // A cross product with Up is level, so `back` stays parallel to the ground even when the
    // camera looks down.
    const Vec3 right = engine::Camera::Main()->Object().Right(), back = Cross(right, engine::Up);
    std::vector<Vec3> rows;
    for (const Vec2 offset : Offsets) {
        const auto position =
            The<engine::Navigation>().Nearest(front + right * offset.X + back * offset.Y, Tolerance);
        // The first blocked offset ends the search, because the caller accepts only a full set.
        // There are seven offsets, so more than seven heroes never get a full set and keep their
        // positions.
        if (rows.size() == count || !position || !CanWalk(front, *position)) break;
        rows.push_back(*position);
    }
    return rows;
}

std::vector<Vec3> FindVictoryPositions(const Roles& heroes, Vec3 start)
{
    constexpr float Step = 0.5f, SearchRadius = 8; // metres
    std::vector<Vec3> positions;
    for (const RoleBase* hero : heroes) positions.push_back(hero->Object().Position());
    // The rows are aligned to the camera, so without one the current positions are the answer.
    if (!engine::Camera::Main()) return positions;
    // Rings grow from `start`, and the first place that fits everyone wins, so the group stays as
    // near to `start` as the steps allow.
    for (float distance = 0; distance <= SearchRadius; distance += Step) {
        for (float angle = 0; angle < 360; angle += 22.5f) {
            const Vec3 front = start + engine::AngleAxis(angle, engine::Up) * engine::Forward * distance;
            if (!CanWalk(start, front)) continue;
            std::vector<Vec3> rows = FindRows(front, heroes.size());
            if (rows.size() < heroes.size()) continue;
            // The first hero gets the front place. The others choose in their order, and since
            // there are as many places as heroes, `rows` is not empty when one of them chooses.
            positions.front() = rows.front();
            rows.erase(rows.begin());
            for (size_t i = 1; i < positions.size(); ++i) { // the nearest position for each, so that few paths cross
                const auto nearest = std::min_element(rows.begin(), rows.end(), [&](Vec3 a, Vec3 b) {
                    return Distance(a, positions[i]) < Distance(b, positions[i]);
                });
                positions[i] = *nearest;
                rows.erase(nearest);
            }
            return positions;
        }
    }
    return positions;
}

// Shared by the camera moves and the near plane, so that effects started together also end
// together.
static constexpr float GlideSeconds = 1;

void GlideTo(Scope& scope, Vec3 position)
{
    auto* point = The<engine::World>().First<LookatPoint>();
    if (!point) return;
    point->SetFollowTarget(nullptr);
    engine::MoveTo(scope, point->Object(), position, GlideSeconds).RealTime();
}

float ShowBetween(Scope& scope, const std::vector<Vec3>& heroes, float radius, Vec2 lowerLeft, Vec2 upperRight)
{
    constexpr float Farthest = 12; // metres from the camera
    const engine::Camera* camera = engine::Camera::Main();
    engine::VirtualCamera* active = The<engine::CameraRig>().Active();
    if (heroes.empty() || !camera || !active) return 0;
    // the space that the heroes need, in metres from the camera: to the right, up, ahead
    Vec3 min{1e6f, 1e6f, 1e6f}, max = min * -1.f;
    const engine::Quat rotation = camera->Object().Rotation();
    for (const Vec3 hero : heroes) {
        // The inverse rotation turns a world offset into the camera's own axes, where Z is the
        // depth ahead.
        const Vec3 middle = rotation.Inverse() * (hero - camera->Object().Position());
        min = {std::min(min.X, middle.X - radius), std::min(min.Y, middle.Y - radius), std::min(min.Z, middle.Z)};
        max = {std::max(max.X, middle.X + radius), std::max(max.Y, middle.Y + radius), 0};
    }
    // the two corners, in metres to the right and up for each metre ahead
    const Vec2 half = camera->PictureSize() / 2, edge = camera->HalfSizeAt(1);
    // Pixels become a share of the half picture, -1 to 1, then metres at depth 1. With half.X =
    // 500 and edge.X = 0.6, pixel 750 gives (1.5 - 1) * 0.6 = 0.3.
    const Vec2 lower{(lowerLeft.X / half.X - 1) * edge.X, (lowerLeft.Y / half.Y - 1) * edge.Y},
        upper{(upperRight.X / half.X - 1) * edge.X, (upperRight.Y / half.Y - 1) * edge.Y};
    // Heroes 4 m wide between corners 0.5 m apart per metre ahead need 4 / 0.5 = 8 m. The tighter
    // of width and height decides.
    const float needed = std::max((max.X - min.X) / (upper.X - lower.X), (max.Y - min.Y) / (upper.Y - lower.Y));
    // `Farthest` limits only how far the camera backs off: if the nearest hero is already 14 m
    // away, the distance stays 14.
    const float distance = std::max(min.Z, std::min(needed, Farthest));
    // Brings the middle of the heroes to the middle of the window area. For heroes from 1 to 5 and
    // corners at -0.1 and 0.4, a distance of 8 gives (6 - 8 * 0.3) / 2 = 1.8 m to the right.
    const Vec3 offset{(min.X + max.X - distance * (lower.X + upper.X)) / 2,
                      (min.Y + max.Y - distance * (lower.Y + upper.Y)) / 2, min.Z - distance};
    // The camera of a cutscene follows no object, but moves with its parent.
    engine::SceneObject& moved = active->Follow() ? *active->Follow() : *active->Object().Parent();
    if (auto* point = moved.Get<LookatPoint>()) point->SetFollowTarget(nullptr);
    // A confiner could stop the camera short of its goal, and damping would let it lag behind the
    // tween.
    active->SetConfiner(nullptr);
    active->SetDamping({});
    engine::MoveTo(scope, moved, moved.Position() + rotation * offset, GlideSeconds).RealTime();
    return distance;
}

void HideForeground(Scope& scope, float near)
{
    // Held as a Ref and tested in each call, because the camera may go away while the tween runs.
    // Raising the near plane hides things, as nothing in front of it is drawn.
    const Ref<engine::Camera> camera = engine::Camera::Main();
    engine::TweenTo(
        scope, [camera] { return camera ? camera->Near() : 0; },
        [camera](float metres) {
            if (camera) camera->SetNear(metres);
        },
        near, GlideSeconds)
        .RealTime();
}

}
