#include "engine/app/settings.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/app/values.h"
#include "engine/base/files.h"
#include "engine/draw/camera.h"
#include "engine/draw/context.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "engine/world/world.h"
#include "game/core/common_utility.h"
#include "game/core/form_ids.h"
#include "game/core/scene_events.h"
#include "game/core/setting_keys.h"
#include "game/core/setting_manager.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/lobby/battle_line.h"
#include "game/lobby/chapter_manager.h"
#include "game/lobby/chapter_map.h"
#include "game/lobby/lobby_entry.h"
#include "game/lobby/menue_ready_mask_component.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/player_manager.h"
#include "tests/game/data/put_rows.h"
#include "tests/game/lobby/won_stages.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {
bool EnterAndLeaveBattle(TestGame& game) // starts a battle and returns to the lobby
{
    Fire(EnterToBattle{BattleModeEnum::CHAPTER});
    game.RunTo<ProcedureBattle>();
    Fire(BackToMenu{});
    game.LeaveBattle();
    const bool isBack = game.ToLobby();
    game.Run(0.5f);
    return isBack;
}
}

// A new player sees the first stage in gold on the map, and the gold button that starts it.
TEST(Lobby, FirstStageIsVisibleOnPhonesAndTablets)
{
    for (const auto& [width, height] : {std::pair(720, 1440), std::pair(1536, 2048)}) {
        SCOPED_TRACE(width);
        TestGame game({.HasPicture = true, .Width = width, .Height = height});
        if (!game.App->HasWindow()) GTEST_SKIP() << "no graphics driver";
        game.Run(1.5f);
        game.Picture("lobby_" + std::to_string(width));
        const auto bytes = engine::ReadFile("build/pictures/lobby_" + std::to_string(width) + ".png");
        const auto seen = engine::Picture::Read(*bytes);
        ASSERT_EQ(seen.Width, width);
        const auto isGold = [&, height = height](float x, float y) { // y points up, as in cameras
            const uint8_t* pixel = &seen.Pixels[size_t((height - int(y)) * seen.Width + int(x)) * 4];
            return pixel[0] > 200 && pixel[1] > 120 && pixel[1] < 230 && pixel[2] < 130;
        };
        const engine::Vec3 stage =
            engine::Camera::Main()->ToScreen(The<engine::World>().First<BattleLineManager>()->GetStagePos(1));
        EXPECT_TRUE(isGold(stage.X, stage.Y)) << stage.X << ", " << stage.Y;
        engine::Widget& button = game.At("MenuForm.main.beginBattle");
        auto& gui = The<engine::Gui>();
        const engine::Vec2 edge = gui.ToPixels(button.PointIn(gui.Root(), {20, 66}));
        EXPECT_TRUE(isGold(edge.X, edge.Y)) << edge.X << ", " << edge.Y;
    }
}

TEST(Lobby, MaskClosesAfterItsTimeOrWithAReward)
{
    TestGame game;
    game.Run(1);
    auto& masks = The<MenueReadyMaskComponent>();
    engine::Widget& button = game.At("MenuForm.main.chapterBtn");
    masks.ShowStaticMask(2);
    game.Run(1);
    EXPECT_FALSE(CanPress(button));
    game.Run(1.1f);
    EXPECT_TRUE(CanPress(button));
    masks.ShowStaticMask();
    game.Run(5);
    game.Open(UIFormId::CommonGetRewardForm);
    game.Run(0.5f);
    EXPECT_TRUE(CanPress(game.At("CommonGetRewardForm.window")));
}

// All stages, and the arrow above the next stage, are between the chapter's button and the bar of tasks.
TEST(Lobby, ButtonsCoverNoStage)
{
    for (const int height : {1280, 1440, 1600}) {
        SCOPED_TRACE(height);
        TestGame game({.HasPicture = true, .Height = height});
        if (!game.App->HasWindow()) GTEST_SKIP() << "no graphics driver";
        auto& gui = The<engine::Gui>();
        const auto edge = [&](const char* button, bool isLower) { // y points up, as in cameras
            engine::Widget& widget = game.At(button);
            return gui.ToPixels(widget.PointIn(gui.Root(), {0, isLower ? widget.Height() : 0})).Y;
        };
        const float top = edge("MenuForm.main.chapterBtn", true), bottom = edge("MenuForm.main.survive", false);
        const auto* line = The<engine::World>().First<BattleLineManager>();
        for (int stage = 1; stage <= line->Count(); ++stage) {
            const engine::Vec3 position = line->GetStagePos(stage);
            const engine::Vec3 nearEdge = position - engine::Vec3{0, 0, 0.52f}; // edge of the next stage's point
            EXPECT_GT(engine::Camera::Main()->ToScreen(nearEdge).Y, bottom) << stage;
            EXPECT_LT(engine::Camera::Main()->ToScreen(position + engine::Vec3{0, 4.5f, 0}).Y, top) << stage;
        }
    }
}

