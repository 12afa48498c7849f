/*
 * Tests enemies in large numbers: how a crowd moves and how far its models can be simplified. The
 * first test takes spawn groups from the configuration of a real scene, sends 300 navigation
 * agents to one point and measures overlaps, walls and distribution. The second compares each
 * enemy model with its coarse version.
 */
#include "engine/base/random.h"
#include "engine/base/registry.h"
#include "engine/draw/mesh.h"
#include "engine/world/navigation.h"
#include "engine/world/template.h"
#include "engine/world/world.h"
#include "game/core/asset_names.h"
#include "game/data/sceneconfig/scene_config.h"
#include "game/run/components.h"
#include "tests/engine/base/base_test.h"

using namespace engine;

struct StreetCrowd : BaseTest {};

// 300 enemies run to a hero from all sides of a real scene. All arrive without overlapping or entering a wall, and
// they stand evenly around the hero.
TEST_F(StreetCrowd, CrowdSurroundsHeroWithoutOverlap)
{
    The<Assets>().Mount("build/assets");
    game::RegisterComponents(The<Registry<Component>>());
    auto& world = The<World>();
    world.BeginScene("Street_01");
    world.MakeScene(*The<Assets>().LoadNow<Template>("Assets/GameMain/Scenes/Street_01.scene").Get());
    auto& hero = world.Make("hero").Add<NavAgent>();
    hero.Move({0, 0, 0.01f});
    // Read only after the small move, so it is the place where the agent really stands.
    const Vec3 middle = hero.Object().Position();

    Random dice;
    std::vector<NavAgent*> crowd;
    game::SaveChapterModeBaseConfigInfo street; // contains the names of the spawn groups
    ReadJson(The<Assets>().Bytes(game::AssetUtility::GetSceneConfigAsset(101, "ChapterMode")).value(), street);
    const auto& groups = street.commonInfo.bornInfoList;
    ASSERT_FALSE(groups.empty());
    for (int i = 0; i < 300; ++i) {
        // The remainder deals the enemies out to the spawn groups in turn, so group sizes differ
        // by at most one.
        const SceneObject& group = *world.Find("BornPosRoot/" + groups[size_t(i) % groups.size()].bornGroupName);
        const Vec2 off = dice.InCircle() * 4;
        SceneObject& zombie = world.Make("zombie");
        zombie.SetPosition(group.Children()[0]->Position() + Vec3{off.X, 0, off.Y});
        crowd.push_back(&zombie.Add<NavAgent>());
        crowd.back()->SetSpeed(3);
        crowd.back()->SetStoppingDistance(1);
    }
    const auto overlaps = [&] {
        int pairs = 0;
        for (size_t i = 0; i < crowd.size(); ++i) {
            // j stays below i, so each pair is counted once and no figure is compared with itself.
            // The limit of 0.57 allows three centimetres of contact.
            for (size_t j = 0; j < i; ++j)
                pairs += Distance(crowd[i]->Object().Position(), crowd[j]->Object().Position()) < 0.57f;
        }
        return pairs; // figures overlap if they are closer than 0.6 m, the sum of their radii
    };
    int max = 0;
    for (int step = 0; step < 2400; ++step) {
        // Renews the destination of 30 agents per step, so each agent gets one every ten steps.
        // Step 3, for example, serves agents 3, 13, 23 and so on up to 293.
        for (size_t i = size_t(step) % 10; i < crowd.size(); i += 10) crowd[i]->SetDestination(middle);
        Frame();
        world.StepPhysics(Clock::StepSeconds);
        // The first 1800 steps are for running and settling. After that, 30 samples are taken, and
        // the worst one counts.
        if (step >= 1800 && step % 20 == 0) max = std::max(max, overlaps());
    }
    EXPECT_EQ(max, 0) << "pairs of overlapping figures";
    int sides[8]{};
    for (const NavAgent* one : crowd) {
        const Vec3 position = one->Object().Position(), off = position - middle;
        EXPECT_LT(Length(off), 9);
        const auto ground = The<Navigation>().Nearest(position, 0.5f);
        ASSERT_TRUE(ground);
        EXPECT_LT(Distance(ground->Horizontal(), position.Horizontal()), 0.01f) << "in a wall";
        // Adding 360 keeps the index from becoming negative: a yaw of -10 gives 350 / 45 and
        // sector 7, while 10 gives 370 / 45, which is 8 and wraps to sector 0. Figures further out
        // than four metres are not counted.
        if (Length(off) < 4) ++sides[int((Yaw(off) + 360) / 45) % 8];
    }
    // 17 enemies fit into an eighth of a circle with a radius of four metres.
    for (const int side : sides) EXPECT_NEAR(side, 17, 5);
}

// Distant figures use fewer vertices, but have the same outline and glowing eyes.
TEST_F(StreetCrowd, DistantFiguresHaveFewerCorners)
{
    The<Assets>().Mount("build/assets");
    for (const char* name : {"ZB_Shambler", "ZB_Runner", "ZB_Bruiser"}) {
        const auto model = The<Assets>().LoadNow<ModelData>(Format("Assets/GameMain/Models/{0}.model", name));
        ASSERT_TRUE(model) << name;
        const auto sum = [](const MeshData& mesh) {
            // The start values are inverted so that the first vertex replaces them, which works
            // for coordinates between -9 and 9.
            Vec3 low{9, 9, 9}, high{-9, -9, -9};
            int shining = 0;
            for (const MeshVertex& vertex : mesh.Vertices) {
                low = {std::min(low.X, vertex.Position.X), std::min(low.Y, vertex.Position.Y),
                       std::min(low.Z, vertex.Position.Z)};
                high = {std::max(high.X, vertex.Position.X), std::max(high.Y, vertex.Position.Y),
                        std::max(high.Z, vertex.Position.Z)};
                shining += vertex.Color[3] > 0;
            }
            return std::tuple(low, high, shining);
        };
        size_t corners = 0, far = 0;
        for (const MeshData& whole : model->Meshes) {
            const MeshData coarse = SimplifiedMesh(whole, 0.13f);
            corners += whole.Vertices.size();
            far += coarse.Vertices.size();
            const auto [low, high, shining] = sum(whole);
            const auto [coarseLow, coarseHigh, coarseShining] = sum(coarse);
            EXPECT_LT(Distance(low, coarseLow), 0.15f);
            EXPECT_LT(Distance(high, coarseHigh), 0.15f);
            // Outlines may shift a little, but not a single glowing vertex may get lost.
            EXPECT_EQ(shining, coarseShining);
        }
        // The limit applies to the sum of all meshes of a model: from 1000 vertices, fewer than
        // 900 must remain. A single mesh may shrink less.
        EXPECT_LT(far, corners * 9 / 10) << name;
    }
}
