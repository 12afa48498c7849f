/*
 * Checks how running trees handle variables, globals, events, routines, exceptions and pauses.
 * Tests start a tree from a text, advance it with Tick and compare the recorded calls, which shows
 * both what ran and in which order. Tick clears the record first, so calls made between ticks, for
 * example by Stop, have to be read from Calls directly. Tasks must be registered before a text
 * that names them is read.
 */
#include "tests/engine/trees/tree_fixture.h"

using namespace engine;

namespace {

struct Body : Component {
    int Health = 3;
};

using Hit = std::shared_ptr<int>; // tree files cannot contain values of this type

struct Carry : Action<SceneObject> { // each run writes `From` + 1 to `To`
    // A field that the file leaves out keeps a value of its own, so To can be written and read
    // back even without a variable.
    Shared<int> From, To{7};
    Shared<Hit> Blow;
    Shared<Ref<SceneObject>> Target;
    void Fields(Archive& a) override { a("From", From)("To", To)("Blow", Blow)("Target", Target); }
    void OnStart() override
    {
        To = From + 1;
        // "!" means that Blow is set and "@" that Target refers to an object that still exists.
        TreeTest::RecordCall(GetTree(), std::to_string(To) + (Blow.Get() ? "!" : "") + (Target.Get() ? "@" : ""));
    }
};

struct TreesTest : TreeTest {
    // The first task writes Speed back to itself, so Speed grows by one in each run; the second
    // stores the number after it in Count. From 3, the first tick gives "4 5".
    static constexpr const char* Counting = R"({
        "variables": {"Speed": 3, "Count": 0, "Blow": null, "Target": null},
        "tree": [{"Carry": {"From": "$Speed", "To": "$Speed", "Blow": "$Blow", "Target": "$Target"}},
                 {"Carry": {"From": "$Speed", "To": "$Count"}}]})";
    TreesTest()
    {
        auto& tasks = The<Tasks>();
        tasks.Add<Carry>();
        tasks.AddGlobal<int>("Limit");
    }
};

TEST_F(TreesTest, NewTreesKeepOnlyValuesSetByCode)
{
    Tree& tree = The<World>().Make("tree").Add<Tree>();
    tree.Start();
    tree.Set("Speed", 10); // values can be set before a tree is installed
    tree.Set("Nobody", 1.5f);
    EXPECT_EQ(Tick(), "");
    // The asset is kept because the test installs this same one twice.
    const Asset<TreeAsset> counting = ReadTree(Counting);
    tree.Install(counting);
    // The value set earlier replaces the file's 3, while Count keeps its default.
    EXPECT_EQ(*tree.Get<int>("Speed"), 10);
    EXPECT_EQ(*tree.Get<int>("Count"), 0);
    // Speed goes from 10 to 11, and Count becomes 12. The next tick continues from 11.
    EXPECT_EQ(Tick(), "11 12");
    EXPECT_EQ(Tick(), "12 13");
    EXPECT_EQ(*tree.Get<int>("Count"), 13);
    // The tree has no variable of this name, which gives null. A wrong type for an existing
    // variable throws instead.
    EXPECT_EQ(tree.Get<int>("Nobody"), nullptr);
    EXPECT_THROW(tree.Set("Speed", 1.f), std::runtime_error);
    EXPECT_THROW((void)tree.Get<float>("Speed"), std::runtime_error);

    tree.Install(counting); // the same tree is installed again and continues
    SceneObject& target = The<World>().Make("target");
    tree.Set("Blow", std::make_shared<int>(1));
    tree.Set("Target", Ref<SceneObject>(&target));
    EXPECT_EQ(Tick(), "13!@ 14");
    target.Destroy();
    // The reference empties itself when its object is destroyed, so "@" disappears. Blow owns its
    // value and stays.
    EXPECT_EQ(Tick(), "14! 15");

    // Reading the text again makes a different asset, so values written by tasks are lost. Speed
    // returns to the 10 set by code, not to the 14 reached by counting, and Blow is kept as well.
    tree.Install(ReadTree(Counting));
    EXPECT_EQ(Tick(), "11! 12");
    tree.Stop();
    // Stopping also drops the values set by code, so the file's 3 is back and the next run shows
    // no "!".
    EXPECT_EQ(*tree.Get<int>("Speed"), 3);
    tree.Start();
    EXPECT_EQ(Tick(), "4 5");
}

