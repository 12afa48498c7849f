/*
 * Tests how tall pieces of scenery are split, so that the part that hides figures can become
 * transparent while the rest stays in the common model. Pieces are placed with Add,
 * SplitTallPieces takes parts out of the scenery and returns them, and MakeModel builds a model
 * from what is left. The order of the last two calls therefore decides what the model contains.
 */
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
    // The barrier is too low, and the house at 60 fails the condition, so only the first house is
    // split.
    const auto tallPieces = split.SplitTallPieces([](Vec3 point) { return point.X < 20; });
    ASSERT_EQ(tallPieces.size(), 1u);
    EXPECT_GT(Corners(split.MakeModel()) + tallPieces[0].Mesh.Vertices.size(), Corners(whole.MakeModel()))
        << "both parts and the rooms";
    // Looks for a corner near the origin, where the first house stands.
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
    // The lines around this use both the number and the order of the components, so stop if there
    // are not two.
    ASSERT_EQ(shown.Components.size(), 2u);
    ASSERT_TRUE(ReadNumbers(*shown.Components[0].Fields.Find("size"), size));
    EXPECT_GT(size[0], 7) << "contains the whole house";
    EXPECT_GT(size[1], 5);
    EXPECT_GT(size[2], 7);
}

// While a house or a ship is transparent, players must still see that it blocks their way.
TEST(Scenery, TransparentPiecesLeaveTheirOutlineOnTheGround)
{
    const auto isPost = [](const Block& block) { // posts and trunks are too thin to need an outline
        return std::max(block.Max.X - block.Min.X, block.Max.Y - block.Min.Y) < 1.2f;
    };
    for (const Piece& piece : AllPieces()) {
        Scenery scenery;
        scenery.Add(piece, {0, 0}, 0);
        // This does more than answer the question: it also takes the upper parts out, so MakeModel
        // below shows only what stays visible.
        const bool isTall = !scenery.SplitTallPieces([](Vec3) { return true; }).empty();
        if (!isTall || std::all_of(piece.Blocks.begin(), piece.Blocks.end(), isPost)) continue;
        // The limits start reversed, so the first point sets both. If no corner is seen, the size
        // stays negative and the test fails.
        Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f}, lowSeen = low, highSeen = high;
        const auto include = [](Vec2& min, Vec2& max, Vec2 point) {
            min = {std::min(min.X, point.X), std::min(min.Y, point.Y)};
            max = {std::max(max.X, point.X), std::max(max.Y, point.Y)};
        };
        for (const Block& block : piece.Blocks) {
            for (const Vec2 corner : {block.Min, block.Max}) include(low, high, corner);
        }
        const Vec2 size = high - low;
        for (const engine::MeshData& mesh : scenery.MakeModel().Meshes) {
            for (const engine::MeshVertex& vertex : mesh.Vertices) {
                // Corners close to the ground do not count, because something flat does not show
                // that the way is blocked. The Y of a point on the ground is the Z of the model.
                if (vertex.Position.Y > 0.1f) include(lowSeen, highSeen, {vertex.Position.X, vertex.Position.Z});
            }
        }
        // What stays must span more than half of the piece's blocks in both directions: for blocks
        // 8 wide, more than 4.
        EXPECT_GT(highSeen.X - lowSeen.X, size.X / 2) << piece.Name;
        EXPECT_GT(highSeen.Y - lowSeen.Y, size.Y / 2) << piece.Name;
    }
}
