#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "engine/base/clock.h"
#include "engine/gui/gui.h"
#include "engine/input/input.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/activities/signin_manager.h"
#include "game/meta/activities/survive_way_manager.h"
#include "game/meta/activities/task_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/unused/task_collect_reward_ani.h"
#include "tests/test_game.h"

#include <set>

using namespace game;
using engine::The;

// The page of daily gifts opens by itself once per start of the game, until today's gift is collected.
TEST(DaysForms, DailyGiftPageOpensUntilTheGiftIsCollected)
{
    const engine::TemporaryFolder folder;
    {
        TestGame game({.DataFolder = folder.Path});
        for (const int stage : {1011, 1021, 1031}) The<ChapterManager>().StagePass(stage);
    }
    TestGame game({.DataFolder = folder.Path, .IsToLobby = false});
    ASSERT_TRUE(game.RunUntil(IsLobbyOpen));
    game.Run(0.5f);
    ASSERT_TRUE(The<engine::Forms>().Find(UIFormId::SigninForm));
    const int before = The<ItemManager>().GetItemNum(ItemIdEnum::Diamond);
    EXPECT_EQ(game.At("SigninForm.window.list").CellCount(), 8);
    game.Press("SigninForm.window.list.0.item");
    game.Run(0.5f);
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::Diamond), before + 30);
    EXPECT_TRUE(The<engine::Forms>().Find(UIFormId::CommonGetRewardForm));
    EXPECT_EQ(game.At("SigninForm.window.list.0.item").PageIndex(), 2);
    // The next gift shows a countdown instead of "Day 2".
    EXPECT_NE(game.At("SigninForm.window.list.1.item.time").Text(), engine::Text("text_sign_day2", 2));
    EXPECT_TRUE(game.At("SigninForm.window.DetailsBtn").IsVisible());
    for (const int hero : The<NewRoleManager>().GetAllRoleId()) The<NewRoleManager>().RewardRoleUnlock(hero, "test");
    game.Open(UIFormId::SigninForm);
    EXPECT_FALSE(game.At("SigninForm.window.DetailsBtn").IsVisible()); // the player owns all heroes
    The<SigninManager>().ReceiveSigninReward(1); // refused, with a message in the player's language
    game.Run(0.1f);
    EXPECT_EQ(game.At("TipsForm.inexactEnunciation.content").Text(), "One gift a day. Come back tomorrow.");
    game.ClearLobby();
    game.Open(UIFormId::MenuForm, MenuPanelIndexEnum::MenuMain);
    game.Run(0.5f);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::SigninForm));
}

// Collects the team's earnings, then a quick patrol with the earnings of two more hours.
TEST(DaysForms, OfflineEarningsAndPatrolsAreGranted)
{
    TestGame game;
    EXPECT_FALSE(game.At("MenuForm.main.offLine").IsVisible());
    for (const int stage : {1011, 1021, 1031, 1041}) The<ChapterManager>().StagePass(stage);
    game.ClearLobby();
    auto& manager = The<OffLineRewardManager>();
    const auto bills = [] { return The<ItemManager>().GetItemNum(ItemIdEnum::Bill); };
    const int before = bills();
    int waits = int(manager.GetOffLineTime().TotalMinutes());
    EXPECT_GT(waits, 60);
    game.Press("MenuForm.main.offLine");
    game.Run(1);
    EXPECT_EQ(game.At("OffLineRewardForm").PageIndex("reward"), 1);
    The<engine::Calendar>().Set(The<engine::Calendar>().Now() + engine::TimeSpan::Minutes(10));
    game.Run(1.5f); // the open page must update itself
    EXPECT_EQ(game.At("OffLineRewardForm.rewardList.0.number").Text(), std::to_string(waits += 10));
    game.Press("OffLineRewardForm.receiveBtn");
    game.Run(2);
    EXPECT_EQ(bills(), before + waits);
    EXPECT_EQ(game.At("OffLineRewardForm").PageIndex("reward"), 0);
    EXPECT_EQ(game.At("OffLineRewardForm.hangupBtn").PageIndex(), 1); // page 1: the next quick patrol is free
    The<ItemManager>().AddItem(ItemIdEnum::Diamond, 100, "");
    game::Press("OffLineRewardForm.hangupBtn");
    game::Press("OffLineRewardForm.hangupBtn"); // a quick second tap must not buy the next patrol for diamonds
    game.Run(0.5f);
    EXPECT_EQ(bills(), before + waits + 120);
    game.ClearLobby();
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::OffLineRewardForm));
}