TEST_F(TreesTest, AllTreesReadTheSameGlobals)
{
    The<Trees>().Set("Limit", 20);
    const char* text = R"({"tree": {"Carry": {"From": "$$Limit"}}})";
    StartTree(text);
    StartTree(text);
    EXPECT_EQ(Tick(), "21 21");
    The<Trees>().Set("Limit", 30);
    // Running trees see the new value in their next tick without being installed again.
    EXPECT_EQ(Tick(), "31 31");
    EXPECT_THROW(The<Trees>().Set("Limit", 1.f), std::runtime_error);
}

struct Hurt : Condition<Body> {
    void OnAwake() override
    {
        // The handler runs inside Send, so Health has changed before the next tick. The flag keeps
        // the hit until the tree checks it.
        Listen<int>("Hit", [this](const int& damage) {
            Self().Health -= damage;
            m_IsHit = true;
        });
    }
    // Reading clears the flag, so one hit makes the condition true once.
    bool Check() override { return std::exchange(m_IsHit, false); }

private:
    bool m_IsHit = false;
};

TEST_F(TreesTest, EventsReachOnlyMatchingTasks)
{
    The<Tasks>().Add<Hurt>("Hurt");
    Tree& tree = StartTree(R"({"tree": {"selector": [["Hurt", {"Do": "hS"}], {"Do": "iS"}]}})");
    Tree& bare = StartTree(R"({"tree": {"selector": ["Hurt", {"Do": "nS"}]}})"); // Hurt fails: it needs a Body
    // The Body arrives after the start but before the first tick, early enough for Hurt to find
    // it.
    Body& body = tree.Object().Add<Body>();
    EXPECT_EQ(Tick(), "+i i -i +n n -n");
    tree.Send("Hit", 2);
    bare.Send("Hit", 2);
    // 3 - 2 = 1: the event sent to the other tree does not reach this one.
    EXPECT_EQ(body.Health, 1);
    EXPECT_EQ(Tick(), "+h h -h +n n -n");
    tree.Send("Hit");      // no task listens to "Hit" without a value
    tree.Send("Hit", 1.f); // no task listens to "Hit" with a float
    EXPECT_EQ(body.Health, 1);
}

struct Cast : Action<SceneObject> { // starts a routine of 3 steps; the task itself runs for `Ticks` ticks
    int Ticks = 0;
    void Fields(Archive& a) override { a("Ticks", Ticks); }
    void OnStart() override
    {
        m_Remaining = Ticks;
        Run([this]() -> Routine {
            // Lives in the routine's frame, so "free" is recorded both when the routine finishes
            // and when it is destroyed halfway.
            struct Busy {
                Tree& Of;
                ~Busy() { TreeTest::RecordCall(Of, "free"); }
            } busy{GetTree()};
            for (int i = 1; i <= 3; ++i) {
                co_await NextStep{};
                TreeTest::RecordCall(GetTree(), std::to_string(i));
            }
        });
    }
    // With 0 the task succeeds in its first update; with 9 it runs for nine ticks and succeeds in
    // the tenth.
    Status OnUpdate() override { return m_Remaining-- > 0 ? Status::Running : Status::Success; }

private:
    int m_Remaining = 0;
};

