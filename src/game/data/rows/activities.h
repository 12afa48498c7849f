#pragma once
#include "game/core/enums/lobby.h"
#include "game/core/enums/tasks.h"
#include "game/data/rows/row.h"

// What the game rewards from day to day.
namespace game {

// Grades have consecutive ids.
struct DRVip : DataRow {
    int VIPgrade = 0;
    int Levelupexperience = 0; // from the grade below
    Ints VIPprivilege;
    int VIPgiftbag = 0; // row of RechargeLib
    int Dailypack = 0;  // row of VipDaliy, or none
    Ints Newfeatures;
    int Previewfunction = 0;
    Ints Upfeatures;

    void Fields(Archive& a) override
    {
        a("Id", Id)("VIPgrade", VIPgrade)("Levelupexperience", Levelupexperience)("VIPprivilege", VIPprivilege);
        a("VIPgiftbag", VIPgiftbag)("Dailypack", Dailypack)("Newfeatures", Newfeatures);
        a("Previewfunction", Previewfunction)("Upfeatures", Upfeatures);
    }
};

struct DRVipDaliy : DataRow {
    IntLists VIPpackage; // [kind, id, count]

    void Fields(Archive& a) override { a("Id", Id)("VIPpackage", VIPpackage); }
};

struct DRVipPrivilegeLib : DataRow {
    VipPrevilegeEnum PrivilegeType = {};
    Ints RewardType;     // [1] all rewards, [2, item] only this
    int Numerictype = 0; // 1: per mille of the count, else added to it
    float Numericalvalue = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("PrivilegeType", PrivilegeType)("RewardType", RewardType)("Numerictype", Numerictype);
        a("Numericalvalue", Numericalvalue);
    }
};

// One step of a pass, reached by winning a stage.
struct DRBattlePass : DataRow {
    int BattlePassType = 0;      // 1 stars, 2 growth fund, 3 breakthroughs, 4 skills
    int BattlePassCondition = 0; // stage
    IntLists BattlePassNormalReward, BattlePassSpecialReward;

    void Fields(Archive& a) override
    {
        a("Id", Id)("BattlePassType", BattlePassType)("BattlePassCondition", BattlePassCondition);
        a("BattlePassNormalReward", BattlePassNormalReward)("BattlePassSpecialReward", BattlePassSpecialReward);
    }
};

// A task. Achievements climb through TaskValues, the others know only the first.
struct DRTaskLib : DataRow {
    static constexpr const char* Missing = "任务库表.xlsx 中找不到id={0}的配置数据!";

    int TaskCategory = 0; // 3 is an achievement
    TaskEnum TaskType = {};
    Ints TaskRoleId; // [0] everybody, else [kind, id]
    Ints TaskValues;
    std::vector<IntLists> TaskReward; // for each value: [kind, id, count]
    int TaskActivity = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id).Cell(4)("TaskCategory", TaskCategory)("TaskType", TaskType)("TaskRoleId", TaskRoleId)(
            "TaskValues", TaskValues)("TaskReward", TaskReward)("TaskActivity", TaskActivity);
    }
};

// The daily or weekly tasks of one task level.
struct DRTaskDaily : DataRow {
    static constexpr const char* Missing = "任务库表.xlsx 中找不到id={0}的配置数据!";

    int Tasktype = 0; // 1 daily, 2 weekly
    int DailyTaskLevel = 0;
    Ints TaskLibIds;
    int UnlockPlayerLevel = 0;
    std::vector<IntLists> DailyActivityRewards; // for each box: [item, count]

    void Fields(Archive& a) override
    {
        a("Id", Id)("Tasktype", Tasktype)("DailyTaskLevel", DailyTaskLevel)("TaskLibIds", TaskLibIds);
        a("UnlockPlayerLevel", UnlockPlayerLevel)("DailyActivityRewards", DailyActivityRewards);
    }
};

// Pages follow each other in table order, from 100001 on.
struct DRSurviveWayPage : DataRow {
    static constexpr const char* Missing = "求生之路篇章表.xlsx 中找不到id={0}的配置数据！";

    int Survivalchapter = 0;
    Ints Survivaltask;
    IntLists Survivalreward; // [item, count]

