#pragma once
#include "game/core/enums/lobby.h"
#include "game/core/enums/tasks.h"
#include "game/data/rows/column_rules.h"

// Daily and long-term rewards: VIP, passes, tasks, sign-in, offline rewards and the monster manual.
namespace game {

// A VIP grade. The ids of the grades are consecutive.
struct DRVip : DataRow {
    int VIPgrade = 0;
    int Levelupexperience = 0; // VIP points needed to get from the previous VIP grade to this one
    Ints VIPprivilege;
    int VIPgiftbag = 0;
    int Dailypack = 0;
    Ints Newfeatures;
    int Previewfunction = 0;
    Ints Upfeatures;

    void Fields(Archive& a) override
    {
        a("Id", Id)("VIPgrade", VIPgrade)("Levelupexperience", Levelupexperience);
        a("VIPprivilege", WithRule(VIPprivilege, "none or VipPrivilegeLib"));
        a("VIPgiftbag", WithRule(VIPgiftbag, "VIPgrade=0 none or RechargeLib"))(
            "Dailypack", WithRule(Dailypack, "none or VipDaliy"));
        a("Newfeatures", WithRule(Newfeatures, "none or VipPrivilegeLib"));
        a("Previewfunction", WithRule(Previewfunction, "none or VipPrivilegeLib"));
        a("Upfeatures", WithRule(Upfeatures, "none or VipPrivilegeLib"));
    }
};

struct DRVipDaliy : DataRow {
    IntLists VIPpackage; // content of the daily pack: [kind, id, count]

    void Fields(Archive& a) override { a("Id", Id)("VIPpackage", WithRule(VIPpackage, AnyReward)); }
};

struct DRVipPrivilegeLib : DataRow {
    VipPrevilegeEnum PrivilegeType = {};
    enum RewardScope { AllRewards = 1, OneItem };
    Ints RewardType;     // rewards that the privilege increases: [AllRewards] or [OneItem, item]
    int Numerictype = 0; // 1: Numericalvalue is per mille, see IsPerMille
    float Numericalvalue = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("PrivilegeType", WithRule(PrivilegeType, "VipPrevilegeEnum and text_vip_{0} or text_vip_{0}_1"));
        a("RewardType", WithRule(RewardType, "[0-1] or [2, Item]"))("Numerictype", Numerictype);
        a("Numericalvalue", Numericalvalue);
    }
    bool IsFor(RewardScope rewards) const { return !RewardType.empty() && RewardType[0] == rewards; }
    // True: Numericalvalue is per mille of a reward's count; false: it is added to the count.
    bool IsPerMille() const { return Numerictype == 1; }
};

// One step of a battle pass, reached by winning a stage.
struct DRBattlePass : DataRow {
    int BattlePassType = 0;      // 1: stars, 2: growth fund, 3: breakthroughs, 4: skills
    int BattlePassCondition = 0; // id of the stage to win
    IntLists BattlePassNormalReward, BattlePassSpecialReward;

    void Fields(Archive& a) override
    {
        a("Id", Id)("BattlePassType", WithRule(BattlePassType, "1-4"));
        a("BattlePassCondition", WithRule(BattlePassCondition, "ChapterStage"));
        a("BattlePassNormalReward", WithRule(BattlePassNormalReward, AnyReward));
        a("BattlePassSpecialReward", WithRule(BattlePassSpecialReward, AnyReward));
    }
};

// A task. Achievements have several goals in TaskValues, reached one after another; other tasks use only the first.
struct DRTaskLib : DataRow {
    static constexpr const char* Missing = "任务库表.xlsx 中找不到id={0}的配置数据!";

    int TaskCategory = 0; // kind of task; 3: achievement
    TaskEnum TaskType = {};
    enum Target { Anything, Mission, Hero, Chapter, RelicQuality = 5, RelicKey };
    Ints TaskRoleId; // target of the task, such as a hero: [Anything] or [Target, id]
    Ints TaskValues;
    std::vector<IntLists> TaskReward; // for each goal: [kind, id, count]
    int TaskActivity = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id).SkipToCell(4)("TaskCategory", WithRule(TaskCategory, "1-3"))(
            "TaskType", WithRule(TaskType, "TaskEnum and text_Task_{0}"));
        a("TaskRoleId", WithRule(TaskRoleId, "[0] or [1, text_Dailycopy_title_{0}] or [2, NewRoleBase] or [3, "
                                             "ChapterBase] or [5, text_Atlas_{0}] or [6, text_relics_{0}]"));
        a("TaskValues", WithRule(TaskValues, "goal>0"))("TaskReward", WithRule(TaskReward, AnyReward))("TaskActivity",
                                                                                                       TaskActivity);
    }
};

// The daily or weekly tasks for one task level of the player.
struct DRTaskDaily : DataRow {
    static constexpr const char* Missing = "任务库表.xlsx 中找不到id={0}的配置数据!";

    int Tasktype = 0; // 1: daily, 2: weekly
    int DailyTaskLevel = 0;
    Ints TaskLibIds;
    int UnlockPlayerLevel = 0;
    std::vector<IntLists> DailyActivityRewards; // [item, count] for reaching 20, 40, 60, 80 and 100 activity points

    void Fields(Archive& a) override
    {
        a("Id", Id)("Tasktype", WithRule(Tasktype, "1-2"))("DailyTaskLevel", DailyTaskLevel);
        a("TaskLibIds", WithRule(TaskLibIds, "TaskLib"))("UnlockPlayerLevel", UnlockPlayerLevel);
        a("DailyActivityRewards", WithRule(DailyActivityRewards, "5 of [Item, count]"));
    }
};

