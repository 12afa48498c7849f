/*
 * Checks how texts become a tree: which problems are reported at which file and line, and how
 * files inserted into each other share variables and pass on values or whole nodes. The files are
 * kept in a map from name to text, and the lookup given to ReadTree answers from it, so no tree
 * file comes from disk. Reading begins at the file "t", which inserts the others. The last test
 * also runs the tree it has read.
 */
#include "engine/trees/definition.h"
#include "tests/engine/trees/puppet.h"
#include "tests/engine/trees/tree_fixture.h"

using namespace engine;

namespace {

using Files = std::map<std::string, std::string>;

// The base constructor has already added Do and If, so the texts can mix them with the puppet's
// tasks.
struct TreeFilesTest : TreeTest {
    TreeFilesTest() { puppet::Register(The<Tasks>()); }

    static std::vector<std::string> Problems(const Files& files)
    {
        std::vector<TreeProblem> problems;
        const auto find = [&](const std::string& name) {
            const auto found = files.find(name);
            // An unknown name gives an empty optional, which the reader reports as a missing tree.
            return found == files.end() ? std::nullopt : std::optional(found->second);
        };
        const auto tree = ReadTree("t", find, The<Tasks>(), problems);
        // Holds for each text read here: there is either a tree or at least one problem, never
        // both and never neither.
        EXPECT_EQ(tree == nullptr, !problems.empty());
        std::vector<std::string> lines;
        for (const TreeProblem& problem : problems)
            lines.push_back(Format("{0}:{1}: {2}", problem.File, problem.Line, problem.Text));
        return lines;
    }
};

TEST_F(TreeFilesTest, ReportsEveryProblemWithItsLine)
{
    const std::pair<const char*, const char*> cases[] = {
        {R"({"tree": "Nothing"})", "t:1: there is no task Nothing"},
        {"{\"tree\": [\"EnemyDead\",\n{\"EnemyHurt\": {\"Damage\": 1}}]}",
         "t:2: EnemyHurt: there is no field Damage"},
        {R"({"tree": {"EnemyHurt": 3}})", "t:1: EnemyHurt: DamageInfo: only a variable is allowed here"},
        {R"({"tree": {"EnemyDead": 3}})", "t:1: EnemyDead has no fields"},
        {R"({"tree": {"EnemySetData": 3}})", "t:1: EnemySetData has several fields: name them"},
        {R"({"tree": {"wait": "long"}})", "t:1: wait: seconds: a number was expected"},
        {R"({"tree": {"Do": 7}})", "t:1: Do: Script: a text was expected"},
        {R"({"variables": {"A": null}, "tree": {"Do": "$A"}})",
         "t:1: Do: Script: a variable is not allowed here\nt:1: no field uses the variable A"},
        {R"({"tree": {"wait": "$Rest"}})", "t:1: wait: seconds: there is no variable $Rest"},
        {R"({"tree": {"wait": "$$Rest"}})", "t:1: wait: seconds: there is no global $$Rest"},
        {R"({"tree": {"wait": "$$mainRole"}})",
         "t:1: wait: seconds: $$mainRole is engine::Ref<engine::SceneObject>, not float"},
        {"{\"variables\": {\"A\": null},\n\"tree\": [{\"wait\": \"$A\"},\n{\"is\": \"$A\"}]}",
         "t:3: is: variable: $A is float, not bool"},
        {R"({"variables": {"A": 1}, "tree": {"is": {"$A": "x"}}})",
         "t:1: is, with a number: number: a whole number was expected"},
        {R"({"tree": {"is": {"A": 1}}})", "t:1: is: a variable or one with its number was expected"},
        {"{\"variables\": {\n\"A\": 1}, \"tree\": \"EnemyDead\"}", "t:2: no field uses the variable A"},
        {R"({"variables": {"A": "x"}, "tree": {"wait": "$A"}})", "t:1: variable A: a number was expected"},
        {R"({"variables": {"A": 3}, "tree": {"EnemyHurt": "$A"}})", "t:1: variable A: only null can be written"},
        {R"({"tree": {"SkillChop": "@chop"}})", "t:1: SkillChop: skillData: no task is called chop"},
        {R"({"tree": [{"SkillChop": "@me", "as": "me"}]})",
         "t:1: SkillChop: skillData: the task me has the wrong class"},
        {R"({"tree": [{"wait": 1, "as": "a"}, {"wait": 2, "as": "a"}]})", "t:1: the label a is used twice"},
        {"{\"tree\": {\"while\": [\"EnemyIsDead\",\n\"EnemyDead\",\n{\"wait\": 1}]}}",
         "t:2: EnemyDead is an action among the conditions of while"},
        {R"({"tree": {"while": [{"selector": ["EnemyIsDead", {"random": ["EnemyIsBorn"]}]}, {"wait": 1}]}})",
         "t:1: EnemyIsDead is an action among the conditions of while"},
        {R"({"tree": {"selector": "EnemyDead"}})", "t:1: selector needs a list of nodes"},
        {R"({"tree": {"wait": 1, "is": true}})", "t:1: a node is a task's name, a list, or an object with one name"},
        {R"({"tree": {"tree": "shared/x"}})", "t:1: there is no tree \"shared/x\""},
        {R"({"variable": {}, "tree": "EnemyDead"})", "t:1: \"variable\" is neither \"tree\" nor \"variables\""},
        {R"({})", "t:1: \"tree\" is missing"},
        {"{\"tree\": [\n\"EnemyDead\"", "t:2: unexpected end"},
        {R"({"tree": {"ComparisonDistanceWithResetPoint": {"operation": "Less"}}})",
         "t:1: ComparisonDistanceWithResetPoint: operation: one of LessThan, GreaterThan was expected"},
    };
    // The joined text is compared as a whole, so an additional message fails the case just as a
    // missing one does.
    for (const auto& [text, wanted] : cases) { EXPECT_EQ(Join(Problems({{"t", text}}), "\n"), wanted) << text; }
    // A single call reports all problems of a file.
    EXPECT_EQ(Problems({{"t", "{\"tree\": [\"A\",\n\"B\",\n{\"wait\": \"$C\"}]}"}}).size(), 3u);
}

TEST_F(TreeFilesTest, InsertsOtherFilesAndTheirValues)
{
    // "t" inserts "go" twice with different values, and "go" hands its Clip on to "clip". Both "t"
    // and "go" declare Rest, and both insertions bring the label "same".
    const Files files{
        {"t", R"({"variables": {"Rest": 2}, "tree": [{"tree": "go", "with": {"Clip": "Run", "Wait": "$Rest"}},
                  {"tree": "go", "with": {"Clip": "Walk", "Wait": 1}}]})"},
        {"go", R"({"variables": {"Rest": 5, "Speed": 3}, "tree": [{"wait": "$Wait", "as": "same"}, {"wait": "$Speed"},
                   {"tree": "clip", "with": {"Clip": "$Clip"}}]})"},
        {"clip", R"({"tree": {"EnemyPlayAnimation": {"AnimName": "$Clip"}}})"}};
    // No problem is expected although the label "same" arrives twice: a label must be unique only
    // within one insertion.
    EXPECT_EQ(Problems(files), std::vector<std::string>{});
    std::vector<TreeProblem> problems;
    const auto tree = ReadTree(
        "t", [&](const std::string& name) { return std::optional(files.at(name)); }, The<Tasks>(), problems);
    ASSERT_TRUE(tree);
    const auto* rest = tree->Find("Rest"); // has the value 2 from file "t", not the 5 from the inserted file "go"
    ASSERT_TRUE(rest);
    // The default is stored without its type. Rest is used as the seconds of a wait, so it is a
    // float here even though the file says 2.
    EXPECT_EQ(*static_cast<const float*>(rest->Default.get()), 2);
    // The last leaf comes from the second insertion, whose Clip is "Walk". The cast throws if the
    // leaf is of another class.
    EXPECT_EQ(dynamic_cast<const puppet::EnemyPlayAnimation&>(*tree->Leaves.back().Task).AnimName, "Walk");

    Files broken = files;
    broken["clip"] = "{\"tree\":\n{\"wait\": \"$Clip\"}}";
    EXPECT_EQ(Problems(broken), (std::vector<std::string>{
                                    "clip:2: wait: seconds: a number was expected (used in go.json:2, t.json:1)",
                                    "clip:2: wait: seconds: a number was expected (used in go.json:2, t.json:2)"}));
    // "go" inserts "clip" and "clip" now inserts "go". Reading has to end with a problem instead
    // of going round forever.
    broken["clip"] = R"({"tree": {"tree": "go"}})";
    EXPECT_FALSE(Problems(broken).empty());
    broken = files;
    // "clip" takes only Clip, so the superfluous Speed is reported against "clip", together with
    // the place that passed it.
    broken["t"] = R"({"tree": {"tree": "clip", "with": {"Clip": "Run", "Speed": 1}}})";
    EXPECT_EQ(Problems(broken), std::vector<std::string>{"clip:1: this file does not use $Speed (used in t.json:1)"});
}

