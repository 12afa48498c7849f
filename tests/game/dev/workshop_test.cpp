/*
 * Tests the tools that developers use beside the game: the workshop scene with its scripts, the
 * page of platform calls, the checker and the view for street scenes, and the search for changed
 * test switches. SceneRunner starts an App without a window, loads one scene and advances it only
 * when a test asks for frames; meanwhile it collects the log, which is where many scripts show
 * their effect. The remaining tests build a few objects by hand, start a real battle or work on
 * files alone.
 */
#include "engine/app/scenes.h"
#include "engine/draw/camera.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "engine/world/physics.h"
#include "engine/world/world.h"
#include "game/battle/combat/damage_control.h"
#include "game/core/asset_names.h"
#include "game/dev/press.h"
#include "game/dev/scene_checker.h"
#include "game/dev/scene_config_views.h"
#include "game/dev/scene_view.h"
#include "game/dev/test_scripts.h"
#include "game/dev/workshop_scripts.h"
#include "game/run/register.h"
#include "pack/players_file.h"
#include "tests/engine/base/base_test.h"
#include "tests/game/battle/battle_game.h"
#include "tests/pack/folder.h"

#include <gtest/gtest.h>

using namespace game;
using engine::SceneObject;
using engine::World;

namespace {

// A scene without a game.
struct SceneRunner {
    std::vector<std::string> Lines;
    std::unique_ptr<engine::App> App;

    explicit SceneRunner(const std::string& scene)
    {
        // Set before the App is made, so the lines of its start are collected too. A line of level
        // Warning or above fails the test. The call returns the listener it replaces, which the
        // destructor puts back.
        m_PreviousListener = engine::ListenToLog([this](const engine::LogLine& line) {
            EXPECT_LT(line.Severity, engine::Level::Warning) << line.Text;
            Lines.push_back(line.Text);
        });
        engine::RunOptions options{.HasWindow = false, .Seed = 1, .Content = {"build/assets"}};
        options.Begin = BeginScene;
        App = std::make_unique<engine::App>(options);
        const Loading loading = The<engine::Scenes>().Load(AssetUtility::GetSceneAsset(scene));
        while (!loading.IsDone()) Frames(1);
        Frames(10);
    }
    ~SceneRunner()
    {
        // The App ends while the listener is still set, so its last lines are checked as well. The
        // listener uses this object and must be replaced before the members are gone.
        App = nullptr;
        engine::ListenToLog(m_PreviousListener);
    }
    void Frames(int count) const
    {
        for (int i = 0; i < count; ++i) App->Frame(1 / 60.f);
    }
    void Touch(const char* object, int frames = 3)
    {
        const SceneObject& touched = *The<World>().Find(object);
        // Touches are given in screen coordinates, so a point 0.8 above the object's origin is
        // projected through the main camera. It is computed once: the release happens at the same
        // place even if the object has moved.
        const Vec3 at = engine::Camera::Main()->ToScreen(touched.Position() + Vec3{0, 0.8f, 0});
        The<engine::Input>().Feed({.Kind = engine::InputEvent::Type::TouchDown, .Position = {at.X, at.Y}});
        Frames(frames);
        The<engine::Input>().Feed({.Kind = engine::InputEvent::Type::TouchUp, .Position = {at.X, at.Y}});
        Frames(2);
    }
    bool HasSaid(const std::string& part) const
    {
        return std::any_of(Lines.begin(), Lines.end(),
                           [&](const std::string& line) { return line.find(part) != line.npos; });
    }

private:
    std::function<void(const engine::LogLine&)> m_PreviousListener;
};

}

TEST(Workshop, EachScriptWorks)
{
    SceneRunner runner("Workshop");
    const auto& world = The<World>();
    // Find returns null for a name it does not find, and inactive objects count as not found, as
    // "Memory" shows below. Use this only for objects that are active.
    const auto object = [&](const char* name) -> SceneObject& { return *world.Find(name); };
    EXPECT_TRUE(runner.HasSaid("ZombieAhead angle = "));
    EXPECT_FALSE(world.Find("Memory")) << "inactive until a developer activates it";

    const auto& crate = object("Whole").Need<engine::MeshRenderer>();
    EXPECT_TRUE(crate.IsEnabled());
    runner.Touch("Breakable");
    EXPECT_EQ(object("Breakable").Need<DamageControl>().Hp(), 80);
    runner.Touch("Hero");
    EXPECT_TRUE(object("Ring").Need<engine::ParticleSystem>().IsPlaying());
    // The line about the raycast is demanded only if a widget lies at this point; without one, the
    // check passes.
    EXPECT_TRUE(runner.HasSaid("raycastResult:") || !The<engine::Gui>().WidgetAt({450, 900}));

    const float before = object("Glider").Position().X;
    runner.Frames(60);
    EXPECT_GT(object("Glider").Position().X, before + 1);
    EXPECT_FALSE(crate.IsEnabled()) << "the barrel has reached it";

    // No release follows, so S stays down for all 90 frames, which is one and a half seconds.
    The<engine::Input>().Feed({.Kind = engine::InputEvent::Type::KeyDown, .Key = engine::KeyCode::S});
    runner.Frames(90);
    EXPECT_FALSE(object("Flames").Need<engine::ParticleSystem>().IsPlaying());

    EXPECT_EQ(TestProfile::SizeText(1023), "1023 B");
    // Units step by 1024, and two decimals appear from KB on: 1536 / 1024 = 1.50. The cast to
    // size_t in the next check keeps 5 << 30 from overflowing an int.
    EXPECT_EQ(TestProfile::SizeText(1536), "1.50 KB");
    EXPECT_EQ(TestProfile::SizeText(size_t(5) << 30), "5.00 GB");
}

