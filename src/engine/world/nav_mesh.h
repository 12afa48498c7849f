#pragma once
#include "engine/base/math.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The input for baking a walkable mesh. The mesh suits characters with a radius of 0.4 m and a height of 1.8 m, who
// climb steps of 0.3 m and slopes of 40°.
struct NavMeshSource {
    using Outline = std::vector<Vec2>; // convex, seen from above (x, z), in its real size; clockwise or anticlockwise
    struct Link {
        Vec3 From, To;
        bool IsBothWays = true;
    };
    std::vector<Vec3> Ground;       // triangles with three corners each, in any orientation
    std::vector<Outline> Blocked;   // houses and other areas that are never walkable
    std::vector<Outline> Obstacles; // areas that can be closed later by a NavObstacle
    std::vector<Link> Links;
};

// Returns the bytes of a walkable mesh. Can be called on any thread. The same source always gives the same bytes.
std::string BakeNavMesh(const NavMeshSource& source);

// A baked walkable mesh. It can be read without a running game.
struct NavMesh {
    std::string Bytes;
    static std::shared_ptr<NavMesh> Read(const std::string& name, std::string_view bytes); // reads an asset
};

// Finds points and paths on a walkable mesh without a running game. Used to check scenes.
class NavMeshQuery {
public:
    explicit NavMeshQuery(const NavMesh& mesh); // treats the areas of all obstacles as walkable
    ~NavMeshQuery();
    std::optional<Vec3> Nearest(Vec3 point, float distance) const;
    bool HasPath(Vec3 from, Vec3 to) const; // true: a path leads all the way from `from` to `to`

private:
    struct Inner;
    std::unique_ptr<Inner> m_Inner;
};

}