TEST(Lobby, ButtonsOpenTheirPages)
{
    TestGame game;
    game.Open(UIFormId::MenuForm, MenuPanelIndexEnum::Role); // code can also open locked pages
    game.Run(0.3f);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::RoleForm));
    game.Press("MenuForm.bottomCom.battle");
    game.Press("MenuForm.bottomCom.role"); // locked: shows a tip and changes nothing
    EXPECT_EQ(game.At("MenuForm.bottomCom.battle").PageIndex(), 2);
    EXPECT_FALSE(game.At("MenuForm.main.switchDiff").IsVisible());
    game.Press("MenuForm.main.chapterBtn");
    game.Run(0.3f);
    EXPECT_EQ(game.At("ChapterSelectForm.chapterList").CellCount(), 3);
    EXPECT_EQ(game.At("ChapterSelectForm.chapterList.1").PageIndex(), 2);
    game.Press("ChapterSelectForm.btnReturn");

    WinAllBefore(2011);
    ASSERT_TRUE(EnterAndLeaveBattle(game));
    EXPECT_EQ(game.At("MenuForm.main.beginBattle").PageIndex(), 0); // page 0: the button says "next"
    game.Press("MenuForm.main.beginBattle");
    game.Press("MenuForm.main.beginBattle"); // an impatient player presses the button again
    game.Run(2.5f);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::MenuReadyBattleForm));
    EXPECT_EQ(game.At("MenuForm.main.beginBattle").PageIndex(), 1);
    EXPECT_EQ(The<ChapterMap>().Scene().ChapterIndex(), 2);
    game.Press("MenuForm.main.switchDiff.normal"); // the button of the normal stages switches to the hard stages
    game.Run(1);
    EXPECT_EQ(The<ChapterMap>().GetSelectDiff(), StageDifficulty::Hard);

    The<ChapterManager>().SetCurrentStage(1012); // as after a battle in a hard stage
    ASSERT_TRUE(EnterAndLeaveBattle(game));
    EXPECT_EQ(game.At("MenuForm.main.switchDiff").PageIndex(), 2);
    EXPECT_EQ(game.At("MenuForm.main.chapterBtn.stage").Text(),
              engine::Format("0 / {0}", GetDRChapterStageList(1, 2).size()));
}

// The player switches the difficulty while the camera moves to the next chapter, and then switches back.
TEST(Lobby, SwitchingDifficultyStopsTheCamera)
{
    TestGame game;
    auto& map = The<ChapterMap>();
    WinAllBefore(2011);
    map.InitSceneCtrl(); // as when the lobby opens
    game.RunUntil([&] { return map.BattleLineLoadComplet(); });
    game.Run(0.5f);
    const auto camera = [] { return engine::Camera::Main()->Object().Position(); };
    const engine::Vec3 first = camera();
    const auto chapter = [&] { return game.At("MenuForm.main.chapterBtn.chapter").Text(); };
    EXPECT_EQ(chapter(), engine::Text("text_name_chapter_1")); // names the chapter that the map still shows
    game.Press("MenuForm.main.beginBattle");
    game.Run(0.5f);
    EXPECT_NE(camera(), first);
    game.Press("MenuForm.main.switchDiff.normal");
    game.Run(1);
    const engine::Vec3 hard = camera();
    game.Run(2);
    EXPECT_EQ(camera(), hard);
    EXPECT_EQ(map.Scene().ChapterIndex(), 1);
    game.Press("MenuForm.main.switchDiff.diff");
    game.Run(1);
    EXPECT_EQ(map.Scene().ChapterIndex(), 2);
    EXPECT_EQ(game.At("MenuForm.main.beginBattle").PageIndex(), 1);
    EXPECT_NEAR(camera().X - first.X, 24, 0.1f); // the camera is above the second map
    EXPECT_EQ(chapter(), engine::Text("text_name_chapter_2"));
}