TEST(Workshop, EachPlatformCallHasAButtonAndPrintsItsAnswer)
{
    SceneRunner runner("Platform");
    engine::Widget& page = The<engine::Gui>().Root().At("Platform");
    EXPECT_TRUE(runner.HasSaid("products, first com.talvora.cinderhold."));
    engine::Widget& calls = page.At("calls");
    runner.Frames(20); // new buttons ignore touches for a moment
    for (int i = 0; i < calls.CellCount(); ++i) {
        // Without this, a title logged by an earlier button could satisfy the check for the
        // current one.
        runner.Lines.clear();
        PressWidget(calls.Cell(i));
        runner.Frames(5);
        EXPECT_TRUE(runner.HasSaid(calls.Cell(i).At("title").Text()));
    }
    const std::string& answers = page.At("answers").Text();
    // The answers on the workshop page must include these two. The first one means "payment cancelled": without a
    // display, every payment is cancelled.
    for (const char* answer : {"支付取消", "these words may be used"})
        EXPECT_NE(answers.find(answer), answers.npos) << answers;
    EXPECT_NE(page.At("messageText").Text().find("name: Test"), std::string::npos);
}

TEST(Streets, ContainAllConfiguredObjects) { EXPECT_EQ(CheckScenes({.Content = {"build/assets"}}, {}), 0); }

TEST(Streets, ViewRemovesMissingObjectsAndHidesModels)
{
    const engine::TemporaryFolder folder;
    engine::App app({.HasWindow = false, .Begin = [](engine::App&) { RegisterAll(); }});
    auto& world = The<World>();
    auto& fence = world.Make("Fence");
    // The collider is an object of its own, tied to the fence by its name: hiding "Fence" in the
    // view must also disable the collider of "Fence_Collider".
    auto& wall = world.Make("Fence_Collider").Add<engine::BoxCollider>();
    world.Make("North");
    // An inactive child of 碰撞体, so the view has to find blockers that an ordinary search by name
    // would not return.
    world.Make("hidden", &world.Make("碰撞体")).SetActive(false);

    SaveChapterModeBaseConfigInfo record;
    record.commonInfo.modeNameList = {"Fence", "Gone"};
    // Only "hidden" is a blocker, so "North" is removed.
    record.commonInfo.bossWarInfo.closeIntersectionNameList = {"hidden", "North"};
    record.commonInfo.bornInfoList = {{"North", EnemyBronType::CLIMBOUT, "Nowhere", EnemyRallyType::RUN}};
    ShowChapterModeBaseConfigInfo view;
    for (int again = 0; again < 2; ++again) LoadInfo(view, record); // loading twice changes nothing
    const auto saved = SaveInfo<SaveChapterModeBaseConfigInfo>(view).commonInfo;
    EXPECT_EQ(saved.modeNameList, Texts{"Fence"});
    EXPECT_EQ(saved.bossWarInfo.closeIntersectionNameList, Texts{"hidden"});
    ASSERT_EQ(saved.bornInfoList.size(), 1u);
    // Joins both names to check them at once: no object is called "Nowhere", so the rally point is
    // saved empty, while the entry itself stays because "North" exists.
    EXPECT_EQ(saved.bornInfoList[0].bornGroupName + saved.bornInfoList[0].rallyPointName, "North");
    EXPECT_EQ(saved.bornInfoList[0].bornType, EnemyBronType::CLIMBOUT);

    view.showInfo.OnRefresh();
    EXPECT_FALSE(fence.IsActive() || wall.IsEnabled());
    view.showInfo.modeList = {};
    view.showInfo.OnRefresh();
    EXPECT_TRUE(fence.IsActive());
    EXPECT_FALSE(wall.IsEnabled()) << "disabled until ReSet is called";
    // Hides the fence again while its collider is still disabled from the first time. ReSet must
    // then bring back both, although the fence is still in the list.
    view.showInfo.modeList.Objects = {&fence};
    view.showInfo.OnRefresh();
    view.showInfo.ReSet();
    EXPECT_TRUE(fence.IsActive() && wall.IsEnabled());
}

TEST(Workshop, TestFigureStopsWhenBattleBegins)
{
    battles::BattleGame game;
    SceneObject& object = The<World>().Make("Figure");
    // The battle loads another scene, which would otherwise remove the object and leave the
    // reference to its component dangling for the last check.
    The<World>().KeepAfterUnload(object);
    const engine::Component& figure = object.Add<PlayerControlTest>();
    game.Run(0.1f);
    EXPECT_TRUE(figure.IsEnabled());
    game.Fight(1011);
    EXPECT_FALSE(figure.IsEnabled());
}

TEST(PlayersFile, RefusesSwitches)
{
    EXPECT_EQ(pack::ChangedTestSettings("build/assets"), std::vector<std::string>{});
    const TestFolder folder;
    // Being named in the file is not enough to be reported: IsGuide is written as false and does
    // not appear in the expected list, while the other two do.
    folder.Write("Assets/GameMain/Configs/test.txt", R"({"IsGuide":false,"RoleStopFire":true,"TestChapters":[1]})");
    EXPECT_EQ(pack::ChangedTestSettings(folder.Path), (std::vector<std::string>{"RoleStopFire", "TestChapters"}));
}
