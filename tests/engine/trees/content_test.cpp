#include "tests/engine/trees/puppet.h"
#include "tests/engine/trees/tree_fixture.h"

using namespace engine;

namespace {

// Runs the game's trees with simple substitutes for its heroes.
struct ContentTreesTest : TreeTest {
    puppet::Puppet* Hero = nullptr;
    Tree* HeroTree = nullptr;
    SceneObject& Enemy = The<World>().Make("foe");

    ContentTreesTest() { puppet::Register(The<Tasks>()); }

    void StartTree(const std::string& behaviour)
    {
        SceneObject& object = The<World>().Make(behaviour);
        Hero = &object.Add<puppet::Puppet>();
        HeroTree = &object.Add<Tree>();
        HeroTree->Install(puppet::HeroTree(behaviour));
        HeroTree->Start();
    }
    std::string After(float seconds)
    {
        Hero->Played.clear();
        for (int i = 0; i < int(seconds * 60); ++i) Tick();
        return Hero->Played;
    }
};

TEST_F(ContentTreesTest, HeroesMoveAndFight)
{
    The<Trees>().Set("DistanceStartMove", 1.f);
    StartTree("lead");
    EXPECT_EQ(After(0.1f), " idle");
    Hero->IsMoving = true;
    EXPECT_EQ(After(0.1f), " run");
    Hero->Enemy = &Enemy;
    Hero->Distance = 10;
    EXPECT_EQ(After(0.1f), " aim"); // the enemy is visible, but out of range
    Hero->Distance = 5;
    EXPECT_EQ(After(0.25f), " aim shot aim");
    Hero->IsMoving = false;
    Hero->SkillIsReady = true;
    EXPECT_EQ(After(0.1f), " skill stand shot stand"); // the hero uses the skill as soon as it is ready
    HeroTree->Stop();

    StartTree("follow"); // this tree uses the hero's distance to its position in the team
    Hero->Distance = 3;
    EXPECT_EQ(After(0.1f), " run");
    Hero->Distance = 0.7f; // a hero that has begun to move continues until it arrives
    Hero->IsMoving = true;
    EXPECT_EQ(After(0.1f), " run");
    Hero->IsMoving = false;
    EXPECT_EQ(After(0.1f), " idle");
}

}