TEST_F(TreesTest, RoutinesContinueAfterTheirTaskUnlessInterrupted)
{
    The<Tasks>().Add<Cast>("Cast");
    const auto other = ReadTree(R"({"tree": {"Do": "n."}})");
    const char* ended = R"({"tree": [{"Cast": 0}, {"Do": "a."}]})";
    {
        Tree& tree = StartTree(ended);
        EXPECT_EQ(Tick(), "+a a");
        EXPECT_EQ(Tick(), "a 1");
        // A pause also holds the routine: the next tick records nothing, and after Resume it goes
        // on with 2.
        tree.Pause();
        EXPECT_EQ(Tick(), "");
        tree.Resume();
        tree.Install(other); // a routine that the old tree started continues to run
        EXPECT_EQ(Tick(), "+n n 2");
        EXPECT_EQ(Tick(), "n 3 free");
        tree.Stop();
    }
    {
        Tree& tree = StartTree(ended);
        Tick();
        Tick();
        Calls.clear();
        // Stop ends the running task and destroys the routine, though the task that started it
        // succeeded long ago.
        tree.Stop();
        EXPECT_EQ(Calls, "-a free");
        EXPECT_EQ(Tick(), "");
    }
    {
        // Cast is still running when x becomes true, so the first branch interrupts it. Its
        // routine is destroyed before the new task starts.
        Tree& tree = StartTree(R"({"tree": {"priority": [[{"If": "x"}, {"Do": "a."}], {"Cast": 9}]}})");
        Tick();
        Tick();
        TrueConditions = {"x"};
        EXPECT_EQ(Tick(), "?x free +a a");
        tree.Stop();
    }
}

struct Bad : Action<SceneObject> {
    std::string Where;
    void Fields(Archive& a) override { a("Where", Where); }
    void OnAwake() override { Throw("awake"); }
    void OnStart() override { Throw("start"); }
    Status OnUpdate() override
    {
        Throw("update");
        return Status::Success;
    }
    void OnEnd() override
    {
        // Recorded before throwing, so that the call shows even when this hook fails.
        TreeTest::RecordCall(GetTree(), "end");
        Throw("end");
    }
    void Throw(const char* hook) const
    {
        if (Where == hook) Fail("it broke in {0}", hook);
    }
};

TEST_F(TreesTest, ThrowingTasksFailAndAreLoggedOnce)
{
    The<Tasks>().Add<Bad>("Bad");
    // A task that fails in OnAwake is neither started nor ended. One that fails in OnStart or
    // OnUpdate is still ended, and the selector moves on to a. An exception in OnEnd comes after
    // the success, which stands, so a does not run.
    const std::pair<const char*, const char*> cases[] = {
        {"awake", "+a a -a"}, {"start", "end +a a -a"}, {"update", "end +a a -a"}, {"end", "end"}};
    for (const auto& [function, calls] : cases) {
        Tree& tree =
            StartTree(Format("{\"tree\":\n {\"selector\": [{\"Bad\": \"{0}\"}, {\"Do\": \"aS\"}]}}", function));
        EXPECT_EQ(Tick(), calls) << function;
        // The calls repeat in the second tick, but the error is not logged again.
        EXPECT_EQ(Tick(), calls) << function;
        ASSERT_EQ(Errors.size(), 1u) << function;
        EXPECT_NE(Errors[0].find("tree.json:2: Bad of tree"), std::string::npos) << Errors[0];
        EXPECT_NE(Errors[0].find(std::string("it broke in ") + function), std::string::npos) << Errors[0];
        Errors.clear();
        tree.Stop();
    }
}

TEST_F(TreesTest, InactiveObjectsRunNoTree)
{
    Tree& tree = StartTree(R"({"tree": {"Do": "a."}})");
    Tree& second = StartTree(R"({"tree": {"Do": "b."}})");
    EXPECT_EQ(Tick(), "+a a +b b"); // tasks run in the order of their start
    Calls.clear();
    // Ends the task at once, outside a tick.
    tree.Object().SetActive(false);
    EXPECT_EQ(Calls, "-a");
    tree.Object().SetActive(true);
    tree.Resume(); // a stopped tree stays stopped
    EXPECT_EQ(Tick(), "b");
    tree.Start();
    tree.Start();
    // The second Start had no effect. The tree now runs after b because it was started later.
    EXPECT_EQ(Tick(), "b +a a");
    second.Pause();
    second.Pause();
    EXPECT_EQ(Tick(), "a");
    second.Start(); // continues a paused tree
    // b continues without a new "+b" and keeps its place before a.
    EXPECT_EQ(Tick(), "b a");
}

}
