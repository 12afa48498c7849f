/*
 * Checks the life of scene objects and their components: the order of lifecycle calls, positions
 * below a parent, changes to the tree during a call, error logging, templates and scenes. The
 * component types defined here record what the world does to them, and the tests compare that
 * record with an expected string, running frames with Step in between. LifecycleRecorder keeps its
 * record in a static string that its instances share, so a test that reads it has to clear it
 * first.
 */
#include "engine/base/registry.h"
#include "engine/world/template.h"
#include "tests/engine/world/world_test.h"

using namespace engine;

namespace {

using ObjectTest = WorldTest;

struct LifecycleRecorder : Component {
    static std::string Calls;
    void OnCreate() override { Calls += "c"; }
    void OnEnable() override { Calls += "e"; }
    void OnStart() override { Calls += "s"; }
    void OnStep(float) override { Calls += "."; }
    void OnDisable() override { Calls += "d"; }
    void OnDestroy() override { Calls += "x"; }
    Scope& Mine() { return m_Scope; }
};
std::string LifecycleRecorder::Calls;

TEST_F(ObjectTest, ComponentsAreCalledInOrder)
{
    LifecycleRecorder::Calls.clear();
    SceneObject& parent = World.Make("parent");
    // BeginObject leaves the object unfinished, so a component can be added before any of its
    // functions run. CompleteObject then calls OnCreate and OnEnable.
    SceneObject& child = World.BeginObject("child", &parent);
    LifecycleRecorder& recorder = child.Add<LifecycleRecorder>();
    EXPECT_EQ(LifecycleRecorder::Calls, "");
    World.CompleteObject(child);
    EXPECT_EQ(LifecycleRecorder::Calls, "ce");
    Step();
    Step();
    // OnStart comes in the first step, directly before the first OnStep: the two steps add "s."
    // and ".".
    EXPECT_EQ(LifecycleRecorder::Calls, "ces..");
    parent.SetActive(false);
    EXPECT_FALSE(recorder.Mine().IsOpen());
    Step();
    parent.SetActive(true);
    EXPECT_TRUE(recorder.Mine().IsOpen());
    Step();
    // The step while the parent is hidden adds nothing. Showing it again repeats OnEnable but
    // neither OnCreate nor OnStart.
    EXPECT_EQ(LifecycleRecorder::Calls, "ces..de.");
    const Ref<SceneObject> reference = &child;
    parent.Destroy();
    // References and searches must lose the object at once, before the next step runs.
    EXPECT_FALSE(reference);
    EXPECT_EQ(World.Find("child"), nullptr);
    Step();
    EXPECT_EQ(LifecycleRecorder::Calls, "ces..de.dx");
}

TEST_F(ObjectTest, PositionsFollowTheParent)
{
    SceneObject& parent = World.Make("parent");
    SceneObject& child = World.Make("child", &parent);
    child.SetLocalPosition({0, 0, 1});
    parent.SetPosition({5, 0, 0});
    parent.SetRotation(Euler(0, 90, 0));
    // The turn by 90 degrees about Y takes the local offset (0, 0, 1) to (1, 0, 0); with the
    // parent at (5, 0, 0) this gives (6, 0, 0). Changing the parent afterwards keeps this world
    // position.
    EXPECT_LT(Distance(child.Position(), {6, 0, 0}), 1e-5f);
    child.SetParent(nullptr);
    EXPECT_LT(Distance(child.Position(), {6, 0, 0}), 1e-5f);
    child.SetParent(&parent);
    child.SetPosition({5, 2, 0});
    // (5, 2, 0) minus the parent's (5, 0, 0) is (0, 2, 0). This offset lies on the axis of the
    // turn, so the rotation does not change it.
    EXPECT_LT(Distance(child.LocalPosition(), {0, 2, 0}), 1e-5f);
    EXPECT_EQ(World.Find("/parent/child"), &child);
    EXPECT_EQ(child.Find("../child"), &child);
    EXPECT_THROW(child.Need<LifecycleRecorder>(), std::runtime_error);
}

struct Caller : Component {
    std::function<void()> WhenDisabled, WhenDestroyed;
    void OnDisable() override
    {
        if (WhenDisabled) WhenDisabled();
    }
    void OnDestroy() override
    {
        if (WhenDestroyed) WhenDestroyed();
    }
};

TEST_F(ObjectTest, ComponentsMayRemoveObjectsWhileCalled)
{
    SceneObject& parent = World.Make("parent");
    SceneObject& leaver = World.Make("leaver", &parent);
    SceneObject& stays = World.Make("stays", &parent);
    const Ref<SceneObject> last = &World.Make("last", &parent);
    auto& caller = leaver.Add<Caller>();
    // Takes the object out of the parent's children while SetActive is still going through them.
    caller.WhenDisabled = [&] { leaver.SetParent(nullptr); };
    parent.SetActive(false);
    EXPECT_TRUE(leaver.IsActive());
    // `parent` also disables its other children, although `leaver` left during the call
    EXPECT_FALSE(stays.IsActive());
    EXPECT_FALSE(last->IsActive());

    caller.WhenDisabled = nullptr;
    // Destroys a sibling in the middle of the parent's own destruction, which must still reach
    // `last`.
    caller.WhenDestroyed = [&] { stays.Destroy(); };
    leaver.SetParent(&parent);
    parent.Destroy();
    EXPECT_FALSE(last);
    World.EndFrame();
}

TEST_F(ObjectTest, ChildKeepsItsSizeInAParentWithScaleZero)
{
    SceneObject& parent = World.Make("parent");
    SceneObject& child = World.Make("child");
    child.SetPosition({3, 0, 0});
    parent.SetScale({0, 0, 0});
    // A local scale cannot be found by dividing by the parent's zero scale. The child must still
    // have its old size and place once the parent's scale is 1 again.
    child.SetParent(&parent);
    parent.SetScale({1, 1, 1});
    EXPECT_EQ(child.Scale(), Vec3(1, 1, 1));
    EXPECT_EQ(child.Position(), Vec3(3, 0, 0));
}

struct Faulty : Component {
    void OnStep(float) override { Fail("no row 7"); }
};

TEST_F(ObjectTest, ErrorsAreLoggedOnceWithClassFunctionAndObject)
{
    for (const char* name : {"first", "second"}) World.Make(name).Add<Faulty>();
    Step(3);
    // Two objects fail in three steps, six times in all, but one message is logged. It names the
    // object that failed first.
    ASSERT_EQ(Errors.size(), 1u);
    EXPECT_NE(Errors[0].find("Faulty.OnStep: no row 7 (first)"), std::string::npos) << Errors[0];
    Errors.clear();
}

struct Pointer : Component {
    int Number = 0;
    PathRef<> Other;
    std::vector<PathRef<LifecycleRecorder>> Recorders;
    std::string Seen;
    void Fields(Archive& a) override { a("number", Number)("other", Other)("recorders", Recorders); }
    void OnCreate() override
    {
        Seen = Other ? Other->Path() : "none";
        for (const auto& recorder : Recorders) Seen += " " + recorder->Object().Path();
    }
};

TEST_F(ObjectTest, TemplatesCreateObjectsAndScenesRemoveThem)
{
    auto& classes = The<Registry<Component>>();
    classes.Add<Pointer, LifecycleRecorder>();
    const auto box = Template::Read("Box.object", R"({"name":"Box","tag":"Crate","layer":"Enemy","at":[1,2,3],
        "has":[["Pointer",{"number":7,"other":"../Box/A","recorders":["B","/B"]}],["LifecycleRecorder",{}],["Missing",{}]],
        "in":[{"name":"A","off":true,"turn":[0,90,0]},{"name":"B","has":[["LifecycleRecorder",{}]]}]})");
    SceneObject& parent = World.Make("parent");
    // The component passed in comes before those of the template, so it is at index 0. The unknown
    // "Missing" is logged and skipped, which leaves three components.
    SceneObject& made = World.Make(*box, &parent, std::make_unique<LifecycleRecorder>());
    EXPECT_EQ(Errors, std::vector<std::string>{"Box.object: parent/Box: there is no component Missing"});
    Errors.clear();
    EXPECT_FALSE(made.IsActive()); // the caller activates it after setting its position
    made.SetActive(true);
    EXPECT_EQ(made.Components().size(), 3u);
    EXPECT_NE(dynamic_cast<LifecycleRecorder*>(made.Components()[0].get()), nullptr);
    EXPECT_EQ(made.Get<Pointer>()->Number, 7);
    // OnCreate can already follow the references, even to "A", which is switched off. "../Box/A"
    // and "B" start at the object itself, "/B" at the world.
    EXPECT_EQ(made.Get<Pointer>()->Seen, "parent/Box/A parent/Box/B parent/Box/B");
    EXPECT_EQ(made.Position(), Vec3(1, 2, 3));
    EXPECT_FALSE(made.Find("A")->IsActive());
    EXPECT_EQ(World.Find("B"), made.Find("B"));
    // The search by name skips inactive objects, while Find on the parent object still returns
    // "A".
    EXPECT_EQ(World.Find("A"), nullptr);
    EXPECT_EQ(World.FindTagged("Crate"), &made);
    // One recorder was passed in, one is in the box and one in its child "B".
    EXPECT_EQ(World.All<LifecycleRecorder>().size(), 3u);

