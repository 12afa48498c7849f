#include "engine/base/calendar.h"
#include "game/core/adverts.h"
#include "game/data/rows/activities.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/activities/signin_manager.h"
#include "game/meta/activities/survive_way_manager.h"
#include "game/meta/heroes/new_role_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/mall/battle_pass_manager.h"
#include "game/meta/recruit/recruit_manager.h"
#include "game/run/features.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

#include <regex>

using namespace game;
using engine::The;

static int Bills() { return The<ItemManager>().GetItemNum(1001); }
static void Go(const char* moment) { The<engine::Calendar>().Set(DateTime::Parse(moment)); }

TEST(Signin, SecondCycleGrantsOtherGifts)
{
    TestGame game({.IsToLobby = false}); // does not enter the lobby yet, so that table rows can be replaced first
    PutRows<DRSignin>(8, [](DRSignin& row, int i) {
        row.Id = 1001 + i;
        row.SigninWeek = {1, 1001, 10};
        row.SigninFollowup = {{1, 1001, 100}, {1, 1001, 1000}};
    });
    game.ToLobby();
    auto& days = The<SigninManager>();
    const int before = Bills();
    engine::DateTime morning = DateTime::Parse("2024-05-01 10:00");
    for (int day = 0; day < 25; ++day) {
        const int next = day % 8 + 1;
        EXPECT_FALSE(days.GetIsTodaySigned());
        days.ReceiveSigninReward(next % 8 + 1); // refused: not today's gift
        days.ReceiveSigninReward(next);
        days.ReceiveSigninReward(next); // refused: already collected
        EXPECT_EQ(days.GetTotalSigninDays(), day + 1);
        morning = morning + engine::TimeSpan::Days(day == 3 ? 6 : 1); // missed days must not skip a gift
        The<engine::Calendar>().Set(morning);
        days.Tick();
    }
    // From the third cycle on, the last reward of the table is repeated.
    EXPECT_EQ(Bills(), before + 8 * 10 + 8 * 100 + 9 * 1000);

    // Test a save that has lost its list of gifts.
    engine::OrderedMap<std::string, std::string> keys = ModuleMembers(days.ModuleText());
    keys.Set("SigninInfoList", "[]");
    days.LoadText(WrapModule(JoinMembers(keys)));
    EXPECT_EQ(days.GetAllSigninInfo().at(0).SignState, 2);
    EXPECT_EQ(days.GetAllSigninInfo().at(1).SignState, 1);
}

// The clock is one year ahead during one start of the game and then corrected. Everything that resets daily must
// still reset on the next day.
TEST(Signin, DailyResetsWorkAfterAWrongClock)
{
    const engine::TemporaryFolder saves;
    for (const char* date : {"2024-05-01 10:00", "2025-05-01 10:00"}) {
        TestGame game({.Date = date, .DataFolder = saves.Path});
        The<SigninManager>().ReceiveSigninReward(The<SigninManager>().GetCurrentSigninDays() + 1);
        The<OffLineRewardManager>().Receive();
        The<RecruitManager>().RecruitFree(1);
        for (const PassType type : {PassType::Star, PassType::Fund}) The<BattlePassManager>().CollectFreeGift(type);
        game.Run(6);
    }
    TestGame game({.Date = "2024-05-01 12:00", .DataFolder = saves.Path});
    EXPECT_GE(The<OffLineRewardManager>().GetOffLineTime(), engine::TimeSpan());
    game.Run(6);
    const std::string all = JoinMembers(CollectArchivedTexts(ArchivedFeatures()));
    const std::regex dates("[0-9]{4}-[0-9]{2}-[0-9]{2}T[0-9:]+");
    int seen = 0;
    for (std::sregex_iterator date(all.begin(), all.end(), dates), end; date != end; ++date, ++seen)
        EXPECT_LE(DateTime::Parse(date->str()), DateTime(2024, 5, 8, 13))
            << all.substr(size_t(date->position()) - 60, 90);
    EXPECT_GT(seen, 15);
    Go("2024-05-02 06:00");
    game.Run(1.1f);
    EXPECT_FALSE(The<SigninManager>().GetIsTodaySigned());
}

