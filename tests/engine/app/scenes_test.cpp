/*
 * Tests loading and unloading a scene from a file in a test folder that is mounted as assets. The
 * scene holds one object, thing, with a Starter component, whose flag shows that OnStart has run.
 */
#include "engine/app/scenes.h"

#include "engine/base/assets.h"
#include "engine/base/registry.h"
#include "engine/world/world.h"
#include "tests/engine/app/run.h"
#include "tests/pack/folder.h"

using namespace engine;

namespace {

struct Starter : Component {
    bool HasStarted = false;
    void OnStart() override { HasStarted = true; }
};

struct ScenesTest : RunTest {
    const std::string Name = "Assets/a.scene";
    TestFolder Folder;

    void SetUp() override
    {
        RunTest::SetUp();
        Folder.Write(Name, R"({"name": "a", "in": [{"name": "thing", "has": [["Starter", {}]]}]})");
        The<Assets>().Mount(Folder.Path);
        The<Registry<Component>>().Add<Starter>();
    }
};

}

TEST_F(ScenesTest, LoadingFinishesWhenTheObjectsHaveStarted)
{
    // Objects do not start while the clock is paused, so ten frames must leave the loading
    // unfinished.
    The<Clock>().Pause();
    const Loading loaded = The<Scenes>().Load(Name);
    Frames(10);
    EXPECT_FALSE(loaded.IsDone());
    The<Clock>().Resume();
    while (!loaded.IsDone()) Frames(1, 1 / 144.f);
    EXPECT_TRUE(The<World>().First<Starter>()->HasStarted);
}

TEST_F(ScenesTest, TheLastCallInAFrameIsUsed)
{
    auto& scenes = The<Scenes>();
    scenes.Load(Name);
    Frames(3);
    scenes.Unload(Name);
    scenes.Load(Name);
    // The scene was already loaded, and the Load between the two calls of Unload must not bring it
    // back.
    const Loading unloaded = scenes.Unload(Name);
    Frames(5);
    EXPECT_TRUE(unloaded.IsDone());
    EXPECT_TRUE(scenes.LoadedScenes().empty());
    EXPECT_FALSE(The<World>().Find("thing"));
}