    void Fields(Archive& a) override
    {
        a("Id", Id)("Survivalchapter", Survivalchapter)("Survivaltask", Survivaltask);
        a("Survivalreward", Survivalreward);
    }
};

struct DRSurviveWayTask : DataRow {
    static constexpr const char* Missing = "求生之路任务表.xlsx 中找不到id={0}的配置数据! ";

    SurviveWayTaskEnum SurvivalTasktype = {};
    int SurvivalTaskRoleId = 0, SurvivalTaskValues = 0;
    IntLists SurvivalTaskreward; // [kind, id, count]
    int TargetType = 0;          // 0 none, 1 a hero, 2 a monster, 3 a relic

    void Fields(Archive& a) override
    {
        a("Id", Id)("SurvivalTasktype", SurvivalTasktype)("SurvivalTaskRoleId", SurvivalTaskRoleId);
        a("SurvivalTaskValues", SurvivalTaskValues)("SurvivalTaskreward", SurvivalTaskreward);
        a("TargetType", TargetType);
    }
};

// A day of the eight, as 1000 + day.
struct DRSignin : DataRow {
    static constexpr const char* Missing = "签到配置表.xlsx 中找不到id={0}的配置！";

    Ints SigninWeek;         // [kind, id, count] the first time round
    IntLists SigninFollowup; // later rounds; the last one stays

    void Fields(Archive& a) override { a("Id", Id)("SigninWeek", SigninWeek)("SigninFollowup", SigninFollowup); }
};

// What the team earns while nobody plays.
struct DROffLineReward : DataRow {
    int Offlinelevel = 0;
    int Unlocklevel = 0;    // stage
    int Hanguptime = 0;     // seconds that count at most
    IntLists Hangupbonus1;  // [item, count] a minute
    IntLists Hangupbonus2;  // [item, count] a half hour
    Ints Bezahlenaufgelegt; // diamonds for each quick one after the free one
    int SchnelleDauer = 0;
    int HangupMaxNum = 0; // paid ones a day

    void Fields(Archive& a) override
    {
        a("Id", Id)("Offlinelevel", Offlinelevel)("Unlocklevel", Unlocklevel)("Hanguptime", Hanguptime);
        a("Hangupbonus1", Hangupbonus1)("Hangupbonus2", Hangupbonus2)("Bezahlenaufgelegt", Bezahlenaufgelegt);
        a("SchnelleDauer", SchnelleDauer)("HangupMaxNum", HangupMaxNum);
    }
};

// What the tower's layers pay, and what may be bought there.
struct DRTrialLandRewardLib : DataRow {
    static constexpr const char* Missing = "爬塔奖励表.xlsx 中没找到id={0}的数据！请检查！";

    int ClimbthetowerLayers = 0; // row of BattleBaseRoadOfTrial
    int PushTowerdifficulty = 0;
    int Typeofactivity = 0; // 1 daily, 2 for sale
    int Climbthetowertype = 0;
    IntLists Climbthetoweraward; // [kind, id, count]
    int Purchases = 0, Originalpricediamonds = 0, Currentpricediamonds = 0, IconID = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("ClimbthetowerLayers", ClimbthetowerLayers)("PushTowerdifficulty", PushTowerdifficulty);
        a("Typeofactivity", Typeofactivity)("Climbthetowertype", Climbthetowertype);
        a("Climbthetoweraward", Climbthetoweraward)("Purchases", Purchases);
        a("Originalpricediamonds", Originalpricediamonds)("Currentpricediamonds", Currentpricediamonds);
        a("IconID", IconID);
    }
};

// A monster that can be collected once its stage is passed.
struct DRMonsterManual : DataRow {
    static constexpr const char* Missing = "怪物图鉴表.xlsx 中没找到id={0}的数据！请检查！";

    int UnlockStageId = 0, UnlockMonsterId = 0;
    IntLists Rewards; // [kind, id, count]

    void Fields(Archive& a) override
    {
        a("Id", Id)("UnlockStageId", UnlockStageId)("UnlockMonsterId", UnlockMonsterId)("Rewards", Rewards);
    }
};

}
