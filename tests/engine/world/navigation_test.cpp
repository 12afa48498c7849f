#include "engine/world/nav_mesh.h"
#include "engine/world/navigation.h"
#include "tests/engine/world/world_test.h"

using namespace engine;

namespace {

// A walkable area of 40 × 40 m, divided by a wall with a gate at the origin. Behind the wall is a ledge 2 m high with
// a link down.
struct NavigationTest : WorldTest {
    NavigationTest()
    {
        NavMeshSource source;
        const auto plate = [&](float near, float far, float height) {
            const Vec3 a{-20, height, near}, b{20, height, near}, c{20, height, far}, d{-20, height, far};
            source.Ground.insert(source.Ground.end(), {a, b, c, a, c, d});
        };
        plate(-20, 20, 0);
        plate(20, 30, 2);
        source.Blocked = {{{-21, -0.5f}, {-2, -0.5f}, {-2, 0.5f}, {-21, 0.5f}},
                          {{2, -0.5f}, {21, -0.5f}, {21, 0.5f}, {2, 0.5f}}};
        source.Obstacles = {{{-2, -0.5f}, {2, -0.5f}, {2, 0.5f}, {-2, 0.5f}}};
        source.Links = {{{0, 2, 21}, {0, 0, 19}, false}};
        The<Navigation>().SetMesh(NavMesh::Read("yard", BakeNavMesh(source)));
    }
    NavAgent& Agent(Vec3 position)
    {
        SceneObject& object = World.Make("agent");
        object.SetPosition(position);
        return object.Add<NavAgent>();
    }
    int StepsUntil(const std::function<bool()>& isDone, int max = 2000)
    {
        int steps = 0;
        while (!isDone() && steps < max) {
            Step();
            ++steps;
        }
        return steps;
    }
};

TEST_F(NavigationTest, AgentsTurnWalkAndStopAtTheirDestination)
{
    NavAgent& agent = Agent({-10, 0, -10});
    EXPECT_TRUE(agent.IsOnMesh());
    agent.SetDestination({-10, 0, 10});
    EXPECT_FALSE(agent.HasArrived());
    Step(60);
    EXPECT_NEAR(Length(agent.Velocity()), 3.5f, 0.1f);
    EXPECT_LT(Angle(agent.Object().Forward(), agent.Velocity()), 5);
    agent.Stop();
    const Vec3 stopped = agent.Object().Position();
    Step(10);
    EXPECT_EQ(agent.Object().Position(), stopped);
    agent.SetDestination({-10, 0, 10}); // the same destination, to continue after Stop
    const int steps = 60 + StepsUntil([&] { return agent.HasArrived(); });
    EXPECT_NEAR(steps, 29.5f / 3.5f * 60, 60); // the path leads around the wall
    EXPECT_LT(Distance(agent.Object().Position(), {-10, 0, 10}), 0.11f);
    agent.SetStoppingDistance(3);
    agent.SetDestination({0, 0, 10});
    StepsUntil([&] { return agent.HasArrived(); });
    Step(30);
    EXPECT_NEAR(Distance(agent.Object().Position(), {0, 0, 10}), 3, 0.3f);

    // A destination inside the wall: the agent walks to the nearest point that it can reach.
    agent.SetStoppingDistance(0);
    agent.SetDestination({-10, 0, 0.2f});
    StepsUntil([&] { return agent.HasArrived(); });
    EXPECT_NEAR(agent.Object().Position().Z, 1, 0.2f);
}

TEST_F(NavigationTest, AgentsContinueAfterTheGameMovesThem)
{
    NavAgent& agent = Agent({-10, 0, -10});
    agent.SetDestination({-10, 0, -5});
    agent.Object().SetPosition({10, 0, -10.5f});
    Step(3);
    EXPECT_NEAR(agent.Object().Position().X, 10, 0.3f); // after the jump, the agent continues from the new position
    EXPECT_LT(agent.Velocity().X, -0.5f);
    EXPECT_FALSE(agent.Warp({50, 0, 0}));
    EXPECT_TRUE(agent.Warp({21.2f, 0, 10}));
    EXPECT_NEAR(agent.Object().Position().X, 19.4f, 0.1f);

    agent.Object().SetPosition({50, 0, 0});
    Step();
    EXPECT_FALSE(agent.IsOnMesh());
    agent.SetDestination({0, 0, 5});
    Step(5);
    EXPECT_EQ(agent.Object().Position(), Vec3(50, 0, 0));
    agent.Object().SetPosition({5, 0, 5});
    Step();
    EXPECT_TRUE(agent.IsOnMesh());

    // An agent moved against a wall slides along it.
    NavAgent& hero = Agent({5, 0, 3});
    for (int i = 0; i < 120; ++i) {
        hero.Move({0.05f, 0, -0.05f});
        Step();
    }
    EXPECT_NEAR(hero.Object().Position().Z, 1, 0.2f);
    EXPECT_NEAR(hero.Object().Position().X, 11, 0.2f);
}

TEST_F(NavigationTest, ObstaclesCloseGatesWhileEnabled)
{
    std::vector<Vec3> corners;
    auto& navigation = The<Navigation>();
    EXPECT_EQ(navigation.FindPath({0, 0, -5}, {0, 0, 5}, corners), PathKind::Complete);
    EXPECT_EQ(corners.size(), 2u);
    EXPECT_EQ(navigation.FindPath({0, 0, -5}, {0, 9, 50}, corners), PathKind::None);
    NavAgent& agent = Agent({0, 0, -6});
    agent.SetDestination({0, 0, 6});
    Step(20);
    auto& gate = World.Make("gate").Add<NavObstacle>();
    gate.SetEnabled(false);
    gate.SetSize({4, 2, 1});
    gate.SetEnabled(true);
    EXPECT_EQ(navigation.FindPath({0, 0, -5}, {0, 0, 5}, corners), PathKind::Partial);
    Step(300);
    EXPECT_LT(agent.Object().Position().Z, -0.6f);
    EXPECT_TRUE(agent.HasArrived()); // the agent stopped at the nearest point that it can reach
    gate.Object().SetActive(false);
    StepsUntil([&] { return agent.Object().Position().Z > 0; }, 100);
    EXPECT_GT(agent.Object().Position().Z, 0);
    StepsUntil([&] { return agent.HasArrived(); });
    EXPECT_NEAR(agent.Object().Position().Z, 6, 0.11f);
}

TEST_F(NavigationTest, AgentsCrossLinksOrWaitAtThem)
{
    NavAgent& agent = Agent({0, 2, 25});
    agent.SetDestination({0, 0, 10});
    StepsUntil([&] { return agent.IsOnLink(); });
    EXPECT_NEAR(agent.LinkStart().Y, 2, 0.1f);
    EXPECT_LT(Distance(agent.LinkEnd(), {0, 0, 19}), 0.2f);
    agent.SetCrossesLinks(false);
    const Vec3 waiting = agent.Object().Position();
    Step(20);
    EXPECT_EQ(agent.Object().Position(), waiting);
    EXPECT_TRUE(agent.IsOnLink() && agent.IsOnMesh());
    agent.CompleteLink();
    EXPECT_FALSE(agent.IsOnLink());
    EXPECT_LT(Distance(agent.Object().Position(), {0, 0, 19}), 0.2f);
    StepsUntil([&] { return agent.HasArrived(); });
    EXPECT_NEAR(agent.Object().Position().Z, 10, 0.11f);

    NavAgent& other = Agent({3, 2, 25});
    other.SetDestination({0, 0, 10});
    StepsUntil([&] { return other.HasArrived(); });
    EXPECT_LT(Distance(other.Object().Position(), {0, 0, 10}), 0.8f); // the first agent stands at the destination
}

// A new agent can get the index of an agent that is crossing a link. It must not take over the path of that agent.
TEST_F(NavigationTest, AgentOnALinkDoesNotMoveNewAgents)
{
    NavAgent& drops = Agent({0, 2, 24});
    drops.SetDestination({0, 0, 10});
    StepsUntil([&] { return drops.IsOnLink(); });
    NavAgent& comes = Agent({-15, 0, -10});
    Step(60);
    EXPECT_LT(Distance(comes.Object().Position(), {-15, 0, -10}), 0.1f);
    EXPECT_FALSE(drops.IsOnLink());
    comes.SetDestination({-15, 0, -5});
    StepsUntil([&] { return comes.HasArrived(); }, 300);
    EXPECT_LT(Distance(comes.Object().Position(), {-15, 0, -5}), 0.11f);
}

// An agent whose speed is 0 must not start to cross a link: it would never finish and would block other agents.
TEST_F(NavigationTest, AgentHeldAtALinkDoesNotBlockOthers)
{
    const auto arrives = [this](bool isHeld) {
        NavAgent& agent = Agent({0, 2, 26});
        agent.SetDestination({0, 0, 10});
        if (isHeld) {
            StepsUntil([&] { return agent.Object().Position().Z < 22; });
            agent.SetSpeed(0);
            Step(60);
            EXPECT_GT(agent.Object().Position().Z, 21);
            agent.SetSpeed(3.5f);
        }
        const int steps = StepsUntil([&] { return agent.HasArrived(); }, 600);
        agent.Object().Destroy();
        Step();
        return steps < 600;
    };
    EXPECT_TRUE(arrives(true));
    EXPECT_TRUE(arrives(true));
    EXPECT_TRUE(arrives(false));
}

TEST_F(NavigationTest, BossHeroAndBodiesAreNotPushed)
{
    NavAgent& boss = Agent({0, 0, 10});
    boss.SetPriority(20);
    NavAgent& hero = Agent({5, 0, 10});
    hero.Move({0.01f, 0, 0});
    const Vec3 bossPlace = boss.Object().Position(), heroPlace = hero.Object().Position();
    NavAgent& body = Agent({-5, 0, 10}); // a hero who was knocked down
    body.SetEnabled(false);
    body.Object().Add<NavObstacle>();
    const Vec3 bodyPlace = body.Object().Position();
    std::vector<NavAgent*> crowd;
    for (int i = 0; i < 12; ++i) {
        crowd.push_back(&Agent({-9 + float(i % 4), 0, 8 + float(i) / 3}));
        crowd.back()->SetDestination({9, 0, 10});
    }
    float min = 1e9f;
    for (int i = 0; i < 400; ++i) {
        Step();
        for (const NavAgent* one : crowd) {
            for (const Vec3 position : {bossPlace, heroPlace, bodyPlace})
                min = std::min(min, Distance(one->Object().Position(), position));
        }
    }
    EXPECT_EQ(boss.Object().Position(), bossPlace);
    EXPECT_EQ(hero.Object().Position(), heroPlace);
    EXPECT_EQ(body.Object().Position(), bodyPlace);
    EXPECT_GT(min, 0.4f); // two radii are 0.6 m: agents may overlap a little, but not walk through each other
    for (const NavAgent* one : crowd) EXPECT_GT(one->Object().Position().X, 7);
}

// The path leads along a wall, and a boss blocks the space next to the wall.
TEST_F(NavigationTest, AgentsPassABossOnTheFreeSide)
{
    for (const float fromWall : {0.f, 0.4f, 0.8f}) {
        NavAgent& boss = Agent({-10, 0, 1 + fromWall});
        boss.Object().SetLocalScale({3, 3, 3});
        boss.SetPriority(10);
        NavAgent& agent = Agent({-14, 0, 1});
        agent.SetDestination({-6, 0, 1});
        EXPECT_LT(StepsUntil([&] { return agent.HasArrived(); }, 400), 300); // the agent needs 140 steps with no boss
        boss.Object().Destroy();
        agent.Object().Destroy();
        Step();
    }
}

TEST_F(NavigationTest, CrowdSurroundsItsTargetEvenly)
{
    const Vec3 centre{8, 0, 10};
    Agent(centre).Move({0, 0, 0.01f}); // the hero, who cannot be pushed
    std::vector<NavAgent*> crowd;
    for (int i = 0; i < 60; ++i) {
        crowd.push_back(&Agent({-18 + float(i % 10) * 0.7f, 0, 5 + float(i) / 6}));
        crowd.back()->SetStoppingDistance(1);
        crowd.back()->SetDestination(centre);
    }
    Step(720);
    int quarters[4]{}, inRing = 0;
    for (size_t i = 0; i < crowd.size(); ++i) {
        const Vec3 position = crowd[i]->Object().Position(), offset = position - centre;
        EXPECT_LT(Length(offset), 5);
        EXPECT_GT(Length(offset), 0.7f);
        inRing += crowd[i]->HasArrived();
        if (Length(offset) < 1.3f) ++quarters[(offset.X > 0 ? 1 : 0) + (offset.Z > 0 ? 2 : 0)];
        for (size_t j = 0; j < i; ++j) EXPECT_GT(Distance(position, crowd[j]->Object().Position()), 0.45f);
    }
    EXPECT_GE(inRing, 7);
    for (const int quarter : quarters) EXPECT_GE(quarter, 1);
}

}
