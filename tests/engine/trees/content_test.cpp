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
