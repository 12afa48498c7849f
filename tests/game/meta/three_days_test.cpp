/*
 * Plays a new player's first three days by pressing lobby buttons, and checks that daily content
 * can be claimed on each day and is renewed when the calendar moves on. The fixture owns the
 * running game and records refresh events in a string, while its helpers each start from the main
 * menu, press through one feature and check its state before and after. Day 1 goes through
 * everything, including one real battle that makes a sweep possible. Days 2 and 3 build on that
 * saved progress, so the steps must stay in this order.
 */
#include "engine/base/calendar.h"
#include "game/core/enums/items.h"
#include "game/core/form_ids.h"
#include "game/meta/activities/activity_events.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/activities/signin_manager.h"
#include "game/meta/activities/task_manager.h"
#include "game/meta/items/item_manager.h"
#include "tests/game/lobby/campaign_game.h"

using namespace game;
using engine::The;

namespace {

const std::string Stages = "DailyMissionDetailsForm.list.";

struct ThreeDays : testing::Test {
    CampaignGame Game;
    // Declared after Game, so it is destroyed before it.
    engine::Scope Events;
    std::string Renewed; // content that was renewed so far, such as "gift tasks "

    ThreeDays()
    {
        Events.On<DBSigninDailyRefreshEvent>([this](const auto&) { Renewed += "gift "; });
        // A task type other than 1 adds "week ", which would break the exact comparison made after
        // each day change.
        Events.On<DBTaskDailyRefreshEvent>(
            [this](const auto& event) { Renewed += event.TaskType == 1 ? "tasks " : "week "; });
        Events.On<DBDailyMissionRefreshEvent>([this](const auto&) { Renewed += "sweeps "; });
    }
    void Close(UIFormId form)
    {
        The<engine::Forms>().Close(form);
        Game.Run(0.3f);
    }
    // ASSERT_TRUE returns from the enclosing function, so this must return void. A failure is
    // recorded and ends only this helper, while its caller goes on.
    void Opens(UIFormId form)
    {
        ASSERT_TRUE(Game.RunUntil([form] { return The<engine::Forms>().Find(form) != nullptr; }, 5))
            << FormName(form);
        Game.Run(0.7f);
    }
    void TakeGift(int day)
    {
        Game.Press("MenuForm.main.top.right.itemList.0");
        Opens(UIFormId::SigninForm);
        // Cells count from 0 and days from 1, so day 3 uses list.2. The cell shows page 1 before
        // the gift is taken and page 2 afterwards.
        const std::string cell = engine::Format("SigninForm.window.list.{0}.item", day - 1);
        EXPECT_EQ(Game.At(cell).PageIndex(), 1);
        Game.Press(cell);
        // The gift of day 3 is the hero Julia.
        Opens(day == 3 ? UIFormId::RecruitGetRoleForm : UIFormId::CommonGetRewardForm);
        EXPECT_EQ(Game.At(cell).PageIndex(), 2);
        Game.ClearLobby();
    }
    void TakeTaskAndBox()
    {
        Game.Press("MenuForm.main.top.right.first");
        Opens(UIFormId::TaskFrom);
        for (const char* next : {"list.0.btnReceive", "boxes.0"}) {
            Game.Press(std::string("TaskFrom.window.") + next);
            Game.Run(1.5f);
            Close(UIFormId::CommonGetRewardForm);
        }
        EXPECT_EQ(Game.At("TaskFrom.window.boxes.0").PageIndex(), 2);
        Game.ClearLobby();
    }
    void TakeEarnings()
    {
        Game.Press("MenuForm.main.offLine");
        Opens(UIFormId::OffLineRewardForm);
        // Read before the press, because the test only requires that the number grows, whatever
        // the amount is.
        const int bills = The<ItemManager>().GetItemNum(ItemIdEnum::Bill);
        Game.Press("OffLineRewardForm.receiveBtn");
        EXPECT_GT(The<ItemManager>().GetItemNum(ItemIdEnum::Bill), bills);
        EXPECT_EQ(Game.At("OffLineRewardForm.hangupBtn").PageIndex(), 1); // page 1: today's free patrol
        Game.Press("OffLineRewardForm.hangupBtn");
        Opens(UIFormId::CommonGetRewardForm);
        Game.ClearLobby();
    }
    void ToMission()
    {
        Game.Press("MenuForm.bottomCom.adventure");
        Opens(UIFormId::DailyMissionForm);
        Game.Press("DailyMissionForm.list.Item_0.click");
        Opens(UIFormId::DailyMissionDetailsForm);
    }
    StageButton ButtonOf(int stage)
    {
        // The cast relies on the StageButton values matching the page order of the "state"
        // controller.
        return StageButton(Game.At(Stages + "Item_" + std::to_string(stage)).PageIndex("state"));
    }
};

}