    // Hide and show the object again, as an entity does. References between its parts must stay valid.
    const Ref<SceneObject> outside = &made;
    made.Reset();
    made.BeginUse();
    EXPECT_EQ(made.Get<Pointer>()->Other.Get(), made.Find("A"));
    // Reset ends references from outside, so an old holder cannot mistake the reused object for
    // the earlier one.
    EXPECT_FALSE(outside);

    // Begins two scenes and ends the second: its objects must be destroyed, except the one that is kept.
    World.BeginScene("first");
    World.MakeScene(*Template::Read("First.scene", R"({"name":"First","in":[
        {"name":"Points","in":[{"name":"A"}]},{"name":"Gate","has":[["Pointer",{"other":"/Points/A"}]]}]})"));
    EXPECT_EQ(World.First<Pointer>(), made.Get<Pointer>());
    EXPECT_EQ(World.Find("Gate")->Get<Pointer>()->Seen, "Points/A");
    // The "A" in the box is inactive, so the short name now leads to the one below "Points".
    EXPECT_EQ(World.Find("Points/A"), World.Find("A"));
    const int second = World.BeginScene("second");
    World.Make("gone");
    World.KeepAfterUnload(World.Make("kept"));
    World.EndScene(second);
    EXPECT_EQ(World.Find("gone"), nullptr);
    EXPECT_NE(World.Find("kept"), nullptr);
    EXPECT_NE(World.Find("Gate"), nullptr);
    // An unknown key such as "colour" is an error and is not ignored.
    EXPECT_THROW(Template::Read("Bad.object", R"({"name":"x","colour":1})"), std::runtime_error);
}

}
