#include "pack/scenery.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace pack;

namespace {
size_t Corners(const engine::ModelData& model)
{
    size_t sum = 0;
    for (const engine::MeshData& mesh : model.Meshes) sum += mesh.Vertices.size();
    return sum;
}
}

// A house that can hide a figure becomes a separate model. Low or distant pieces stay in the common model.
TEST(Scenery, OnlyPiecesThatHideFiguresCanBecomeTransparent)
{
    const auto place = [](Scenery& scenery) {
        scenery.Add(*FindPiece("house"), {0, 0}, 90);
        scenery.Add(*FindPiece("barrier"), {8, 0}, 0);
        scenery.Add(*FindPiece("house"), {60, 0}, 0);
    };
    Scenery whole, split;
    place(whole);
    place(split);
    const auto tallPieces = split.SplitTallPieces([](Vec3 point) { return point.X < 20; });
    ASSERT_EQ(tallPieces.size(), 1u);
    EXPECT_GT(Corners(split.MakeModel()) + tallPieces[0].Mesh.Vertices.size(), Corners(whole.MakeModel()))
        << "both parts and the rooms";
    const auto isLowestPart = [](const engine::MeshData& mesh) { // this part of the house never becomes transparent
        return std::any_of(mesh.Vertices.begin(), mesh.Vertices.end(), [](const engine::MeshVertex& vertex) {
            return std::abs(vertex.Position.X) < 5 && std::abs(vertex.Position.Z) < 5;
        });
    };
    const engine::ModelData rest = split.MakeModel();
    EXPECT_TRUE(std::any_of(rest.Meshes.begin(), rest.Meshes.end(), isLowestPart));

    const Node shown = tallPieces[0].MakeNode("A/house");
    EXPECT_EQ(shown.Layer, "TransparentObj");
    std::vector<float> size;
    ASSERT_EQ(shown.Components.size(), 2u);
    ASSERT_TRUE(ReadNumbers(*shown.Components[0].Fields.Find("size"), size));
    EXPECT_GT(size[0], 7) << "contains the whole house";
    EXPECT_GT(size[1], 5);
    EXPECT_GT(size[2], 7);
}
