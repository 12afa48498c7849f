#include "game/battle/control/victory_places.h"

#include "engine/draw/camera.h"
#include "engine/world/navigation.h"
#include "engine/world/physics.h"
#include "game/battle/actors/role_base.h"
#include "game/core/constants.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace game {

namespace {

constexpr float Shin = 0.3f, Breast = 1.1f; // metres above the ground; the camera must see both

bool IsClear(Vec3 place, Vec3 toCamera)
{
    constexpr float Room = 0.75f, View = 12; // free metres needed around a hero, and from the hero towards the camera
    auto& physics = The<engine::Physics>();
    const Vec3 breast = place + engine::Up * Breast;
    std::array<engine::Collider*, 1> wall{};
    const auto isSeen = [&](Vec3 point) {
        return !physics.Ray(point, toCamera, View, Constant::Layer::DefaultLayerMask, engine::Which::Solid);
    };
    return physics.Sphere(breast, Room, Constant::Layer::DefaultLayerMask, wall, engine::Which::Solid) == 0 &&
           isSeen(breast) && isSeen(place + engine::Up * Shin);
}

bool CanWalk(Vec3 from, Vec3 to)
{
    std::vector<Vec3> corners;
    if (The<engine::Navigation>().Path(from, to, corners) != engine::PathKind::Complete) return false;
    float length = 0;
    for (size_t i = 1; i < corners.size(); ++i) length += Distance(corners[i - 1], corners[i]);
    return length < 1.5f * Distance(from, to) + 0.5f;
}

}

std::vector<Vec3> FindVictoryPlaces(const Roles& heroes)
{
    // Minimum distances between two heroes in metres: Apart in every direction, and also either Beside sideways or
    // Behind in depth, so that no hero hides another.
    constexpr float Apart = 1.1f, Beside = 0.8f, Behind = 1.6f;
    // Searches up to Farthest metres from the first hero, in steps of Step. Heroes within Group may keep their place.
    constexpr float Step = 0.5f, Farthest = 6, Group = 2.5f;
    const engine::Camera* camera = engine::Camera::Main();
    const Vec3 toCamera = camera ? camera->Object().Forward() * -1.f : engine::Up;
    const Vec3 right = camera ? camera->Object().Right() : engine::Right, ahead = Cross(right, engine::Up);
    std::vector<Vec3> places;
    const auto fits = [&](Vec3 place) {
        return IsClear(place, toCamera) && std::none_of(places.begin(), places.end(), [&](Vec3 other) {
                   const Vec3 gap = place - other;
                   return engine::Length(gap) < Apart ||
                          (std::abs(Dot(gap, right)) < Beside && std::abs(Dot(gap, ahead)) < Behind);
               });
    };
    for (const RoleBase* hero : heroes) {
        const Vec3 here = hero->Object().Position(), middle = places.empty() ? here : places.front();
        std::optional<Vec3> found;
        if (Distance(here, middle) < Group && fits(here)) found = here;
        for (float distance = Step; !found && distance <= Farthest; distance += Step) {
            for (float angle = 0; !found && angle < 360; angle += 22.5f) {
                const Vec3 wanted = middle + engine::AngleAxis(angle, engine::Up) * engine::Forward * distance;
                const auto place = The<engine::Navigation>().Nearest(wanted, 0.3f);
                if (place && fits(*place) && CanWalk(here, *place)) found = place;
            }
        }
        places.push_back(found.value_or(here));
    }
    return places;
}

}
