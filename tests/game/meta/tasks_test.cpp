/*
 * Checks how game events move the progress of achievements, daily and weekly tasks, and the
 * beginner's tasks. The fixture swaps the task tables for small, regular ones in which an id tells
 * the kind of task, then opens the lobby. The tests send events or change records, let the game
 * run briefly so that the managers react, and compare progress by task id. Later tests follow
 * tasks through goals, rewards, renewal on a new day, and saving and loading.
 */
#include "engine/base/calendar.h"
#include "game/battle/enemies/enemy_events.h"
#include "game/battle/finish/finish_data.h"
#include "game/core/enums/items.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/heroes.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/relics.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/meta/activities/activity_events.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/survive_way_manager.h"
#include "game/meta/activities/task_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/meta/function_unlock.h"
#include "game/meta/heroes/chip_system_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/heroes/role_events.h"
#include "game/meta/items/item_events.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/mall/mall_events.h"
#include "game/meta/recruit/recruit_events.h"
#include "game/meta/relics/relic_events.h"
#include "game/sdk/sdk_component.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {

// The test has one achievement for each kind of task. Achievement 201 counts only hero 1007, achievement 202 only the
// first chapter. Two daily tasks and one weekly task count kills. The first page of the beginner's tasks has one task
// of each kind.
struct TaskTest : testing::Test {
    TestGame Game{{.IsToLobby = false}}; // the constructor first replaces table rows, then opens the lobby
    TaskManager& Tasks = The<TaskManager>();
    engine::Scope Events;

    TaskTest()
    {
        // Rows 0 to 53 are regular: row i has id 100 + i and kind i, so the progress of id 110
        // belongs to kind 10. The goal of 1000000 is far out of reach, so events can add progress
        // without completing these tasks.
        PutRows<DRTaskLib>(59, [](DRTaskLib& row, int i) {
            row.Id = 100 + i;
            row.TaskCategory = 3;
            row.TaskType = TaskEnum(i);
            row.TaskRoleId = {0};
            row.TaskValues = {1000000};
            row.TaskReward = {{{1, 1001, 1}}};
            if (i == 54) {
                row.Id = 201;
                row.TaskType = TaskEnum::SpecificRoleLevel;
                row.TaskRoleId = {2, 1007};
            }
            if (i == 55) {
                row.Id = 202;
                row.TaskType = TaskEnum::NormalStage;
                row.TaskRoleId = {3, 1001};
            }
            // The last three rows get values that a test can reach: 10 kills, a reward of 7 and 30
            // activity points.
            if (i < 56) return;
            row.Id = i + 245; // i: 56–58, ids: 301–303
            row.TaskCategory = 1;
            row.TaskType = TaskEnum::KillMonster;
            row.TaskValues = {10};
            row.TaskReward = {{{1, 1001, 7}}};
            row.TaskActivity = 30;
        });
        PutRows<DRTaskDaily>(2, [](DRTaskDaily& row, int i) {
            row.Id = i + 1;
            row.Tasktype = i + 1;
            row.DailyTaskLevel = 1;
            row.UnlockPlayerLevel = 1;
            row.TaskLibIds = i ? Ints{303} : Ints{301, 302};
            row.DailyActivityRewards = {{{1001, 100}}, {{1001, 1}}, {{1001, 1}}, {{1001, 1}}, {{1001, 1}}};
        });
        PutRows<DRSurviveWayPage>(1, [](DRSurviveWayPage& row, int) {
            row.Id = row.Survivalchapter = 1;
            // The ids 101 to 119 must match the rows of DRSurviveWayTask below. They overlap with
            // achievement ids, so Progress reads one set at a time.
            for (int kind = 1; kind <= 19; ++kind) row.Survivaltask.push_back(100 + kind);
        });
        PutRows<DRSurviveWayTask>(19, [](DRSurviveWayTask& row, int i) {
            row.Id = 101 + i;
            row.SurvivalTasktype = SurviveWayTaskEnum(i + 1);
            row.SurvivalTaskValues = 1000000;
        });
        PutRows<DRDailyMissionStage>(1, [](auto& row, int) {
            row.Id = 1;
            row.DailyMissionId = 10001;
            row.Order = 2;
        });
        Game.ToLobby();
        // Tasks are locked in a new game, as LockedTasksKeepTheirProgress asserts. The condition
        // is changed first, and the check after it then applies the new one.
        Edit(GetDRGameBasic()).TaskUnlock = {1};
        The<FunctionUnlockManager>().FunctionUnlockCheck();
    }
    // Returns the progress by task id; taskType 0: the beginner's tasks.
    std::map<int, int> Progress(int taskType = 3) const
    {
        std::map<int, int> all;
        if (taskType == 0) {
            for (const auto& task : The<SurviveWayManager>().GetSurviveWayVOData().Tasks)
                all[task.TaskId] = task.CurrentProgress;
            return all;
        }
        for (const auto& task : Tasks.GetTaskProgressInfoList(taskType))
            all[task.TaskId] = int(task.TaskCurrentProgress);
        return all;
    }
    // Fires the event and returns each task whose progress changed, as "kind+change".
    template <class E>
    std::string Calls(E event, int taskType = 3)
    {
        // Compares snapshots from before and after the event, with one frame between them so that
        // tasks can react. Ids lose their 100: 32 more kills for task 107 give "7+32 ". The space
        // after each entry lets results be joined; no change gives an empty string.
        const auto before = Progress(taskType);
        Fire(std::move(event));
        Game.Run(1 / 60.f);
        std::string moved;
        for (const auto& [id, now] : Progress(taskType)) {
            if (const int more = now - before.at(id); more != 0) moved += Format("{0}+{1} ", id - 100, more);
        }
        return moved;
    }
};