TEST_F(TreeFilesTest, FilesCanPassNodesToOtherFiles)
{
    // The list Skills goes through "boss" to "any", where it becomes the children of the selector.
    // Its nodes use $Skill, which only "any" declares, so passed nodes can use variables of the
    // file that receives them.
    Files files{{"t", "{\"tree\": {\"tree\": \"boss\", \"with\": {\"Skills\": [\n"
                      "[{\"is\": {\"$Skill\": 2}}, {\"Do\": \"a\"}],\n"
                      "[{\"is\": {\"$Skill\": 3}}, {\"Do\": \"b\"}]]}}}"},
                {"boss", R"({"tree": {"tree": "any", "with": {"Skills": "$Skills"}}})"},
                {"any", R"({"variables": {"Skill": 3}, "tree": {"selector": "$Skills"}})"}};
    EXPECT_EQ(Problems(files), std::vector<std::string>{});
    std::vector<TreeProblem> problems;
    const auto find = [&](const std::string& name) { return std::optional(files.at(name)); };
    const auto asset = std::make_shared<TreeAsset>(TreeAsset{ReadTree("t", find, The<Tasks>(), problems)});
    auto& tree = The<World>().Make("tree").Add<Tree>();
    tree.Install(Asset<TreeAsset>(Loading(), std::make_shared<detail::AssetEntry>(detail::AssetEntry{"t", asset})));
    tree.Start();
    // Skill starts at 3, so the first list fails and the second runs. The script "b" has neither a
    // dot nor an S, so Do fails in its first tick and records its start, one update and its end.
    EXPECT_EQ(Tick(), "+b b -b");
    tree.Set("Skill", 2);
    EXPECT_EQ(Tick(), "+a a -a");
    // Neither list matches 4, so no Do starts and nothing is recorded.
    tree.Set("Skill", 4);
    EXPECT_EQ(Tick(), "");

    // Turns {"Do": "b"} on the third line of "t" into {"Do": 7}.
    files["t"].replace(files["t"].find("\"b\""), 3, "7"); // the error is reported at the line of the wrong value
    EXPECT_EQ(Problems(files), std::vector<std::string>{"t:3: Do: Script: a text was expected"});
}

}