// The second tap arrives while the long frame after the first tap is still running.
TEST(DaysForms, DoubleTapDuringALongFramePaysOnce)
{
    TestGame game;
    for (const int stage : {1011, 1021, 1031, 1041}) The<ChapterManager>().StagePass(stage);
    game.ClearLobby();
    game.Open(UIFormId::OffLineRewardForm);
    game.Run(1);
    const auto diamonds = [] { return The<ItemManager>().GetItemNum(ItemIdEnum::Diamond); };
    The<ItemManager>().AddItem(ItemIdEnum::Diamond, 100, "");
    const int before = diamonds();
    const auto& manager = The<OffLineRewardManager>();
    ASSERT_EQ(manager.GetFastHangupNum(), 0);
    const engine::Vec2 position = The<engine::Gui>().MiddleOf(game.At("OffLineRewardForm.hangupBtn"));
    using EventType = engine::InputEvent::Type;
    for (const float frame : {1 / 60.f, 0.5f}) {
        const double when = The<engine::Clock>().WallTime();
        for (const EventType type : {EventType::TouchDown, EventType::TouchUp})
            The<engine::Input>().Feed({.Kind = type, .Position = position, .Time = when});
        game.App->Frame(frame);
        game.App->Frame(1 / 60.f);
    }
    game.Run(1);
    EXPECT_EQ(manager.GetFastHangupNum(), 1);
    EXPECT_EQ(diamonds(), before);
}

// The task page is open, and one daily task is finished.
struct OpenTasks : TestGame {
    const DRTaskLib& Done = GetDRTaskLib(101);
    const int Bills = Done.TaskReward.at(0).at(0).at(2); // bills that the task grants
    const int BillsInBox = GetDRTaskDailyByLevel(1, 1).DailyActivityRewards.at(0).at(0).at(1);

    OpenTasks()
    {
        for (int stage = 1011; stage <= 1091; stage += 10) The<ChapterManager>().StagePass(stage);
        ClearLobby();
        The<TaskManager>().CountActions({{Done.TaskType, float(Done.TaskValues.at(0))}});
        Press("MenuForm.main.top.right.first");
        Run(1);
    }
};

// Collecting a task grants its reward, and its points unlock the first box.
TEST(DaysForms, TasksGrantRewardsAndUnlockBoxes)
{
    OpenTasks game;
    // Tasks with a reward to collect come first.
    const std::string window = "TaskFrom.window.", first = window + "list.0";
    EXPECT_EQ(game.At(first).PageIndex(), 1);
    const auto bills = [] { return The<ItemManager>().GetItemNum(ItemIdEnum::Bill); };
    const int before = bills();
    game.Press(first + ".btnReceive");
    game.Run(0.5f);
    EXPECT_EQ(bills(), before + game.Bills);
    The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
    game.Run(0.5f);
    EXPECT_EQ(game.At(window + "activity").Text(), std::to_string(game.Done.TaskActivity));
    game.Press(window + "boxes.0");
    game.Run(0.5f);
    EXPECT_EQ(bills(), before + game.Bills + game.BillsInBox);
    The<engine::Forms>().Close(UIFormId::CommonGetRewardForm);
    game.Run(0.5f);
    game.Press(window + "taskSwitchItem.achievement");
    game.Run(0.5f);
    EXPECT_EQ(game.At(window + "list").CellCount(), int(GetDRTaskLibListByCategory(TaskManager::Achieve).size()));
    game.Press(window + "list.0.btnGoTo"); // opens the page where the task can be done
    game.Run(0.5f);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::TaskFrom));
}

