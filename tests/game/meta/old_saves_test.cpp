#include "engine/base/json.h"
#include "game/lobby/chapter_manager.h"
#include "game/meta/activities/daily_mission_manager.h"
#include "game/meta/activities/off_line_reward_manager.h"
#include "game/meta/activities/signin_manager.h"
#include "game/meta/activities/survive_way_manager.h"
#include "game/meta/activities/task_manager.h"
#include "game/meta/activities/trial_land_manager.h"
#include "game/save/records/activity_records.h"
#include "tests/test_game.h"

#include <algorithm>

using namespace game;
using engine::The;

namespace {

const char* const Modules[] = {"Task", "Signin", "DailyMission", "TrialLand", "SurviveWay", "OffLineReward"};

// Every second key goes, from the first or from the second on.
std::string Half(const std::string& module, size_t first)
{
    const engine::Json json = engine::ParseJson(module);
    std::string half = "{";
    for (size_t i = first; i < json.Members.size(); i += 2) {
        if (half.size() > 1) half += ',';
        engine::AppendJsonText(half, json.Members[i].first);
        half += ':';
        engine::AppendJsonText(half, json.Members[i].second.Text);
    }
    return half + "}";
}

template <class Saved>
Saved Read(const std::string& module)
{
    Saved saved;
    ReadModule(The<DBService>().Load(module), saved);
    return saved;
}

}

TEST(OldSaves, HalfTheKeysAreEnoughForTheActivities)
{
    for (const size_t first : {0, 1}) {
        const engine::TemporaryFolder saves;
        const TestGameOptions options{.DataFolder = saves.Path};
        {
            TestGame game(options);
            The<SigninManager>().ReceiveSigninReward(1);
            The<DailyMissionManager>().StagePass(
                10001, The<DailyMissionManager>().GetDailyMissionInfo(10001).DailyMissionStageInfoList.at(0).StageId);
            game.Run(1);
            for (const char* module : Modules) {
                if (The<DBService>().HasModule(module))
                    The<DBService>().Save(module, Half(The<DBService>().Load(module), first));
            }
        }
        TestGame game(options);
        EXPECT_EQ(The<SigninManager>().GetAllSigninInfo().size(), 8u);
        EXPECT_FALSE(The<TaskManager>().GetTaskProgressInfoList(3).empty());
        EXPECT_FALSE(The<SurviveWayManager>().GetSurviveWayVOData().Tasks.empty());
        EXPECT_TRUE(The<TrialLandManager>().GetCurrentTrialInfo());
        const auto mission = The<DailyMissionManager>().GetDailyMissionInfo(10001);
        EXPECT_EQ(mission.StageList.size(), first == 0 ? 1u : 0u); // that list is the first key
    }
}

TEST(OldSaves, WhatNoTableKnowsIsNamedAndTheRestStays)
{
    const engine::TemporaryFolder saves;
    const TestGameOptions options{.DataFolder = saves.Path};
    {
        TestGame game(options);
        for (int stage = 1011; stage <= 1091; stage += 10) The<ChapterManager>().StagePass(stage); // opens the tasks
        The<SigninManager>().ReceiveSigninReward(1);
        auto tasks = Read<TaskSave>("Task");
        tasks.TaskAchieveProgressList.push_back({7771, 3, 10});
        auto missions = Read<DailyMissionSave>("DailyMission");
        missions.DailyMissionInfoList.push_back({7772, {1}, 1, 1, 1});
        SurviveWaySave way;
        way.SurviveWayInfo = {7773, false, {{7774}}};
        TrialLandSave tower;
        tower.TrialLandInfo.CurrentLayer = 7775, tower.TrialLandInfo.HighestLayer = 9;
        const auto save = [](const char* module, auto& saved) { The<DBService>().Save(module, ModuleText(saved)); };
        save("Task", tasks), save("DailyMission", missions), save("SurviveWay", way), save("TrialLand", tower);
    }
    TestGame game(options);
    for (const char* id : {"7771", "7772", "7773", "7775"}) {
        EXPECT_TRUE(std::any_of(game.Lines.begin(), game.Lines.end(), [&](const std::string& line) {
            return line.find(id) != line.npos;
        })) << id;
    }
    EXPECT_TRUE(The<SigninManager>().GetIsTodaySigned());
    EXPECT_EQ(The<SurviveWayManager>().GetSurviveWayVOData().PageIndex, 1);
    EXPECT_TRUE(The<TrialLandManager>().GetCurrentTrialInfo());
    EXPECT_EQ(Read<TrialLandSave>("TrialLand").TrialLandInfo.HighestLayer, 9);
}
