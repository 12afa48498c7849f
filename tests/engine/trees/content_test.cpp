#include "engine/trees/definition.h"
#include "tests/engine/trees/grove.h"
#include "tests/engine/trees/puppet.h"

#include <fstream>
#include <sstream>

using namespace engine;

namespace {

std::optional<std::string> ReadContent(const std::string& name)
{
    std::ifstream file("content/trees/" + name + ".json");
    std::ostringstream text;
    text << file.rdbuf();
    return file ? std::optional(text.str()) : std::nullopt;
}

// The trees of the game, played by stand-ins.
struct ContentTreesTest : TreeTest {
    puppet::Puppet* Who = nullptr;
    Tree* Mind = nullptr;
    SceneObject& Foe = The<World>().Make("foe");

    ContentTreesTest() { puppet::Register(The<Tasks>()); }

    void Plant(const std::string& name)
    {
        std::vector<TreeProblem> problems;
        const auto definition = engine::ReadTree(name, ReadContent, The<Tasks>(), problems);
        for (const TreeProblem& problem : problems)
            ADD_FAILURE() << problem.File << ".json:" << problem.Line << ": " << problem.Text;
        ASSERT_TRUE(definition);
        const auto entry = std::make_shared<detail::AssetEntry>(
            detail::AssetEntry{name, std::make_shared<TreeAsset>(TreeAsset{definition})});
        SceneObject& object = The<World>().Make(name);
        Who = &object.Add<puppet::Puppet>();
        Mind = &object.Add<Tree>();
        Mind->Install(Asset<TreeAsset>(Loading(), entry));
        Mind->Start();
    }
    std::string After(float seconds)
    {
        Who->Played.clear();
        for (int i = 0; i < int(seconds * 60); ++i) Tick();
        return Who->Played;
    }
};

TEST_F(ContentTreesTest, Zombie)
{
    Plant("zombie");
    if (!Who) return;
    const auto strike = [&](const char* kind) { Mind->Send("BeingAttacked", std::make_shared<std::string>(kind)); };
    EXPECT_EQ(After(0.3f), " Show");
    EXPECT_FALSE(Who->IsActive);
    EXPECT_EQ(After(1), " Idle"); // nobody there
    EXPECT_TRUE(Who->IsActive);
    Who->Foe = &Foe, Who->Near = 20;
    EXPECT_EQ(After(1.5f), " Walk");
    strike("NORMAL");
    EXPECT_EQ(After(0.5f), " Hit Walk");
    Who->Near = 6;
    EXPECT_EQ(After(0.5f), " Run");
    Who->Near = 1;
    EXPECT_EQ(After(0.45f), " Atk"); // the moment of the hit is at 40 % of the clip, the stand-in plays it whole
    strike("NORMAL");                // does not disarm it
    EXPECT_EQ(After(0.1f), " hit");
    strike("BLAST");
    EXPECT_EQ(After(1), " KO Up");
    Who->Near = 1.8f;
    Mind->Pause();
    EXPECT_EQ(After(1), "");
    Mind->Resume();
    Who->Charm = &Foe;
    EXPECT_EQ(After(1), " Walk");
    Who->Charm = nullptr, Who->Near = 1;
    EXPECT_EQ(After(0.4f), " Atk");
    Who->IsDead = true;
    EXPECT_EQ(After(1), " Die gone");
    EXPECT_FALSE(Mind->IsRunning());
}

TEST_F(ContentTreesTest, EliteAndBoss)
{
    for (const auto& [name, skill] : {std::pair("mechman", 31011), std::pair("doctor", 1001)}) {
        Plant(name);
        if (!Who) return;
        EXPECT_EQ(After(0.4f), " Show") << name;
        Who->Foe = &Foe, Who->Near = 20;
        EXPECT_EQ(After(1), " Run") << name;
        EXPECT_TRUE(Who->IsBorn || Who->IsActive) << name;
        Who->Near = 2;
        EXPECT_EQ(After(0.1f), " Atk") << name;
        Who->SkillIsReady = true; // one that he does not know is none
        EXPECT_EQ(After(0.5f), " Atk") << name;
        Who->Skill = skill; // the blow is finished first
        EXPECT_EQ(After(0.3f), "") << name;
        EXPECT_EQ(After(0.4f), " Skill_1") << name;
        Who->Foe = nullptr; // what it began it finishes
        EXPECT_EQ(After(1), " blast Idle") << name;
        Who->IsDead = true;
        EXPECT_EQ(After(1), " Die gone") << name;
    }
}

TEST_F(ContentTreesTest, Heroes)
{
    The<Trees>().Set("DistanceStartMove", 1.f);
    Plant("1001-lead");
    if (!Who) return;
    EXPECT_EQ(After(0.1f), " idle");
    Who->IsMoving = true;
    EXPECT_EQ(After(0.1f), " run");
    Who->Foe = &Foe, Who->Near = 10;
    EXPECT_EQ(After(0.1f), " aim"); // seen, not yet in reach
    Who->Near = 5;
    EXPECT_EQ(After(0.25f), " aim shot aim");
    Who->IsMoving = false, Who->SkillIsReady = true;
    EXPECT_EQ(After(0.1f), " skill stand shot stand"); // when it is due, running or not
    Mind->Stop();

    Plant("1001-follow"); // `Near` is also the way to its place
    Who->Near = 3;
    EXPECT_EQ(After(0.1f), " run");
    Who->Near = 0.7f; // it set out, so it goes on until it is there
    Who->IsMoving = true;
    EXPECT_EQ(After(0.1f), " run");
    Who->IsMoving = false;
    EXPECT_EQ(After(0.1f), " idle");
}

}