// Uses the buttons of a new player on three days. Daily content must be available once on each day.
TEST_F(ThreeDays, DailyContentIsAvailableOnceADay)
{
    for (int stage = 1; stage <= 9; ++stage) ASSERT_TRUE(Game.WinStage()) << stage;
    TakeGift(1);
    // The stages were won without a battle, so no kills were counted.
    The<TaskManager>().CountActions({{TaskEnum::KillMonster, 300}});
    TakeTaskAndBox();
    TakeEarnings();
    ToMission();
    EXPECT_EQ(ButtonOf(0), StageButton::Challenge);
    Game.Press(Stages + "Item_0.challenge");
    ASSERT_TRUE(Game.ToBattle());
    Game.Run(2);
    The<BattleManager>().BattleFinish(BattleFinishResultEnum::MISSION_SUCESS);
    ASSERT_TRUE(Game.SkipDialoguesUntil(UIFormId::FinishForm));
    ASSERT_TRUE(Game.LeaveBattle());
    Opens(UIFormId::DailyMissionDetailsForm); // returns to the page that the battle was started from
    EXPECT_EQ(ButtonOf(0), StageButton::Sweep);
    EXPECT_EQ(ButtonOf(1), StageButton::Challenge);
    Game.Press(Stages + "Item_0.sweep");
    Opens(UIFormId::CommonGetRewardForm);
    // The first sweep of the day has just been used, so the same button now offers the paid one.
    EXPECT_EQ(ButtonOf(0), StageButton::PaidSweep);
    Close(UIFormId::CommonGetRewardForm);
    Game.Press("DailyMissionDetailsForm.return");
    Game.Press("MenuForm.bottomCom.battle");
    Game.ClearLobby();

    // Drops whatever day 1 recorded, so the first comparison in the loop sees day 2 alone.
    Renewed = "";
    for (const int day : {2, 3}) {
        SCOPED_TRACE(day);
        // The date changes while the game keeps running, giving "2024-05-02 07:00" and then
        // "2024-05-03 07:00". The zero in the pattern limits this to one-digit days.
        The<engine::Calendar>().Set(engine::DateTime::Parse(engine::Format("2024-05-0{0} 07:00", day)));
        Game.Run(4);
        // The exchange also empties the record for the next day. Comparing the whole string checks
        // the order too, and that no refresh came twice.
        EXPECT_EQ(std::exchange(Renewed, ""), "tasks gift sweeps ");
        Game.ClearLobby(); // closes the popup with yesterday's task rewards
        TakeGift(day);
        TakeEarnings();
        ToMission();
        // Sweep rather than Challenge shows that the win of day 1 is kept, and rather than
        // PaidSweep that the daily use was renewed.
        EXPECT_EQ(ButtonOf(0), StageButton::Sweep);
        Game.Press(Stages + "Item_0.sweep");
        Opens(UIFormId::CommonGetRewardForm);
        Game.ClearLobby();
        Game.Press("MenuForm.bottomCom.battle");
    }
}