// A feature adds an entry, which appears when its function is unlocked.
TEST(Lobby, EntriesFollowTheirConditions)
{
    int entered = 0, clicked = 0, left = 90;
    const auto add = [](LobbySlot slot, int order, UIFormId form, std::function<void()> click = {}) {
        LobbyEntry entry{.Slot = slot, .Order = order, .Form = form, .TextKey = "text_settings_title"};
        entry.Picture = "main_btn_test";
        entry.RedDot = 1002;
        entry.OnClick = std::move(click);
        The<LobbyEntries>().Add(entry);
    };
    const auto prepare = [&] {
        add(LobbySlot::Right, 4, UIFormId::ChapterSelectForm);
        add(LobbySlot::Right, 1, UIFormId::SettingForm, [&] { ++clicked; });
        add(LobbySlot::Right, 2, UIFormId(9999)); // a form that does not exist
        The<LobbyEntries>().Add({.Slot = LobbySlot::Left, .Form = UIFormId::SettingForm, .Title = [&] {
                                     return std::to_string(left--);
                                 }});
        add(LobbySlot::BesideStart, 1, UIFormId::ChapterSelectForm, [&] { ++clicked; });
        add(LobbySlot::OpensWithLobby, 1, UIFormId::Undefined, [&] { ++entered; });
    };
    TestGame game({.HasPicture = true, .Prepare = prepare});
    const std::string right = "MenuForm.main.top.right";
    EXPECT_EQ(entered, 1);
    EXPECT_FALSE(game.At(right).IsVisible());
    Edit(GetDRGameBasic()).SidebarUnlock = {1};
    The<FunctionUnlockManager>().FunctionUnlockCheck();
    game.Run(1);
    const auto title = [&] { return engine::ToInt(game.At("MenuForm.main.top.left.first.name").Text()); };
    const int before = title();
    game.Run(2);
    EXPECT_EQ(title(), before - 2);                         // the title is updated once per second
    EXPECT_EQ(game.At(right + ".itemList").CellCount(), 2); // the settings button that `prepare` added, and the bag
    if (game.App->HasWindow()) game.Picture("lobby_sides");
    game.Press(right + ".itemList.0");
    EXPECT_EQ(clicked, 1);
    EXPECT_FALSE(game.At("MenuForm.main.offLine").IsVisible());
    game.Press("MenuForm.main.survive");
    EXPECT_EQ(clicked, 2);
    game.Press(right + ".unfoldBtn");
    EXPECT_FALSE(game.At(right + ".itemList").IsVisible());
    game.Press(right + ".first");
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::ChapterSelectForm));
}

// When all stages of one difficulty are won, a red dot and the text of the main button lead to the other difficulty.
TEST(Lobby, CompletedDifficultyLeadsToTheOther)
{
    TestGame game;
    for (const DRChapterStage* stage : engine::Rows<DRChapterStage>().All()) {
        if (stage->StageDifficulty == 1) The<ChapterManager>().StagePass(stage->Id);
    }
    ASSERT_TRUE(EnterAndLeaveBattle(game));
    EXPECT_EQ(game.At("MenuForm.main.switchDiff").PageIndex("leadsTo"), 2);
    EXPECT_EQ(game.At("MenuForm.main.beginBattle.title").Text(), engine::Text("text_main_prompt_Clearance_2"));
    game.Press("MenuForm.main.switchDiff.normal");
    game.Run(1);
    EXPECT_EQ(game.At("MenuForm.main.switchDiff").PageIndex("leadsTo"), 0);
    EXPECT_EQ(game.At("MenuForm").PageIndex("canBattle"), 1);
}

// With everything passed, the main button opens the tower.
TEST(Lobby, MainButtonOpensTowerWhenAllStagesArePassed)
{
    TestGame game;
    for (const DRChapterStage* stage : engine::Rows<DRChapterStage>().All())
        The<ChapterManager>().StagePass(stage->Id);
    The<PlayerManager>().AddPlayerExp(100000);
    ASSERT_TRUE(EnterAndLeaveBattle(game));
    EXPECT_FALSE(game.At("MenuForm.main.beginBattle").IsVisible());
    game.Press("MenuForm.main.tower");
    game.Run(0.5f);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::TrialLandForm));
}

// The map marks each defeated boss with a skull, and all skulls have the same size.
TEST(Lobby, DefeatedBossesAreMarked)
{
    TestGame game;
    WinAllBefore(1061);
    ASSERT_TRUE(EnterAndLeaveBattle(game));
    game.Run(3);
    int marks = 0;
    const auto& map = The<engine::World>().First<BattleLineManager>()->Object();
    for (const engine::SceneObject* mark : map.Children()) {
        if (!mark->IsActive() || !mark->Find("Skull")) continue;
        ++marks;
        EXPECT_NEAR(mark->Scale().X, 1, 0.01f);
    }
    EXPECT_EQ(marks, 2); // two defeated bosses: the Doctor, and the boss of 1-10
}