// A page of survival tasks. The pages follow each other in table order; the first id is 100001.
struct DRSurviveWayPage : DataRow {
    static constexpr const char* Missing = "求生之路篇章表.xlsx 中找不到id={0}的配置数据！";

    int Survivalchapter = 0; // number of the page, from 1; no chapter of the campaign
    Ints Survivaltask;
    IntLists Survivalreward; // [item, count]

    void Fields(Archive& a) override
    {
        a("Id", Id)("Survivalchapter", Survivalchapter)("Survivaltask", WithRule(Survivaltask, "SurviveWayTask"));
        a("Survivalreward", WithRule(Survivalreward, AnyReward));
    }
};

struct DRSurviveWayTask : DataRow {
    static constexpr const char* Missing = "求生之路任务表.xlsx 中找不到id={0}的配置数据! ";

    SurviveWayTaskEnum SurvivalTasktype = {};
    int SurvivalTaskRoleId = 0, SurvivalTaskValues = 0;
    IntLists SurvivalTaskreward; // [kind, id, count]
    int TargetType = 0;          // 0: no target, 1: hero, 2: relic quality, 3: key for relic boxes

    void Fields(Archive& a) override
    {
        a("Id", Id)("SurvivalTasktype", WithRule(SurvivalTasktype, "SurviveWayTaskEnum and text_survival_{0}"));
        a("SurvivalTaskRoleId",
          WithRule(SurvivalTaskRoleId, "TargetType=0 anything or TargetType=1 NewRoleBase or TargetType=2 "
                                       "text_Atlas_{0} or TargetType=3 text_relics_{0}"));
        a("SurvivalTaskValues", SurvivalTaskValues)("SurvivalTaskreward", WithRule(SurvivalTaskreward, AnyReward));
        a("TargetType", TargetType);
    }
};

// The rewards of one of the eight sign-in days. The id is 1000 + day.
struct DRSignin : DataRow {
    static constexpr const char* Missing = "签到配置表.xlsx 中找不到id={0}的配置！";

    Ints SigninWeek;         // [kind, id, count] in the first round of eight days
    IntLists SigninFollowup; // [kind, id, count] for each eight-day cycle after the first; the last entry repeats

    void Fields(Archive& a) override
    {
        a("Id", Id)("SigninWeek", WithRule(SigninWeek, AnyReward))("SigninFollowup",
                                                                   WithRule(SigninFollowup, AnyReward));
    }
};

// Rewards that the team earns while the game is closed.
struct DROffLineReward : DataRow {
    int Offlinelevel = 0;
    int Unlocklevel = 0;    // id of the stage that unlocks the rewards of this row
    int Hanguptime = 0;     // seconds: longest time that earns rewards
    IntLists Hangupbonus1;  // [item, count] per minute
    IntLists Hangupbonus2;  // [item, count] per half hour
    Ints Bezahlenaufgelegt; // diamonds for each quick patrol after the free one
    int SchnelleDauer = 0;
    int HangupMaxNum = 0; // paid quick patrols per day

    void Fields(Archive& a) override
    {
        a("Id", Id)("Offlinelevel", Offlinelevel)("Unlocklevel", WithRule(Unlocklevel, "ChapterStage"));
        a("Hanguptime", Hanguptime)("Hangupbonus1", WithRule(Hangupbonus1, "[Item, count]"));
        a("Hangupbonus2", WithRule(Hangupbonus2, "[Item, count]"))("Bezahlenaufgelegt", Bezahlenaufgelegt);
        a("SchnelleDauer", SchnelleDauer)("HangupMaxNum", HangupMaxNum);
    }
};

// Rewards of the tower's layers, and the goods of the tower's shop.
struct DRTrialLandRewardLib : DataRow {
    static constexpr const char* Missing = "爬塔奖励表.xlsx 中没找到id={0}的数据！请检查！";

    int ClimbthetowerLayers = 0;
    int PushTowerdifficulty = 0;
    int Typeofactivity = 0; // kind of entry. 1: daily reward, 2: goods for sale
    int Climbthetowertype = 0;
    IntLists Climbthetoweraward; // [kind, id, count]
    int Purchases = 0, Originalpricediamonds = 0, Currentpricediamonds = 0, IconID = 0;

    void Fields(Archive& a) override
    {
        a("Id", Id)("ClimbthetowerLayers", WithRule(ClimbthetowerLayers, "BattleBaseRoadOfTrial"));
        a("PushTowerdifficulty", PushTowerdifficulty)("Typeofactivity", WithRule(Typeofactivity, "1-2"));
        a("Climbthetowertype", Climbthetowertype)("Climbthetoweraward", WithRule(Climbthetoweraward, AnyReward));
        a("Purchases", Purchases)("Originalpricediamonds", Originalpricediamonds);
        a("Currentpricediamonds", Currentpricediamonds)("IconID", IconID);
    }
};

// A monster of the manual. Its reward can be collected once the player has won the stage UnlockStageId.
struct DRMonsterManual : DataRow {
    static constexpr const char* Missing = "怪物图鉴表.xlsx 中没找到id={0}的数据！请检查！";

    int UnlockStageId = 0, UnlockMonsterId = 0;
    IntLists Rewards; // [kind, id, count]

    void Fields(Archive& a) override
    {
        a("Id", Id)("UnlockStageId", WithRule(UnlockStageId, "ChapterStage"));
        a("UnlockMonsterId", WithRule(UnlockMonsterId, "MonsterBase"))("Rewards", WithRule(Rewards, AnyReward));
    }
};

}
