#include "tests/engine/trees/tree_fixture.h"

using namespace engine;

namespace {

using NodesTest = TreeTest;

struct Case {
    const char* Tree;
    // For each tick: what changes before it ("x": becomes true, "!x": becomes false), and the calls that it records.
    std::vector<std::pair<const char*, const char*>> Ticks;
};

const Case Cases[] = {
    // A sequence runs the next node in the same tick. When it has ended, it restarts in the next tick.
    {R"([{"Do": "aS"}, {"Do": "b.S"}, {"Do": "cF"}, {"Do": "dS"}])",
     {{"", "+a a -a +b b"}, {"", "b -b +c c -c"}, {"", "+a a -a +b b"}}},
    {R"({"selector": [{"Do": "aF"}, {"Do": "b.S"}, {"Do": "cS"}]})",
     {{"", "+a a -a +b b"}, {"", "b -b"}, {"", "+a a -a +b b"}}},
    // A selector does not interrupt a running branch, even if the condition of an earlier branch becomes true.
    {R"({"selector": [[{"If": "x"}, {"Do": "aS"}], {"Do": "b..S"}]})",
     {{"", "?x +b b"}, {"x", "b"}, {"", "b -b"}, {"", "?x +a a -a"}}},

    // A priority node checks the conditions of earlier branches while a later branch runs. It only interrupts the
    // running branch when an earlier branch reaches its first action.
    {R"({"priority": [[{"If": "x"}, {"If": "y"}, {"Do": "a.S"}], {"Do": "b."}]})",
     {{"", "?x +b b"},
      {"x", "?x ?y b"},
      {"y", "?x ?y -b +a a"},
      {"!x !y", "a -a"}, // no condition is checked, because the first branch already runs
      {"", "?x +b b"}}},
    // If an earlier branch interrupts a running one and then fails, all branches after the failed one are tried
    // again.
    {R"({"priority": [[{"If": "x"}, {"Do": "aF"}], {"If": "y"}, {"Do": "b."}]})",
     {{"", "?x ?y +b b"}, {"x", "?x -b +a a -a ?y +b b"}}},
    // An earlier branch that succeeds with conditions alone also interrupts the running branch.
    {R"([{"priority": [{"If": "x"}, {"Do": "b."}]}, {"Do": "cS"}])", {{"", "?x +b b"}, {"x", "?x -b +c c -c"}}},
    // Interrupted tasks end in the order of the file.
    {R"({"priority": [[{"If": "x"}, {"Do": "c."}], {"parallel": [{"Do": "a."}, [{"Do": "dS"}, {"Do": "b."}]]}]})",
     {{"", "?x +a a +d d -d +b b"}, {"x", "?x -a -b +c c"}}},
    // While a priority node tries an earlier branch, nodes of the types "selector", "not", "try" and "priority" count
    // as conditions. "wait" is an action, so it interrupts the running branch.
    {R"({"priority": [[{"selector": [{"If": "x"}, {"not": {"try": {"If": "y"}}}]}, {"wait": 0}, {"If": "z"}], {"Do": "b."}]})",
     {{"", "?x ?y +b b"}, {"", "?x ?y b"}, {"x", "?x -b ?z +b b"}}},
    {R"({"priority": [[{"If": "x"}, {"priority": [{"If": "y"}, {"Do": "a."}]}], {"Do": "b."}]})",
     {{"", "?x +b b"}, {"x", "?x ?y -b +a a"}, {"", "?y a"}, {"y", "?y -a"}, {"", "?x ?y"}}},
    // An inner priority node still changes its branch while the outer one tries earlier branches.
    {R"({"priority": [[{"If": "x"}, {"Do": "aS"}], {"priority": [[{"If": "y"}, {"Do": "b."}], {"Do": "c."}]}]})",
     {{"", "?x ?y +c c"}, {"y", "?x ?y -c +b b"}, {"x", "?x -b +a a -a"}}},

    {R"([{"try": {"while": [{"If": "x"}, {"not": {"If": "y"}}, {"Do": "a..S"}]}}, {"Do": "bS"}])",
     {{"x", "?x ?y +a a"}, {"", "?x ?y a"}, {"y", "?x ?y -a +b b -b"}, {"!x", "?x +b b -b"}}},
    {R"({"selector": [{"while": [{"If": "x"}, {"Do": "a.F"}]}, {"Do": "bS"}]})",
     {{"x", "?x +a a"}, {"", "?x a -a +b b -b"}}},

    // In a parallel node, ended children wait for the others. One failure makes the node fail, but only when all have
    // ended.
    {R"({"selector": [{"parallel": [{"Do": "aF"}, {"Do": "b.S"}, {"If": "x"}]}, {"Do": "cS"}]})",
     {{"x", "+a a -a +b b ?x"}, {"", "b -b +c c -c"}, {"", "+a a -a +b b ?x"}}},
    {R"([{"parallel": [{"Do": "aS"}, {"Do": "b.S"}]}, {"Do": "c."}])", {{"", "+a a -a +b b"}, {"", "b -b +c c"}}},
    {R"([{"not": {"race": [{"Do": "a."}, {"Do": "b.F"}, {"Do": "c."}]}}, {"Do": "dS"}])",
     {{"", "+a a +b b +c c"}, {"", "a b -b -a -c +d d -d"}}},

    {R"([{"repeat": [{"If": "x"}, {"Do": "a.S"}]}, {"Do": "bS"}])",
     {{"", "?x"}, {"x", "?x +a a"}, {"", "a -a"}, {"", "?x +a a"}}},
    {R"([{"try": {"Do": "aF"}}, {"not": {"Do": "bF"}}, {"not": {"Do": "cS"}}, {"Do": "dS"}])",
     {{"", "+a a -a +b b -b +c c -c"}}},
    {R"([{"wait": 0.05}, {"wait": 0}, {"wait": -1}, {"Do": "aS"}])", {{"", ""}, {"", ""}, {"", ""}, {"", "+a a -a"}}},
};

TEST_F(NodesTest, NodesRunTheExpectedTasks)
{
    for (const Case& testCase : Cases) {
        TrueConditions.clear();
        Tree& tree = StartTree(std::string(R"({"tree": )") + testCase.Tree + "}");
        for (size_t i = 0; i < testCase.Ticks.size(); ++i) {
            for (const std::string_view word : Split(testCase.Ticks[i].first, ' ')) {
                if (word.starts_with('!'))
                    TrueConditions.erase(std::string(word.substr(1)));
                else
                    TrueConditions.insert(std::string(word));
            }
            EXPECT_EQ(Tick(), testCase.Ticks[i].second) << testCase.Tree << " in tick " << i + 1;
        }
        tree.Object().Destroy();
    }
}

TEST_F(NodesTest, RandomChoosesEvenlyAndFinishesItsChoice)
{
    StartTree(R"({"tree": {"random": [{"Do": "a.S"}, {"Do": "bS"}, [{"Do": "cS"}]]}})");
    std::map<std::string, int> drawn;
    for (int i = 0; i < 3000; ++i) ++drawn[Tick().substr(0, 2)];
    // Task "a" runs for two ticks: the record of the first begins with "+a", that of the second with "a ".
    EXPECT_EQ(drawn["a "], drawn["+a"]);
    EXPECT_NEAR(drawn["+a"], 750, 80);
    EXPECT_NEAR(drawn["+b"], 750, 80);
    EXPECT_NEAR(drawn["+c"], 750, 80);
}

// Whatever a task function does to its own tree, each OnStart is followed by exactly one OnEnd, and no function is
// called after that.
TEST_F(NodesTest, HooksMayEndTheirOwnTree)
{
    const char* text =
        R"({"tree": {"priority": [[{"If": "x"}, {"Do": "a.S"}], [{"parallel": [{"Do": "b.."}, {"Do": "c.S"}]}, {"Do": "dS"}]]}})";
    const std::function<void(Tree&)> deeds[] = {
        [](Tree& tree) { tree.Stop(); },
        [](Tree& tree) { tree.Object().SetActive(false); },
        [](Tree& tree) { tree.Object().Destroy(); },
        [](Tree& tree) { tree.Install(ReadTree(R"({"tree": {"Do": "n."}})")); },
        [](Tree& tree) {
            tree.Stop();
            tree.Start();
        },
    };
    for (size_t deed = 0; deed < std::size(deeds); ++deed) {
        for (const std::string hook : {"?x", "+a", "a", "-a", "+b", "b", "-b", "+c", "c", "-c"}) {
            const std::string where = "deed " + std::to_string(deed) + " in " + hook;
            TrueConditions.clear();
            std::map<char, int> open;
            bool isDone = false, isTooMany = false;
            OnTaskCall = [&](Tree& tree, const std::string& log) {
                if (log[0] == '+') isTooMany |= ++open[log[1]] > 1;
                if (log[0] == '-') isTooMany |= --open[log[1]] < 0;
                if (log[0] >= 'a') isTooMany |= open[log[0]] != 1;
                if (log != hook || isDone) return;
                isDone = true;
                deeds[deed](tree);
                EXPECT_EQ(tree.IsRunning(), deed >= 3) << where;
            };
            Tree& tree = StartTree(text);
            const Ref<SceneObject> object = &tree.Object();
            Tick();
            TrueConditions = {"x"};
            for (int i = 0; i < 4; ++i) Tick();
            EXPECT_TRUE(isDone) << where;
            const std::string after = Tick();
            EXPECT_TRUE(deed < 3    ? after.empty()
                        : deed == 3 ? after == "n"
                                    : !after.empty())
                << where << ": " << after;
            if (object) object->Destroy();
            EXPECT_FALSE(isTooMany) << where;
            for (const auto& [name, count] : open) EXPECT_EQ(count, 0) << name << ", " << where;
            OnTaskCall = nullptr;
            Tick();
        }
    }
}

// If a task function pauses its own tree, this only delays the tree: no result is lost, and nothing starts twice.
TEST_F(NodesTest, HooksMayPauseTheirOwnTree)
{
    const char* text = R"({"tree": [
        {"priority": [[{"If": "x"}, {"Do": "aS"}], {"parallel": [{"Do": "b..."}, {"Do": "cF"}]}]},
        {"while": [{"If": "x"}, {"selector": [{"Do": "d.F"}, {"Do": "eS"}]}]}, {"Do": "z."}]})";
    const auto play = [&](const std::string& hook) {
        TrueConditions.clear();
        std::string all;
        bool isDone = false;
        OnTaskCall = [&](Tree& tree, const std::string& log) {
            if (log[0] == '+' || log[0] == '-') all += log;
            if (log == "-c") TrueConditions = {"x"};
            if (log == hook && !isDone) {
                isDone = true;
                tree.Pause();
            }
        };
        Tree& tree = StartTree(text);
        for (int i = 0; i < 10; ++i) {
            Tick();
            if (!tree.IsPaused()) continue;
            EXPECT_EQ(Tick(), "") << hook;
            tree.Resume();
        }
        EXPECT_TRUE(isDone || hook.empty()) << hook;
        OnTaskCall = nullptr;
        tree.Object().Destroy();
        return all;
    };
    EXPECT_EQ(play(""), "+b+c-c-b+a-a+d-d+e-e+z");
    for (const char* hook :
         {"?x", "+a", "a", "-a", "+b", "b", "-b", "+c", "c", "-c", "+d", "d", "-d", "+e", "e", "-e"})
        EXPECT_EQ(play(hook), "+b+c-c-b+a-a+d-d+e-e+z") << hook;
}

}