template <class E>
E EventOfHero(int roleId)
{
    E event;
    event.RoleId = roleId;
    return event;
}

}

TEST_F(TaskTest, EventsAdvanceMatchingTasks)
{
    using enum BattleFinishResultEnum;
    const auto goods = [](GoodsKind type) {
        DBCommodityBuyEvent event;
        event.CommodityInfo.Type = type;
        // Two items of 30 each: the task for diamonds counts their sum, 60, while the shop tasks
        // below count one purchase whatever it contains.
        event.CommodityInfo.RewardInfoList.resize(2, VOUIItemInfo{.Number = 30});
        return event;
    };
    EXPECT_EQ(Calls(DBAdVideoPlaySuccessEvent{true, AdType::RewardedAd}), "1+1 ");
    EXPECT_EQ(Calls(DBAdVideoPlaySuccessEvent{false, AdType::RewardedAd}), "");
    EXPECT_EQ(Calls(EventOfHero<DBRoleLevelUpEvent>(1001)), "3+1 ");
    EXPECT_EQ(Calls(EventOfHero<DBRoleBreakThroughEvent>(1001)), "3+1 ");
    EXPECT_EQ(Calls(EventOfHero<DBRoleStarUpEvent>(1001)), "53+1 ");
    auto star = EventOfHero<DBRoleStarUpEvent>(1001);
    // Kind 53 counts the event either way, kind 4 needs IsUp as well, and a failed result counts
    // for neither.
    star.IsUp = true;
    EXPECT_EQ(Calls(star), "4+1 53+1 ");
    star.ResponseResult = DBResponseResultEnum::FAILURE;
    EXPECT_EQ(Calls(star), "");
    EXPECT_EQ(Calls(EventOfHero<DBRoleWeaponLevelUpEvent>(1001)), "2+1 ");
    EXPECT_EQ(Calls(EventOfHero<DBRoleWeaponStarUpEvent>(1001)), "5+1 ");
    EXPECT_EQ(Calls(DBRoleSkillLevelUpEvent{{}, 1001, 10012, 4}), "19+1 ");
    EXPECT_EQ(Calls(DBRoleSkillUnlockEvent{{}, 1001, 10012, false}), "19+1 ");
    EXPECT_EQ(Calls(DBRoleUnlockEvent{{}, 1007}), "22+1 ");
    // Normal and special enemies count together as kind 7 (30 + 2 = 32); the boss and the elites
    // have tasks of their own.
    EXPECT_EQ(Calls(StatisticsEnemyEvent{
                  {{EnemyType::NORMAL, 30}, {EnemyType::SPECIAL, 2}, {EnemyType::ELITE, 4}, {EnemyType::BOSS, 1}}}),
              "7+32 8+1 9+4 ");
    EXPECT_EQ(Calls(StagePassEvent{1, 1011, 1, MISSION_SUCESS}), "12+1 28+1 29+1 ");
    EXPECT_EQ(Calls(StagePassEvent{1, 1012, 1, MISSION_SUCESS}), "12+1 30+1 42+1 ");
    EXPECT_EQ(Calls(StagePassEvent{10001, 1, 2, MISSION_SUCESS}), "11+1 28+1 33+1 ");
    EXPECT_EQ(Calls(StagePassEvent{1, 1011, 1, ROLE_ALL_DEAD}), "");
    EXPECT_EQ(Calls(DBDailyMissionSwipeEvent{{}, 10001, 1, {}}), "11+1 33+1 40+1 ");
    EXPECT_EQ(Calls(DBItemUpdateEvent{{}, 2, 1002, 60}), "17+60 ");
    EXPECT_EQ(Calls(DBItemUpdateEvent{{}, 2, 1001, 60}), "");
    // C++ may evaluate these calls in any order. The result does not depend on it, because each
    // call takes its own two snapshots and the texts are joined as written.
    EXPECT_EQ(Calls(goods(GoodsKind::Diamonds)) + Calls(goods(GoodsKind::BlackMarket)) +
                  Calls(goods(GoodsKind::TrialShop)) + Calls(goods(GoodsKind::Chest)),
              "18+60 38+1 39+1 37+1 ");
    EXPECT_EQ(Calls(DBRecruitEvent{{}, 1, 10, {}}), "10+10 ");
    EXPECT_EQ(Calls(DBRelicAddEvent{{{21651, 2}}}), "46+2 49+2 ");
    EXPECT_EQ(Calls(DBRelicBoxOpenEvent{{}, {6001, {{}, {}}}}), "52+2 ");
    EXPECT_EQ(Calls(DBOffLineRewardHangupEvent{}) + Calls(DBOffLineRewardReceiveEvent{}) +
                  Calls(DBSingninReceiveRewardEvent{}),
              "13+1 14+1 16+1 ");
}