TEST(OffLineReward, EarningsFollowTimeAndPatrolsHavePrices)
{
    TestGame game({.IsToLobby = false}); // replace table rows before the lobby opens
    PutRows<DROffLineReward>(2, [](DROffLineReward& row, int i) {
        row.Id = row.Offlinelevel = i + 1;
        row.Unlocklevel = i ? 1011 : 0;
        row.Hanguptime = 7200;
        row.Hangupbonus1 = {{1001, i ? 10 : 1}};
        row.Hangupbonus2 = {{1001, 100}};
        row.Bezahlenaufgelegt = {20};
        row.HangupMaxNum = 2;
    });
    game.ToLobby();
    auto& team = The<OffLineRewardManager>();
    int before = Bills();
    team.Receive(); // a new player has earned for six hours, but Hanguptime limits the earnings to two hours
    EXPECT_EQ(Bills() - before, 120 + 4 * 100);
    Go("2024-05-01 10:00:59");
    team.Receive();
    Go("2024-05-01 10:29:59");
    EXPECT_EQ(team.GetViewData().Reward.size(), 1u);
    The<ChapterManager>().StagePass(1011);
    game.Run(0.1f);
    before = Bills();
    team.Receive();
    EXPECT_EQ(Bills() - before, 290); // earnings at the rates of the reward level that stage 1011 unlocks

    auto& bag = The<ItemManager>();
    bag.RemoveItemHas(1002, "test");
    bag.AddItem(1002, 45, "test");
    const int prices[] = {0, 20, 20, 0}, left[] = {45, 25, 5, 5}; // the fourth patrol is refused
    for (int patrol = 0; patrol < 4; ++patrol) {
        EXPECT_EQ(team.GetViewData().HangupDiam, prices[patrol]);
        team.FastHangup();
        EXPECT_EQ(bag.GetItemNum(1002), left[patrol]);
    }
    EXPECT_EQ(team.GetFastHangupNum(), 3);
    Go("2024-05-02 06:00");
    team.Tick();
    EXPECT_EQ(team.GetFastHangupNum(), 0);
}

TEST(SurviveWay, FinishedPageOpensTheNextOne)
{
    TestGame game({.IsToLobby = false}); // the lobby opens later: the test replaces table rows first
    PutRows<DRSurviveWayPage>(2, [](DRSurviveWayPage& row, int i) {
        row.Id = 100001 + i;
        row.Survivalchapter = i + 1;
        row.Survivaltask = i ? Ints{3} : Ints{1, 2};
        row.Survivalreward = {{1001, 100}};
    });
    PutRows<DRSurviveWayTask>(3, [](DRSurviveWayTask& row, int i) {
        using enum SurviveWayTaskEnum;
        row.Id = i + 1;
        row.SurvivalTasktype = i == 0 ? SpecificRoleLevel : i == 1 ? CharactersStarUp : GetRoleNum;
        row.SurvivalTaskRoleId = i ? 0 : 1001;
        row.SurvivalTaskValues = i == 0 ? 5 : 1;
        row.SurvivalTaskreward = {{1, 1001, 10}};
    });
    game.ToLobby();
    auto& beginnerTasks = The<SurviveWayManager>();
    int& level = The<NewRoleManager>().GetDBRoleInfo(1001)->roleLevel;
    level = 4;
    Fire(DBRoleLevelUpEvent());
    game.Run(0.1f);
    EXPECT_EQ(beginnerTasks.GetSurviveWayVOData().Tasks[0].CurrentProgress, 4);
    EXPECT_FALSE(beginnerTasks.HasRedTag());
    level = 6;
    DBRoleStarUpEvent star;
    star.IsUp = true;
    Fire(star);
    game.Run(0.1f);
    const int before = Bills();
    beginnerTasks.ReceiveTotalReward(false); // refused: tasks not finished
    for (const int task : {1, 1, 2}) beginnerTasks.ReceiveTaskReward(task);
    EXPECT_EQ(Bills(), before + 20);
    EXPECT_FLOAT_EQ(beginnerTasks.GetProgress(), 1);

    // Two adverts at the same time must grant the page's reward only once.
    engine::Scope adverts;
    std::vector<AdvertCallback> callbacks;
    ShowAds.SetHandler(adverts, [&](AdvertCallback callback, const std::string&, BattleModeEnum, int) {
        callbacks.push_back(callback);
        return true;
    });
    beginnerTasks.ReceiveTotalReward(true);
    beginnerTasks.ReceiveTotalReward(true);
    callbacks[0](Outcome::Failed);
    EXPECT_EQ(Bills(), before + 20);
    callbacks[1](Outcome::Done);
    callbacks[0](Outcome::Done);
    EXPECT_EQ(Bills(), before + 520);
    EXPECT_EQ(beginnerTasks.GetSurviveWayVOData().PageIndex, 2);
    EXPECT_TRUE(beginnerTasks.HasRedTag()); // one task is finished: the player owns a hero
    beginnerTasks.ReceiveTaskReward(3);
    beginnerTasks.ReceiveTotalReward(false);
    beginnerTasks.ReceiveTotalReward(false);
    EXPECT_TRUE(beginnerTasks.ReceivePageReward());
    EXPECT_EQ(Bills(), before + 630);
}