// Uncollected rewards are granted when the next day begins. Their popup waits until no page covers the lobby.
TEST(DaysForms, UncollectedTaskRewardsAreGrantedNextDay)
{
    OpenTasks game;
    const int before = The<ItemManager>().GetItemNum(ItemIdEnum::Bill);
    The<engine::Calendar>().Set(engine::DateTime::Parse("2024-05-02 07:00"));
    game.Run(3);
    EXPECT_EQ(The<ItemManager>().GetItemNum(ItemIdEnum::Bill), before + game.Bills + game.BillsInBox);
    EXPECT_EQ(game.At("TaskFrom.window.activity").Text(), "0");
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::CommonGetRewardForm));
    game.ClearLobby();
    game.Run(1.5f);
    ASSERT_TRUE(The<engine::Forms>().Find(UIFormId::CommonGetRewardForm));
    EXPECT_EQ(game.At("CommonGetRewardForm.window.TipsTitle.TitleText").Text(), "Tasks of a day gone by");
    game.ClearLobby();
    game.Run(2);
    EXPECT_FALSE(The<engine::Forms>().Find(UIFormId::CommonGetRewardForm)); // the rewards are shown only once
}

// The "go" button of each task must open the right page or show what unlocks it.
TEST(DaysForms, GoButtonsOpenAPageOrShowATip)
{
    TestGame game;
    const auto expect = [&](bool isOpened) {
        game.Run(0.1f);
        const bool isReported = game.At("TipsForm.inexactEnunciation").IsVisible();
        EXPECT_TRUE(isOpened || isReported);
        if (isReported) game.Run(3); // wait until the tip has disappeared
        game.ClearLobby();
    };
    for (const bool isVeteran : {false, true}) {
        SCOPED_TRACE(isVeteran);
        if (isVeteran) {
            for (const int chapter : {1, 2}) {
                for (const int difficulty : {1, 2}) {
                    for (const DRChapterStage* stage : GetDRChapterStageList(chapter, difficulty))
                        The<ChapterManager>().StagePass(stage->Id);
                }
            }
            while (The<PlayerManager>().GetPlayerLevel() < 8) The<PlayerManager>().AddPlayerExp(500);
            game.ClearLobby();
        }
        std::set<TaskEnum> kinds;
        for (const DRTaskLib* row : engine::Rows<DRTaskLib>().All()) kinds.insert(row->TaskType);
        for (const TaskEnum kind : kinds) {
            SCOPED_TRACE(int(kind));
            const bool isOpened = The<TaskManager>().JumpUI(kind);
            EXPECT_TRUE(isOpened || !isVeteran);
            expect(isOpened);
        }
        for (const DRSurviveWayTask* row : engine::Rows<DRSurviveWayTask>().All()) {
            SCOPED_TRACE(row->Id);
            // Skips tasks that require more heroes: Jump opens no page for them, because the form itself lists the
            // sources of heroes.
            if (row->SurvivalTasktype == SurviveWayTaskEnum::GetRoleNum) continue;
            const bool isOpened =
                The<SurviveWayManager>().OpenTaskPage(row->SurvivalTasktype, row->SurvivalTaskRoleId);
            EXPECT_TRUE(isOpened || !isVeteran);
            expect(isOpened);
        }
    }
}

TEST(DaysForms, RewardsFlyToTheirCounters)
{
    TestGame game;
    engine::Widget& layer = The<engine::Gui>().Make("Ui_Task/CollectLayer");
    layer.SetVisible(true);
    auto& flight = layer.Logic<TaskCollectRewardAni>();
    flight.Init({300, 500});
    EXPECT_FALSE(layer.IsVisible());
    engine::Widget& cell = game.At("MenuForm.bottomCom.battle");
    const std::vector<TaskCollectRewardAni::Cell> cells{{&cell, 1001}, {&cell, 4002}, {&cell, 5001}};
    flight.FlyAni(cells);
    game.Run(0.5f);
    EXPECT_TRUE(layer.IsVisible());
    const engine::Widget& point = layer.At("icons1").Child(3);
    const float before = point.Y();
    game.Run(0.35f);
    EXPECT_LT(point.Y(), before);
    EXPECT_NEAR(point.X(), 300, 1);
    game.Run(0.3f);
    EXPECT_FALSE(layer.IsVisible());
    layer.Remove();
}