TEST_F(TaskTest, EventsAdvanceBeginnerTasks)
{
    const auto beginnerCalls = [this](auto event) { return Calls(std::move(event), 0); };
    const auto goods = [](int id, GoodsKind type) {
        DBCommodityBuyEvent event;
        // The id matters here: 8001 and 10302 both come from the hero shop but advance different
        // tasks.
        event.CommodityInfo.Id = id;
        event.CommodityInfo.Type = type;
        return event;
    };
    // Returns the event for two new copies of the first relic with this quality.
    const auto relics = [](int quality) {
        for (const DRRelicStarLevelLib* row : GetAllDRRelicStarLevelLib()) {
            if (row->RelicQuality == quality) return DBRelicAddEvent{{{row->Id, 2}}};
        }
        return DBRelicAddEvent();
    };
    EXPECT_EQ(beginnerCalls(goods(8001, GoodsKind::HeroShop)), "2+1 ");
    EXPECT_EQ(beginnerCalls(goods(10302, GoodsKind::HeroShop)), "4+1 ");
    EXPECT_EQ(beginnerCalls(goods(600, GoodsKind::TrialShop)), "5+1 ");
    auto star = EventOfHero<DBRoleStarUpEvent>(1001);
    star.IsUp = true;
    EXPECT_EQ(beginnerCalls(star), "8+1 ");
    EXPECT_EQ(beginnerCalls(StagePassEvent{1, 1012, 1, BattleFinishResultEnum::MISSION_SUCESS}), "9+1 ");
    // Task 13 counts relics of each quality tried here, and tasks 14 to 18 one quality each:
    // quality 1 gives "13+2 14+2 ", quality 5 gives "13+2 18+2 ".
    for (int quality = 1; quality <= 5; ++quality)
        EXPECT_EQ(beginnerCalls(relics(quality)), Format("13+2 {0}+2 ", 13 + quality));
    EXPECT_EQ(beginnerCalls(DBRelicBoxOpenEvent{{}, {6001, {{}, {}}}}), "19+2 ");
}

