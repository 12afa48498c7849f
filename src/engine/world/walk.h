#pragma once
#include "engine/base/math.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What a walkable mesh is baked from, for figures of radius 0.4 and height 1.8 that step 0.3 high and climb 40°.
struct WalkSource {
    using Outline = std::vector<Vec2>; // convex, seen from above (x, z), not yet widened; either way round
    struct Link {
        Vec3 From, To;
        bool IsBothWays = true;
    };
    std::vector<Vec3> Ground;       // triangles, three corners each, either way round
    std::vector<Outline> Blocked;   // houses and the like, which nobody ever enters
    std::vector<Outline> Obstacles; // of NavObstacles: patches that are closed while one is on
    std::vector<Link> Links;
};

// The bytes of a WalkMesh. Any thread; the same source gives the same bytes.
std::string BakeWalk(const WalkSource& source);

// A baked mesh. Reading it needs no run.
struct WalkMesh {
    std::string Bytes;
    static std::shared_ptr<WalkMesh> Read(const std::string& name, std::string_view bytes); // an asset
};

// Questions to a mesh outside of a run, for the checks of scenes.
class WalkProbe {
public:
    explicit WalkProbe(const WalkMesh& mesh); // all obstacles open
    ~WalkProbe();
    std::optional<Vec3> Nearest(Vec3 point, float distance) const;
    bool HasWay(Vec3 from, Vec3 to) const; // all the way

private:
    struct Inner;
    std::unique_ptr<Inner> m_Inner;
};

}
