/*
 * Bakes small hand-made scenes, reads the bytes back as a mesh and asks it for near points and
 * paths. The scenes start from a yard whose two plates stay separate until a link joins them.
 * Damaged bytes and impossible sources must throw.
 */
#include "engine/world/nav_mesh.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// 40 × 40 m of flat ground, and a platform 2 m high behind it.
NavMeshSource Yard()
{
    const auto plate = [](NavMeshSource& source, float left, float near, float right, float far, float height) {
        const Vec3 a{left, height, near}, b{right, height, near}, c{right, height, far}, d{left, height, far};
        source.Ground.insert(source.Ground.end(), {a, b, c, a, c, d});
    };
    NavMeshSource source;
    // The plates share the edge at z = 20, but the step of 2 m is too high to walk, so no path
    // connects them.
    plate(source, -20, -20, 20, 20, 0);
    plate(source, -20, 20, 20, 30, 2);
    return source;
}

NavMeshQuery Probe(const NavMeshSource& source) { return NavMeshQuery(*NavMesh::Read("yard", BakeNavMesh(source))); }

TEST(WalkTest, BakedGroundKeepsItsPositionAndHeight)
{
    NavMeshSource source = Yard();
    source.Blocked = {{{-3, -2}, {3, -2}, {3, 2}, {-3, 2}}};
    // The corners of this obstacle are in the opposite order to those of `source.Blocked`. The obstacle only blocks
    // while a NavObstacle is enabled there.
    source.Obstacles = {{{10, -2}, {10, 2}, {14, 2}, {14, -2}}};
    const auto mesh = NavMesh::Read("yard", BakeNavMesh(source));
    const NavMeshQuery probe(*mesh);
    // The points lie on open ground, 1 m from two outer edges, inside the obstacle, which does not
    // block here, and on the platform.
    for (const Vec3 position : {Vec3{5, 0, 7}, Vec3{-19, 0, 19}, Vec3{12, 0, 0}, Vec3{0, 2, 25}}) {
        const auto found = probe.Nearest(position, 1);
        ASSERT_TRUE(found) << position.X << " " << position.Z;
        EXPECT_LT(Distance(*found, position), 1e-4f);
    }
    EXPECT_FALSE(probe.Nearest({0, 0, 0}, 1)); // this point is inside the house
    // This point is 5 m past the edge at x = 20, beyond the search range of 2 m.
    EXPECT_FALSE(probe.Nearest({25, 0, 0}, 2));
    EXPECT_TRUE(probe.HasPath({0, 0, -10}, {0, 0, 10}));
    EXPECT_FALSE(probe.HasPath({0, 0, 10}, {0, 2, 25}));
    // Reading keeps the bytes as they were, and baking the same source again must give the same
    // bytes.
    EXPECT_EQ(mesh->Bytes, BakeNavMesh(source));
}

TEST(WalkTest, LinksConnectSeparateAreasInOneDirection)
{
    NavMeshSource source = Yard();
    source.Links = {{{0, 2, 21}, {0, 0, 19}, false}};
    const NavMeshQuery probe = Probe(source);
    EXPECT_TRUE(probe.HasPath({0, 2, 25}, {0, 0, 10}));
    EXPECT_FALSE(probe.HasPath({0, 0, 10}, {0, 2, 25}));
    // This end is 20 m past the edge of the ground. Baking must fail instead of leaving the link
    // out.
    source.Links[0].To = {40, 0, 0};
    EXPECT_THROW(BakeNavMesh(source), std::runtime_error);
}

TEST(WalkTest, RoofsOfBlockedAreasAreWalkable)
{
    NavMeshSource source = Yard();
    source.Blocked = {{{-3, -2}, {3, -2}, {3, 2}, {-3, 2}}};
    const Vec3 a{-3, 2.6f, -2}, b{3, 2.6f, -2}, c{3, 2.6f, 2}, d{-3, 2.6f, 2};
    source.Ground.insert(source.Ground.end(), {a, b, c, a, c, d});
    // The link is the one way off the roof, so the path down exists and the path back up does not.
    source.Links = {{{0, 2.6f, 1}, {0, 0, 4}, false}};
    const NavMeshQuery probe = Probe(source);
    const auto roof = probe.Nearest({1, 2.6f, 0}, 0.5f);
    ASSERT_TRUE(roof);
    EXPECT_NEAR(roof->Y, 2.6f, 0.06f);
    EXPECT_TRUE(probe.HasPath(*roof, {0, 0, -10}));
    EXPECT_FALSE(probe.HasPath({0, 0, -10}, *roof));
}

TEST(WalkTest, BrokenFilesThrow)
{
    std::string bytes = BakeNavMesh(Yard());
    EXPECT_THROW(NavMesh::Read("short", bytes.substr(0, bytes.size() - 8)), std::runtime_error);
    EXPECT_THROW(NavMesh::Read("empty", ""), std::runtime_error);
    // The length stays right here, so the reader has to notice the wrong size itself.
    bytes[25] = '\x7f'; // damages one of the sizes in the header
    EXPECT_THROW(NavMesh::Read("counts", bytes), std::runtime_error);
    EXPECT_THROW(BakeNavMesh({}), std::runtime_error);
}

}
