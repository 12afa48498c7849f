#include "engine/world/world.h"
#include "tests/engine/base/beat.h"

using namespace engine;

namespace {

using ObjectTest = BaseTest;

struct Teller : Component {
    static std::string Told;
    void OnCreate() override { Told += "c"; }
    void OnEnable() override { Told += "e"; }
    void OnStart() override { Told += "s"; }
    void OnStep(float) override { Told += "."; }
    void OnDisable() override { Told += "d"; }
    void OnDestroy() override { Told += "x"; }
    Scope& Mine() { return m_Scope; }
};
std::string Teller::Told;

void Step()
{
    The<Clock>().BeginFrame(1 / 60.f);
    while (The<Clock>().NextStep()) The<World>().Step(1 / 60.f);
    The<World>().EndFrame();
}

TEST_F(ObjectTest, HooksFollowTheObjectsLife)
{
    Teller::Told.clear();
    World& world = The<World>();
    SceneObject& parent = world.Make("parent");
    SceneObject& child = world.Begin("child", &parent);
    Teller& teller = child.Add<Teller>();
    EXPECT_EQ(Teller::Told, "");
    world.Complete(child);
    EXPECT_EQ(Teller::Told, "ce");
    Step(), Step();
    EXPECT_EQ(Teller::Told, "ces..");
    parent.SetActive(false);
    EXPECT_FALSE(teller.Mine().IsOpen());
    Step();
    parent.SetActive(true);
    EXPECT_TRUE(teller.Mine().IsOpen());
    Step();
    EXPECT_EQ(Teller::Told, "ces..de.");
    const Ref<SceneObject> reference = &child;
    parent.Destroy();
    EXPECT_FALSE(reference);
    EXPECT_EQ(world.Find("child"), nullptr);
    Step();
    EXPECT_EQ(Teller::Told, "ces..de.dx");
}

TEST_F(ObjectTest, PlacesFollowTheParent)
{
    World& world = The<World>();
    SceneObject& parent = world.Make("parent");
    SceneObject& child = world.Make("child", &parent);
    child.SetLocalPosition({0, 0, 1});
    parent.SetPosition({5, 0, 0});
    parent.SetRotation(Euler(0, 90, 0));
    EXPECT_LT(Distance(child.Position(), {6, 0, 0}), 1e-5f);
    child.SetParent(nullptr);
    EXPECT_LT(Distance(child.Position(), {6, 0, 0}), 1e-5f);
    child.SetParent(&parent);
    child.SetPosition({5, 2, 0});
    EXPECT_LT(Distance(child.LocalPosition(), {0, 2, 0}), 1e-5f);
    EXPECT_EQ(world.Find("/parent/child"), &child);
    EXPECT_EQ(child.Child("../child"), &child);
    EXPECT_THROW(child.Need<Teller>(), std::runtime_error);
}

}