// Tasks for levels, stars, chips and tower floors must read the current values after any event. Their progress must
// never decrease.
TEST_F(TaskTest, ReachedValuesNeverDecrease)
{
    auto& heroes = The<NewRoleManager>();
    auto& tower = The<TrialLandManager>();
    const auto counted = [&](int taskType, const std::vector<int>& kinds) {
        // Serves as "any event": it carries no values, so the tasks must read heroes, tower and
        // chips themselves.
        Fire(DBPlayerLevelUpEvent{});
        Game.Run(1 / 60.f);
        std::vector<int> all;
        for (const int kind : kinds) all.push_back(Progress(taskType)[100 + kind]);
        return all;
    };
    using enum TaskEnum;
    const std::vector<int> tasks{
        int(TaskEnum::PlayerLevel),   int(SpecificRoleLevel),      int(SpecificRoleStar),
        int(SpecificRoleWeaponLevel), int(SpecificRoleWeaponStar), int(SpecificRoleSkillLevel),
        int(ChallengeClimbingMode),   int(TrialRoadPassCount),     int(SkillChipCount)};
    // Kinds of tasks: hero level, number of heroes, heroes and weapons of level 40, tower runs, tower floor, chips.
    const std::vector<int> beginnerTasks{1, 3, 6, 7, 10, 11, 12};

    DBNewRoleInfo& hero = *heroes.GetDBRoleInfo(1001);
    // Writes straight to the record, so no upgrade event is sent. Level 41 and weapon level 42
    // both pass the mark of 40 in the beginner's tasks.
    hero.roleLevel = 41;
    hero.roleStar = 3;
    hero.weaponInfo->weaponLevel = 42;
    hero.weaponInfo->weaponStar = 2;
    hero.roleSkillInfoList.at(0).skillLevel = 4;
    heroes.RewardRoleUnlock(1007, "test");
    for (int floor = 1; floor <= 5; ++floor) tower.UpdateDbData(1, 0);
    tower.UpdateChalleng();
    The<ItemManager>().AddItem(ItemIdEnum::Diamond, 10000, "test");
    const int skill = GetDRRoleBaseNew(1001).RoleSkill.at(0);
    for (const DRSkillChipLib* chip : The<ChipSystemManager>().GetSkillDrChipData(skill))
        The<ChipSystemManager>().BuyChip(1001, skill, chip->Id);
    const int chips = The<ChipSystemManager>().CountChips(1001);
    EXPECT_GT(chips, 0);
    // The values follow the order of the two lists of kinds above. For beginners: hero level 41,
    // two heroes, one hero and one weapon past level 40, one tower run, floor 5, then the chips.
    const std::vector<int> reached{1, 41, 3, 42, 2, 4, 1, 5, chips}, beginnerValues{41, 2, 1, 1, 1, 5, chips};
    EXPECT_EQ(counted(TaskManager::Achieve, tasks), reached);
    EXPECT_EQ(counted(0, beginnerTasks), beginnerValues);

    // Now the current values fall below the recorded ones: hero level 1, and a reset tower with
    // one floor. The same expected lists must still hold.
    hero.roleLevel = 1;
    The<engine::Calendar>().Set(DateTime::Parse("2024-05-02 06:00")); // a new day, on which no tower run has begun
    tower.ReSetLayer();
    tower.UpdateDbData(1, 0);
    EXPECT_EQ(counted(TaskManager::Achieve, tasks), reached);
    EXPECT_EQ(counted(0, beginnerTasks), beginnerValues);

    Tasks.LoadText("{}"); // while a cloud save is being restored, the tower still has the previous player's progress
    // Read with no event after the load: the tower's 5 floors must not leak into the emptied
    // tasks.
    EXPECT_EQ(Progress()[100 + int(TrialRoadPassCount)], 0);
}