// A touch on a passed or locked stage of the map shows a tip. A touch on the next stage opens its page.
TEST(Lobby, TouchedStagesOpenOrShowATip)
{
    TestGame game;
    WinAllBefore(1031);
    ASSERT_TRUE(EnterAndLeaveBattle(game));
    std::string tip;
    engine::Scope events;
    events.On<UIFlyTextEventArgs>([&](const UIFlyTextEventArgs& event) { tip = event.Content; });
    const auto touch = [&](int stage) {
        using EventType = engine::InputEvent::Type;
        const engine::Vec3 seen = engine::Camera::Main()->ToScreen(The<ChapterMap>().Scene().GetStagePos(stage));
        for (const EventType type : {EventType::TouchDown, EventType::TouchUp})
            The<engine::Input>().Feed({.Kind = type, .Position = {seen.X, seen.Y}});
        game.Run(0.5f);
    };
    touch(1);
    EXPECT_EQ(tip, engine::Text("text_main_prompt_passed", GetDRChapterStage(1011).StageTitle));
    touch(5);
    EXPECT_EQ(tip, engine::Text("text_chapter_prompt_unlockstage"));
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::MenuReadyBattleForm));
    touch(3);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::MenuReadyBattleForm));
}

// A locked tab shows what unlocks it. A newly unlocked tab is marked until the player opens it.
TEST(Lobby, LockedTabsShowWhatUnlocksThem)
{
    TestGame game;
    const auto tab = [&](const char* name) -> engine::Widget& { return game.At("MenuForm.bottomCom").At(name); };
    EXPECT_EQ(tab("relic.opens").Text(), "Level 3");
    EXPECT_EQ(tab("adventure.opens").Text(), "1-8");
    EXPECT_EQ(tab("role").PageIndex("isNew"), 0);
    The<ChapterManager>().StagePass(1011);
    game.Run(0.1f);
    EXPECT_EQ(tab("role").PageIndex("isNew"), 1);
    game.Press("MenuForm.bottomCom.role");
    EXPECT_EQ(tab("role").PageIndex("isNew"), 0);
}

TEST(Lobby, FeaturesUnlockWithStagesAndLevels)
{
    TestGame game;
    auto& basic = Edit(GetDRGameBasic());
    basic.TaskUnlock = {1, 1, 1}; // difficulty, chapter, stage
    basic.SigninUnlock = {3};
    auto& unlocks = The<FunctionUnlockManager>();
    unlocks.FunctionUnlockCheck();
    EXPECT_FALSE(IsUnlocked(Function::Task)); // the player has reached stage 1-1, but not passed it
    The<PlayerManager>().AddPlayerExp(1000);
    game.Run(1 / 60.f);
    EXPECT_TRUE(IsUnlocked(Function::Signin) && !IsUnlocked(Function::Task));
    EXPECT_EQ(game.At("MenuForm.main.top.top.playerLevel.playerLevelBtn.level").Text(),
              std::to_string(The<PlayerManager>().GetPlayerLevel()));
    The<ChapterManager>().StagePass(1011);
    game.Run(1 / 60.f);
    EXPECT_TRUE(IsUnlocked(Function::Task));
}

TEST(Lobby, NewLanguageRestartsTheGame)
{
    TestGame game;
    game.Press("MenuForm.main.top.top.settingBtn");
    game.Run(0.3f);
    game.Press("SettingForm.window.settingPanel.musicToggle");
    game.Press("SettingForm.window.settingPanel.fpsBtnLow");
    EXPECT_EQ(game.App->FrameRate(), 60); // the low frame rate only applies in battles
    game.Press("SettingForm.window.settingPanel.fpsBtnHigh");
    EXPECT_FALSE(The<SettingManager>().IsMusicActive());
    EXPECT_EQ(game.App->FrameRate(), 60);
    EXPECT_EQ(game.At("SettingForm.window.settingPanel").PageIndex("frame"), 0);
    game.Press("SettingForm.window.settingPanel.changeLanguage");
    game.Run(0.3f);
    game.Press("SettingForm.changeLanguagePanel.panel.list.1");
    game.Run(0.3f);
    game.Press("CommonConfirmTipsForm.window.btnConfirm");
    game.Run(0.3f);
    ASSERT_TRUE(game.ToLobby());
    EXPECT_EQ(engine::Text("text_settings_title"), "设置");
}

// After a change of language, today's offers do not open again.
TEST(Lobby, NewLanguageDoesNotReopenOffers)
{
    TestGame game;
    constexpr const char* once = "IsAutoShowTest";
    The<LobbyEntries>().Add(
        {.Slot = LobbySlot::OpensWithLobby, .Form = UIFormId::SettingForm, .OncePerRunKey = once});
    for (const bool isResumed : {true, false}) {
        The<engine::Settings>().Set(Constant::Setting::IsLobbyResumed, isResumed);
        The<engine::Values>().Set(once, false);
        game.Open(UIFormId::MenuForm, MenuPanelIndexEnum::MenuMain);
        game.Run(0.1f);
        EXPECT_EQ(The<engine::Forms>().Find(UIFormId::SettingForm) == nullptr, isResumed);
    }
}
