#include "engine/base/calendar.h"
#include "game/core/chosen_battle.h"
#include "game/core/queries.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/progress.h"
#include "game/data/tables.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/items/item_manager.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/mall/vip_manager.h"
#include "game/save/views/stage_view.h"
#include "tests/game/data/put_rows.h"
#include "tests/test_game.h"

using namespace game;
using engine::The;

namespace {

// Two daily missions. The first has two stages, of which stage 2 needs player level 3, and three sweeps (rewards
// without a battle) a day, plus two for adverts. The second is the trial tower.
struct MissionTest : testing::Test {
    static constexpr int Spiders = 10001;
    TestGame Game{{.IsToLobby = false}}; // so that the test can replace table rows before the lobby opens
    DailyMissionManager& Missions = The<DailyMissionManager>();
    engine::Scope Events;
    std::string Calls; // messages of sweep events
    int NewDays = 0;

    MissionTest()
    {
        PutRows<DRDailyMissionBase>(2, [](DRDailyMissionBase& row, int i) {
            row.Id = i ? DailyMissionManager::TrialLand : Spiders;
            row.Type = i ? DailyMissionType::ROADOFTRIAL : DailyMissionType::SPIDER;
            row.DailyChallengeTimes = 3;
            row.AdsDailyChallengeTimes = 2;
            row.UnlockPlayerLevel = 1;
            row.BuyPriceList = {10, 20};
        });
        PutRows<DRDailyMissionStage>(3, [](DRDailyMissionStage& row, int i) {
            row.Id = i + 1;
            row.DailyMissionId = i < 2 ? Spiders : DailyMissionManager::TrialLand;
            row.Order = i + 1;
            row.UnlockPlayerLevel = i == 1 ? 3 : 1;
            row.SceneConfigId = {7};
            row.BattleId = {8};
            row.StageRewards = {{1, 1001, 10}, {1, 1001, 5}};
        });
        PutRows<DRVipPrivilegeLib>(1, [](DRVipPrivilegeLib& row, int) {
            row.Id = 1022;
            row.PrivilegeType = VipPrevilegeEnum::breakthroughMissionCount;
            row.Numericalvalue = 1;
        });
        Game.ToLobby();
        Events.On<DBDailyMissionSwipeEvent>([this](const auto& event) { Calls += event.Message + ";"; });
        Events.On<DBDailyMissionRefreshEvent>([this] { ++NewDays; });
    }
    std::string Sweep(int times)
    {
        for (int i = 0; i < times; ++i) Missions.SwipeDailyMissionStage(1);
        Game.Run(0.1f);
        return std::exchange(Calls, "");
    }
    int Left() const { return Missions.GetDBDailyMissionInfo(Spiders)->sweepTimes; }
};

}

TEST_F(MissionTest, SweepsAreLimitedAndResetDaily)
{
    EXPECT_EQ(Sweep(1), "关卡未通关，不可扫荡！;");
    Missions.StagePass(Spiders, 1);
    EXPECT_TRUE(Missions.CheckDailyMissionRedTag());
    const int bills = The<ItemManager>().GetItemNum(1001);
    EXPECT_EQ(Sweep(2), "扫荡成功！;扫荡成功！;");
    EXPECT_EQ(The<ItemManager>().GetItemNum(1001), bills + 30);
    EXPECT_FALSE(Missions.CheckDailyMissionRedTag());

    // A higher VIP grade gives one more sweep per day; the page must show it at once.
    Edit(*GetDrVipById(10001)).VIPprivilege = {1022};
    The<VipManager>().CollectExp(100);
    Game.Run(0.1f);
    EXPECT_EQ(Left(), 2);
    EXPECT_EQ(Sweep(5), "扫荡成功！;扫荡成功！;扫荡成功！;扫荡成功！;挑战次数不足！;");

    The<engine::Calendar>().Set(DateTime::Parse("2024-05-02 05:00:01"));
    Game.Run(3);
    EXPECT_EQ(NewDays, 1);
    EXPECT_EQ(Left(), 4);
    EXPECT_EQ(Missions.GetDBDailyMissionInfo(Spiders)->adsSweepTimes, 2);
    EXPECT_TRUE(Missions.IsStagePass(Spiders, 1));
    EXPECT_EQ(Missions.GetBuyPrice(Spiders, 1, 3), 60); // purchases beyond the price list cost its last price
}

TEST_F(MissionTest, VictoryUnlocksTheNextMissionStage)
{
    const auto states = [this] {
        std::string all;
        for (const auto& mission : Missions.GetDailyMissionInfoList()) {
            for (const auto& stage : mission.DailyMissionStageInfoList) all += std::to_string(stage.State);
        }
        return all;
    };
    EXPECT_EQ(states(), "100"); // one digit per stage, 0: locked; the last stage is the tower's, locked in this test
    EXPECT_FALSE(ChooseDailyStage(Spiders, 99));
    EXPECT_FALSE(ChooseDailyStage(1, 1));
    EXPECT_EQ(The<ChosenBattle>().DailyStageId, 0);
    EXPECT_TRUE(ChooseDailyStage(Spiders, 1));
    EXPECT_EQ(The<ChosenBattle>().DailyStageId, 1);
    const VOStageInfo stage(*Missions.CurDailyMissionStageInfo());
    EXPECT_EQ(stage.StageMode, DailyMissionType::SPIDER);
    EXPECT_EQ(stage.ChapterIndex, Spiders);
    EXPECT_EQ(stage.SceneConfigId * 10 + stage.BattleId, 78);

    Missions.StagePass(Spiders, 1);
    Missions.StagePass(Spiders, 1);
    EXPECT_EQ(Missions.GetDBDailyMissionInfo(Spiders)->stageList.size(), 1u);
    EXPECT_EQ(states(), "200");
    int need = 0;
    for (const int level : {1, 2}) need += GetDRPlayerLevelByLevel(level).PlayerEXP;
    The<PlayerManager>().AddPlayerExp(need);
    EXPECT_EQ(states(), "210");
    EXPECT_THROW(Missions.GetDailyMissionInfo(1), std::exception);
}