TEST_F(TaskTest, ActionCountsForTheFirstMatchingTaskOnly)
{
    std::string log;
    Events.On<DBTaskDailyRewardReceiveEvent>([&](const auto& event) { log += event.Message + ";"; });
    Events.On<DBTaskActivityRewardReceiveEvent>([&](const auto& event) { log += event.Message + ";"; });
    // Collects each task in turn, waits for the answers and returns them, emptying the log for the
    // next step. Without arguments it returns what other calls have logged.
    const auto take = [&](auto... tasks) {
        (Tasks.ReceiveTaskReward(TaskManager::Daily, tasks), ...);
        Game.Run(0.1f);
        return std::exchange(log, "");
    };
    const int bills = The<ItemManager>().GetItemNum(1001);
    EXPECT_EQ(take(301), "任务未完成！;");
    Fire(StatisticsEnemyEvent{{{EnemyType::NORMAL, 12}}});
    Game.Run(0.1f);
    // Of 12 kills the first task takes 10, its goal. The other 2 are not passed on to task 302.
    EXPECT_EQ(Progress(TaskManager::Daily), (std::map<int, int>{{301, 10}, {302, 0}}));
    EXPECT_EQ(Tasks.GetShowTask(), TaskManager::Daily);
    EXPECT_EQ(take(301, 301), "领取每日任务奖励成功！;任务奖励已领取！;");
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), bills + 7);
    EXPECT_EQ(Tasks.GetCurrentTaskActivity(TaskManager::Daily), 30);
    // Box 0 pays once and is refused the second time. Box 1 is refused with the 30 points earned
    // so far, and index 5 lies past the five boxes, 0 to 4.
    for (const int box : {0, 0, 1, 5}) Tasks.ReceiveTaskActivityReward(TaskManager::Daily, box);
    EXPECT_EQ(take(), "领取奖励成功！;当前奖励不可领取！;当前奖励不可领取！;奖励不存在！;");
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), bills + 107);
    Fire(StatisticsEnemyEvent{{{EnemyType::NORMAL, 1}}}); // collected tasks must not count further kills
    Game.Run(0.1f);
    EXPECT_EQ(Progress(TaskManager::Daily)[302], 1);

    // Checks which tasks are renewed on the next morning and one week later.
    std::string renewed;
    Events.On<DBTaskDailyRefreshEvent>([&](const auto& event) { renewed += std::to_string(event.TaskType); });
    // Each date renews the daily tasks (1) once, although Tick runs twice; 04:00 and 06:00 on May
    // 8 fall into different task days. The last date also renews the weekly task (2), which gives
    // "1112". The days signed in are the first day plus three renewals: 4.
    for (const char* day : {"2024-05-02 06:00", "2024-05-08 04:00", "2024-05-08 06:00"}) {
        The<engine::Calendar>().Set(DateTime::Parse(day));
        Tasks.Tick();
        Tasks.Tick();
    }
    Game.Run(0.1f);
    EXPECT_EQ(renewed, "1112");
    EXPECT_EQ(Progress()[100 + int(TaskEnum::TotalSignIn)], 4);
    EXPECT_EQ(Tasks.GetCurrentTaskActivity(TaskManager::Daily), 0);
    // A minute of play time counts, however often the tasks are saved in between.
    for (int i = 0; i < 60; ++i) {
        Tasks.Tick();
        // An action unrelated to play time follows each tick. The minute must still add up from 60
        // ticks and not start again.
        Tasks.CountActions({{TaskEnum::CollectAirBox}});
    }
    EXPECT_EQ(Progress()[100 + int(TaskEnum::OnLineTime)], 1);

    // Tasks that count days start with 1 if the save does not contain them yet.
    Edit(GetDRTaskLib(131)).TaskType = TaskEnum::TotalSignIn;
    // Renames the id in the saved text, so that loading must create task 131 anew. The quotes
    // carry backslashes because the tasks are stored as JSON text within JSON.
    Tasks.LoadText(engine::Replace(Tasks.ModuleText(), R"(\"taskId\":131,)", R"(\"taskId\":999,)"));
    EXPECT_EQ(Progress()[131], 1);
}

