#pragma once
#include "engine/base/calendar.h"
#include "engine/base/fields.h"
#include "engine/base/services.h"
#include "game/core/enums/tasks.h"

namespace game {

using engine::Archive;
using engine::DateTime;
using engine::OrderedMap;

struct DBTaskProgress {
    int taskId = 0;
    float taskCurrentProgress = 0, taskTotalProgress = 0;
    int taskState = 0; // values: see RewardState
    void Fields(Archive& a)
    {
        a("taskId", taskId)("taskCurrentProgress", taskCurrentProgress)("taskTotalProgress", taskTotalProgress);
        a("taskState", taskState);
    }
};

struct DBTaskActivityProgress {
    int index = 0, progressValue = 0; // index of the reward box, and the points needed to open it
    int state = 0;                    // values: see RewardState
    void Fields(Archive& a) { a("index", index)("progressValue", progressValue)("state", state); }
};

struct TaskSave {
    int CurrentDailyTaskActivity = 0, CurrentWeekTaskActivity = 0;
    std::vector<DBTaskProgress> DailyTaskProgressList, TaskWeekProgressList, TaskAchieveProgressList;
    std::vector<DBTaskActivityProgress> DailyTaskActivityProgressList, WeekTaskActivityProgressList;
    DateTime DailyRefreshTime, WeekRefreshTime;
    void Fields(Archive& a)
    {
        a("CurrentDailyTaskActivity", CurrentDailyTaskActivity)("CurrentWeekTaskActivity", CurrentWeekTaskActivity);
        a("DailyTaskProgressList", DailyTaskProgressList)("TaskWeekProgressList", TaskWeekProgressList);
        a("TaskAchieveProgressList", TaskAchieveProgressList);
        a("TaskActivityProgressList", DailyTaskActivityProgressList); // this field has a different name in the file
        a("WeekTaskActivityProgressList", WeekTaskActivityProgressList);
        a("DailyRefreshTime", DailyRefreshTime)("WeekRefreshTime", WeekRefreshTime);
    }
};

struct DBRewardInfo {
    int rewardType = 0; // values: see RewardKind
    int id = 0, num = 0;
    bool isVip = false; // true: the player's VIP grade added this reward
    DBRewardInfo() = default;
    explicit DBRewardInfo(const std::vector<int>& cell) : rewardType(cell.at(0)), id(cell.at(1)), num(cell.at(2)) {}
    DBRewardInfo CopySelf() const
    {
        DBRewardInfo copy = *this;
        copy.isVip = false;
        return copy;
    }
    void Fields(Archive& a) { a("rewardType", rewardType)("id", id)("num", num)("isVip", isVip); }
};

struct DBSigninInfo {
    int signDayIndex = 0; // day of the sign-in rewards, counted from 1
    int signState = 0;    // values: see RewardState
    std::shared_ptr<DBRewardInfo> RewardInfo = std::make_shared<DBRewardInfo>();
    void Fields(Archive& a) { a("signDayIndex", signDayIndex)("signState", signState)("RewardInfo", RewardInfo); }
};

struct SigninSave {
    DateTime SigninRefreshTime;
    int CurrentSigninDays = 0, TotalSigninDays = 0;
    std::vector<DBSigninInfo> SigninInfoList;
    bool IsTodaySigned = false;
    void Fields(Archive& a)
    {
        a("SigninRefreshTime", SigninRefreshTime)("CurrentSigninDays", CurrentSigninDays);
        a("TotalSigninDays", TotalSigninDays)("SigninInfoList", SigninInfoList)("IsTodaySigned", IsTodaySigned);
    }
};

struct DBDailyMissionInfo {
    int id = 0;
    std::vector<int> stageList; // ids of passed stages
    // Sweeps left today, how many of these need an advert, and sweeps per day.
    int sweepTimes = 0, adsSweepTimes = 0, maxSweepTimes = 0;
    void Fields(Archive& a)
    {
        a("id", id)("stageList", stageList)("sweepTimes", sweepTimes)("adsSweepTimes", adsSweepTimes);
        a("maxSweepTimes", maxSweepTimes);
    }
};

struct DailyMissionSave {
    std::vector<DBDailyMissionInfo> DailyMissionInfoList;
    DateTime RefreshDateTime;
    int CurSelect = 0;
    void Fields(Archive& a)
    {
        a("DailyMissionInfoList", DailyMissionInfoList)("RefreshDateTime", RefreshDateTime)("CurSelect", CurSelect);
    }
};

struct DBRecruitProgress {
    int recruitCardGroup = 0;
    int MiniMum = 0, MaxMum = 0; // draws since the last small and since the last big guaranteed reward
    void Fields(Archive& a) { a("recruitCardGroup", recruitCardGroup)("MiniMum", MiniMum)("MaxMum", MaxMum); }
};

struct RecruitSave {
    std::vector<DBRecruitProgress> RecruitProgressList;
    bool IsFarstRecruit = false;
    DateTime RefreshFreeTime;
    void Fields(Archive& a)
    {
        a("RecruitProgressList", RecruitProgressList)("IsFarstRecruit", IsFarstRecruit);
        a("RefreshFreeTime", RefreshFreeTime);
    }
};

struct DBSurviveWayTaskInfo {
    int TaskId = 0;
    SurviveWayTaskEnum TaskType{};
    int TaskTargetId = 0; // hero id, for task types that need a hero
    bool Receive = false;
    int CurrentProgress = 0, TotalProgress = 0;
    void Fields(Archive& a)
    {
        a("TaskId", TaskId)("TaskType", TaskType)("TaskTargetId", TaskTargetId)("Receive", Receive);
        a("CurrentProgress", CurrentProgress)("TotalProgress", TotalProgress);
    }
};

struct DBSurviveWayInfo {
    int PageId = 0;
    bool ReceivePageReward = false;
    std::vector<DBSurviveWayTaskInfo> Task;
    void Fields(Archive& a) { a("PageId", PageId)("ReceivePageReward", ReceivePageReward)("Task", Task); }
};

struct SurviveWaySave {
    DBSurviveWayInfo SurviveWayInfo;
    void Fields(Archive& a) { a("SurviveWayInfo", SurviveWayInfo); }
};

struct OffLineRewardSave {
    DateTime OffLineTime;
    int FastHangupNum = 0, Level = 0;
    DateTime HangupRefreshTime;
    void Fields(Archive& a)
    {
        a("OffLineTime", OffLineTime)("FastHangupNum", FastHangupNum)("Level", Level);
        a("HangupRefreshTime", HangupRefreshTime);
    }
};

struct DBBattleRoleInfo {
    int RoleId = 0, RoleHp = 0, RoleMaxHp = 0;
    void Fields(Archive& a) { a("RoleId", RoleId)("RoleHp", RoleHp)("RoleMaxHp", RoleMaxHp); }
};

struct DBTalentInfo {
    int TalentId = 0, TalentNum = 0;
    int RoleId = 0; // hero with this talent; 0: the whole team
    void Fields(Archive& a) { a("TalentId", TalentId)("TalentNum", TalentNum)("RoleId", RoleId); }
};

// A run in the tower. After its end, this record keeps the collected gold until the gold is paid out.
struct DBTrialRun {
    int CurrentLayer = 1; // layer that the player plays now or next
    int RewardNum = 0;    // gold collected in this run
    bool IsCanReconnect = false;
    std::vector<DBBattleRoleInfo> RoleInfoList;
    std::vector<DBTalentInfo> TalentInfoList;
};

struct DBTrialLandInfo {
    DBTrialRun Run;
    int CurrentPassLayer = 0; // highest layer passed today
    int HighestLayer = 0;     // highest layer ever passed
    int CurrentDiff = 1;
    bool IsPass = false; // true: all layers of CurrentDiff were won, and the next difficulty is still locked
    int ChallengeNum = 0;
    OrderedMap<int, int> BuyHelpRewardInfo;
    std::vector<int> ReceiveDailyRewardInfo;
    DateTime NextRefreshTime = engine::The<engine::Calendar>().NextRefresh();
    void Fields(Archive& a)
    {
        a("CurrentLayer", Run.CurrentLayer)("CurrentPassLayer", CurrentPassLayer)("HighestLayer", HighestLayer);
        a("CurrentDiff", CurrentDiff)("IsPass", IsPass)("ChallengeNum", ChallengeNum)("RewardNum", Run.RewardNum);
        a("IsCanReconnect", Run.IsCanReconnect)("RoleInfoList", Run.RoleInfoList);
        a("TalentInfoList", Run.TalentInfoList);
        a("BuyHelpRewardInfo", BuyHelpRewardInfo)("ReceiveDailyRewardInfo", ReceiveDailyRewardInfo);
        a("NextRefreshTime", NextRefreshTime);
    }
};

struct TrialLandSave {
    DBTrialLandInfo TrialLandInfo;
    void Fields(Archive& a) { a("TrialLandInfo", TrialLandInfo); }
};

struct DBRelicBoxInfo {
    int BoxLevel = 0, CurrentExp = 0;
    std::vector<int> BoxLevleReward; // box levels whose reward was collected
    void Fields(Archive& a) { a("BoxLevel", BoxLevel)("CurrentExp", CurrentExp)("BoxLevleReward", BoxLevleReward); }
};

struct DBRelicGridInfo {
    enum State { Empty, Filled, Locked };
    int Id = 0;
    int Status = Locked;
    int RelicId = 0;
    void Fields(Archive& a) { a("Id", Id)("Status", Status)("RelicId", RelicId); }
};

struct DBRelicInfo {
    int RelicId = 0, HaveNumber = 0;
    bool Wear = false;
    void Fields(Archive& a) { a("RelicId", RelicId)("HaveNumber", HaveNumber)("Wear", Wear); }
};

struct DBRelicTalentRedData { // state of one talent's red dot
    bool Showed = false, FirstUnlock = false;
    bool ShowRed() const { return FirstUnlock && !Showed; }
};

struct RelicSave {
    DBRelicBoxInfo RelicInfo;
    OrderedMap<int, std::vector<DBRelicGridInfo>> GridInfo; // key: hero id; value: the hero's relic slots
    OrderedMap<int, DBRelicInfo> AllHaveRelic;              // key: relic id
    OrderedMap<int, bool> RelicTalentRed;                   // key: talent type; true: the player has seen its red dot
    void Fields(Archive& a)
    {
        a("RelicInfo", RelicInfo)("GridInfo", GridInfo)("AllHaveRelic", AllHaveRelic);
        a("RelicTalentRed", RelicTalentRed);
    }
};

}
