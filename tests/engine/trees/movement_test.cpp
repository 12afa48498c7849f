/*
 * Runs the movement tasks of behaviour trees on a flat navigation mesh and checks where the actor
 * goes, how it turns and what it sees. StartTree puts the task under test at the front of a
 * sequence that ends with Count, so a variable "Done" above 0 tells that the task has ended. The
 * tests step the world first and the trees after it. Count has to be registered before StartTree
 * reads a tree that uses it.
 */
#include "engine/trees/movement.h"

#include "engine/trees/tasks.h"
#include "engine/trees/tree.h"
#include "engine/world/nav_mesh.h"
#include "engine/world/physics.h"
#include "tests/engine/world/world_test.h"

using namespace engine;

namespace {

struct MovementTest : WorldTest {
    SceneObject& Actor = World.Make("actor");
    SceneObject& Goal = World.Make("goal");

    MovementTest()
    {
        NavMeshSource source;
        const Vec3 a{-20, 0, -20}, b{20, 0, -20}, c{20, 0, 20}, d{-20, 0, 20};
        // Two triangles that share the edge from a to c form a square field of 40 by 40 around the
        // origin.
        source.Ground = {a, b, c, a, c, d};
        The<Navigation>().SetMesh(NavMesh::Read("field", BakeNavMesh(source)));
        Goal.SetPosition({0, 0, 10});
    }
    Tree& StartTree(const char* task, const char* variables = R"("Goal": null, "Seen": null)")
    {
        Tree& tree = Actor.GetOrAdd<Tree>();
        // The Seek in the middle follows "Seen". While that is null it ends at once, and the
        // sequence goes on to Count in the same step.
        tree.Install(ReadTree(std::string(R"({"variables": {"Done": 0, )") + variables + R"(}, "tree": [)" + task +
                              R"(, {"Seek": {"target": "$Seen"}}, {"Count": "$Done"}]})"));
        // "Goal" is null in the text, so it is filled in before Start, when the first task may
        // already need it.
        tree.Set("Goal", Ref<SceneObject>(&Goal));
        tree.Start();
        return tree;
    }
    // Returns `max` if the tree does not get to Count in time.
    int StepsUntilDone(int max = 900)
    {
        Tree& tree = Actor.Need<Tree>();
        int steps = 0;
        for (; *tree.Get<int>("Done") == 0 && steps < max; ++steps) {
            Step();
            The<Trees>().Step();
        }
        return steps;
    }
};

struct Count : Action<SceneObject> {
    Shared<int> Done;
    void Fields(Archive& a) override { a("Done", Done); }
    void OnStart() override { Done = Done + 1; }
};

TEST_F(MovementTest, SeekFollowsItsTarget)
{
    The<Tasks>().Add<Count>("Count");
    auto& agent = Actor.Add<NavAgent>();
    StartTree(R"({"Seek": {"target": "$Goal", "speed": 5, "arriveDistance": 1}})");
    // One second at speed 5 covers about half of the 10 units to the goal, so the agent is still
    // moving at full speed.
    for (int i = 0; i < 60; ++i) {
        Step();
        The<Trees>().Step();
    }
    EXPECT_NEAR(Length(agent.Velocity()), 5, 0.2f);
    // The target moves during the walk, so the agent must change its path to stop 1 unit from the
    // new place.
    Goal.SetPosition({10, 0, 0});
    StepsUntilDone();
    EXPECT_NEAR(Distance(Actor.Position(), {10, 0, 0}), 1, 0.2f);
    EXPECT_TRUE(agent.IsStopped());
}

TEST_F(MovementTest, TurnsByMaxAnglePerStep)
{
    The<Tasks>().Add<Count>("Count");
    Actor.Add<NavAgent>();
    Actor.SetRotation(Euler(0, 95, 0));
    StartTree(R"({"RotateTowards": {"target": "$Goal"}})");
    Step();
    The<Trees>().Step();
    EXPECT_NEAR(Yaw(Actor.Forward()), 85, 0.1f);
    EXPECT_EQ(1 + StepsUntilDone(), 10); // turning 95° takes 10 steps of at most 10°; the last step also sets Done
    EXPECT_NEAR(Yaw(Actor.Forward()), 0, 1.1f);

    Actor.SetRotation(Euler(0, 95, 0));
    Goal.SetPosition(Actor.Position()); // no direction to turn to
    StartTree(R"({"RotateTowards": {"target": "$Goal"}})");
    StepsUntilDone();
    EXPECT_NEAR(Yaw(Actor.Forward()), 95, 0.1f);
}

TEST_F(MovementTest, WithinDistanceDoesNotSeeThroughWalls)
{
    The<Tasks>().Add<Count>("Count");
    Actor.Add<NavAgent>();
    Goal.SetTag("Player");
    Goal.SetLayer("Player");
    Goal.Add<SphereCollider>();
    Tree& tree = StartTree(R"({"WithinDistance": {"objectLayerMask": ["Player"], "distance": 9, "lineOfSight": true,
        "returnedObject": "$Seen"}})",
                           R"("Seen": null)");
    const auto seen = [&] {
        Step();
        The<Trees>().Step();
        return tree.Get<Ref<SceneObject>>("Seen")->Get();
    };
    // The goal is 10 away, just outside the distance of 9. At 8 it is found.
    EXPECT_EQ(seen(), nullptr);
    Goal.SetPosition({0, 0, 8});
    EXPECT_EQ(seen(), &Goal);
    // After its success the tree has gone on to Seek. Starting again takes it back to
    // WithinDistance.
    tree.Stop();
    tree.Start();
    SceneObject& wall = World.Make("wall");
    wall.SetPosition({0, 0, 4});
    // The wall stands halfway to the goal, which is still within the distance, so only the line of
    // sight can fail.
    wall.Add<BoxCollider>().SetSize({4, 4, 1});
    EXPECT_EQ(seen(), nullptr);
}

}