TEST(Tasks, LockedTasksKeepTheirProgress)
{
    const engine::TemporaryFolder folder;
    // Both rounds use the same folder, so the second game starts from the first one's save. Each
    // adds 250 kills: the total must be 250, then 500.
    for (const int killed : {250, 500}) {
        TestGame game({.DataFolder = folder.Path});
        ASSERT_FALSE(IsUnlocked(Function::Task));
        The<TaskManager>().CountActions({{TaskEnum::KillMonster, 250}});
        const auto all = The<TaskManager>().GetTaskProgressInfoList(TaskManager::Achieve);
        const auto task = std::find_if(all.begin(), all.end(),
                                       [](const auto& item) { return item.TaskType == TaskEnum::KillMonster; });
        ASSERT_NE(task, all.end());
        EXPECT_EQ(task->TaskCurrentProgress, killed);
    }
}

TEST_F(TaskTest, AchievementContinuesWithTheNextGoal)
{
    auto& row = Edit(GetDRTaskLib(110)); // the task for recruiting
    row.TaskValues = {10, 50, 100};
    row.TaskReward = {{{1, 1001, 1}}, {{1, 1001, 10}}, {{1, 1001, 100}}};
    const int bills = The<ItemManager>().GetItemNum(1001);
    Fire(DBRecruitEvent{{}, 1, 120, {}});
    Game.Run(0.1f);
    Tasks.LoadText(Tasks.ModuleText()); // the table lacks the saved goal: the task gets the table's highest goal
    const auto goal = [&] {
        for (const auto& task : Tasks.GetTaskProgressInfoList(3)) {
            if (task.TaskId == 110) return Format("{0} {1}", task.TaskTotalProgress, task.TaskState);
        }
        return std::string();
    };
    EXPECT_EQ(goal(), "100 0");
    // State 0 means in progress, 1 ready to collect. After the load it is still 0 although 120
    // exceeds 100; the next recruit, number 121, updates it.
    Fire(DBRecruitEvent{{}, 1, 1, {}});
    Game.Run(0.1f);
    EXPECT_EQ(goal(), "100 1");

    std::string text = Tasks.ModuleText();
    const std::string last = R"(\"taskId\":110,\"taskCurrentProgress\":121.0,\"taskTotalProgress\":100.0)";
    const size_t at = text.find(last);
    ASSERT_NE(at, text.npos);
    // Sets the saved goal from 100 to 10 while the progress stays at 121, so that all three goals
    // can be collected one after another.
    Tasks.LoadText(text.replace(at, last.size(), engine::Replace(last, "100.0", "10.0")));
    // Collecting goal 10 leads to 50, and 50 to 100. After the last goal the task stays there with
    // state 2, collected.
    for (const char* next : {"50 1", "100 1", "100 2"}) {
        Tasks.ReceiveTaskReward(TaskManager::Achieve, 110, next == std::string("100 1"));
        EXPECT_EQ(goal(), next);
    }
    // The table pays 1, 10 and 100. The second collection passes true as the last argument and
    // gets five times its reward, 5 × 10 = 50.
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), bills + 1 + 50 + 100);
    row.TaskValues.push_back(120); // an update adds a goal
    row.TaskReward.push_back({{1, 1001, 1000}});
    // Progress 121 also passes the new goal of 120, so the finished task opens again, ready to
    // collect.
    Tasks.LoadText(Tasks.ModuleText());
    EXPECT_EQ(goal(), "120 1");
    // The fivefold reward must not be written back to the table row, or later collections would
    // pay too much.
    EXPECT_EQ(row.TaskReward[1][0][2], 10);

    const VOTaskAchieveProgressInfo behind({110, 60, 100, 0}); // progress 60 of 100: the last reached goal is 50
    // The index is that of the last reached goal, not the current one: among 10, 50, 100 and 120,
    // goal 50 has index 1. With 10 of 50 it is goal 10, index 0.
    EXPECT_EQ(behind.GetRewardIndex(), 1u);
    EXPECT_EQ(behind.TaskRewardInfoList.at(0).ItemInfo.Num, 10);
    EXPECT_EQ(VOTaskAchieveProgressInfo({110, 10, 50, 0}).GetRewardIndex(), 0u);
}
