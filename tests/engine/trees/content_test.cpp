#include "tests/engine/trees/grove.h"
#include "tests/engine/trees/puppet.h"

using namespace engine;

namespace {

// Runs the game's trees with simple substitutes for its heroes.
struct ContentTreesTest : TreeTest {
    puppet::Puppet* Who = nullptr;
    Tree* Mind = nullptr;
    SceneObject& Foe = The<World>().Make("foe");

    ContentTreesTest() { puppet::Register(The<Tasks>()); }

    void Plant(const std::string& conduct)
    {
        SceneObject& object = The<World>().Make(conduct);
        Who = &object.Add<puppet::Puppet>();
        Mind = &object.Add<Tree>();
        Mind->Install(puppet::HeroTree(conduct));
        Mind->Start();
    }
    std::string After(float seconds)
    {
        Who->Played.clear();
        for (int i = 0; i < int(seconds * 60); ++i) Tick();
        return Who->Played;
    }
};

TEST_F(ContentTreesTest, HeroesMoveAndFight)
{
    The<Trees>().Set("DistanceStartMove", 1.f);
    Plant("lead");
    EXPECT_EQ(After(0.1f), " idle");
    Who->IsMoving = true;
    EXPECT_EQ(After(0.1f), " run");
    Who->Foe = &Foe;
    Who->Near = 10;
    EXPECT_EQ(After(0.1f), " aim"); // the enemy is visible, but out of range
    Who->Near = 5;
    EXPECT_EQ(After(0.25f), " aim shot aim");
    Who->IsMoving = false;
    Who->SkillIsReady = true;
    EXPECT_EQ(After(0.1f), " skill stand shot stand"); // the hero uses the skill as soon as it is ready
    Mind->Stop();

    Plant("follow"); // this tree uses the hero's distance to its position in the team
    Who->Near = 3;
    EXPECT_EQ(After(0.1f), " run");
    Who->Near = 0.7f; // a hero that has begun to move continues until it arrives
    Who->IsMoving = true;
    EXPECT_EQ(After(0.1f), " run");
    Who->IsMoving = false;
    EXPECT_EQ(After(0.1f), " idle");
}

}
