/*
 * Manages daily tasks, weekly tasks and achievements in one saved record. Actions and reached
 * totals raise the progress through RaiseProgress, which marks a task as ready when it meets its
 * goal; a granted daily or weekly task adds points, and the points make boxes ready. Tick replaces
 * the daily and weekly lists when their time has come and first pays what was left uncollected.
 * Achievements are not replaced but move on to their next goal. OnLoaded removes unknown rows and
 * repairs goals first, because the other methods look up table rows by the saved ids.
 */
#include "game/meta/activities/task_manager.h"

#include "engine/app/forms.h"
#include "engine/app/tables.h"
#include "engine/app/texts.h"
#include "engine/base/calendar.h"
#include "game/core/date_time.h"
#include "game/core/db_modules.h"
#include "game/core/enums/states.h"
#include "game/core/form_ids.h"
#include "game/core/red_dots.h"
#include "game/core/red_tags.h"
#include "game/data/rows/activities.h"
#include "game/data/rows/progress.h"
#include "game/data/rows/system.h"
#include "game/data/tables.h"
#include "game/lobby/go_to.h"
#include "game/lobby/lobby_entry.h"
#include "game/meta/activities/activity_events.h"
#include "game/meta/function_unlock.h"
#include "game/meta/items/player_manager.h"
#include "game/meta/items/reward_popup.h"
#include "game/meta/items/reward_utility.h"
#include "game/save/known_rows.h"

#include <algorithm>

namespace game {

namespace {

constexpr int Minute = 60; // seconds

int StateAt(float progress, float goal) { return progress >= goal ? RewardState::Ready : RewardState::NotReached; }

// Tasks that count days start with 1, for today.
DBTaskProgress NewTask(const DRTaskLib& row)
{
    // A task begins with the first goal of its row. A task that counts days and has the goal 1 is
    // therefore ready as soon as it is created.
    const float progress = row.TaskType == TaskEnum::TotalSignIn ? 1 : 0, goal = float(row.TaskValues.at(0));
    return {row.Id, progress, goal, StateAt(progress, goal)};
}

// Called for an achievement whose current reward was taken. After the last goal the achievement stays taken.
void BeginNextGoal(DBTaskProgress& task)
{
    const Ints& goals = GetDRTaskLib(task.taskId).TaskValues;
    // Needs goals in ascending order. With goals 10, 20 and 50, a finished goal of 20 leads to 50,
    // and a progress of 60 makes that one ready at once. After 50 there is no next goal.
    const auto next = std::upper_bound(goals.begin(), goals.end(), int(task.taskTotalProgress));
    if (next != goals.end()) task.taskTotalProgress = float(*next);
    task.taskState =
        next == goals.end() ? RewardState::Taken : StateAt(task.taskCurrentProgress, task.taskTotalProgress);
}

bool Fits(const DRTaskLib& row, const PlayerAction& action)
{
    if (row.TaskType != action.Kind) return false;
    // The first number says how to read the second. For a chapter, the second is the id of a table
    // row whose Chapter is compared with the action; otherwise it is compared directly.
    const int kind = row.TaskRoleId.at(0);
    if (kind == DRTaskLib::Anything) return true;
    const int target = row.TaskRoleId.at(1);
    return action.Target == (kind == DRTaskLib::Chapter ? GetDRChapterBaseById(target).Chapter : target);
}

// Returns false if nothing changed. Progress never decreases, so a reached reward remains.
bool RaiseProgress(DBTaskProgress& task, float progress, bool isAnnounced)
{
    const float before = task.taskCurrentProgress;
    task.taskCurrentProgress = std::max(before, progress);
    // A task that is ready or still short of its goal only stores the progress. Achievements
    // profit from this: what is counted beyond the current goal is kept for the next one.
    if (task.taskState != RewardState::NotReached || task.taskCurrentProgress < task.taskTotalProgress)
        return progress > before;
    task.taskState = RewardState::Ready;
    auto& forms = The<engine::Forms>();
    // The tip opens only at the change to ready, and not for totals that are merely caught up at
    // the start or after new tasks have been set.
    if (isAnnounced && forms.Has(UIFormId::TaskCompleteTipForm))
        forms.Open(UIFormId::TaskCompleteTipForm, VOTaskProgressInfo(task));
    return true;
}

// The two overloads let HasReadyReward and GrantUncollected treat tasks and boxes with the same
// code.
int StateOf(const DBTaskProgress& task) { return task.taskState; }
int StateOf(const DBTaskActivityProgress& box) { return box.state; }
template <class List>
bool HasReadyReward(const List& list)
{
    return std::any_of(list.begin(), list.end(),
                       [](const auto& item) { return StateOf(item) == RewardState::Ready; });
}

}

TaskManager::TaskManager() : SavedFeature(Constant::DBModule::Task) {}

std::vector<DBTaskProgress>& TaskManager::Tasks(Kind kind)
{
    return kind == Daily  ? m_Saved.DailyTaskProgressList
           : kind == Week ? m_Saved.TaskWeekProgressList
                          : m_Saved.TaskAchieveProgressList;
}
// Everything except Daily gives the weekly boxes, also Achieve, which has none. Callers that
// accept a kind from outside must check it, as ReceiveTaskActivityReward and
// GetTaskActivityProcessInfoList do.
std::vector<DBTaskActivityProgress>& TaskManager::Boxes(Kind kind)
{
    return kind == Daily ? m_Saved.DailyTaskActivityProgressList : m_Saved.WeekTaskActivityProgressList;
}
int& TaskManager::Points(Kind kind)
{
    return kind == Daily ? m_Saved.CurrentDailyTaskActivity : m_Saved.CurrentWeekTaskActivity;
}

// ---- Lists

void TaskManager::OnLoaded()
{
    for (const Kind kind : {Daily, Week, Achieve}) {
        // Runs before the steps below, which look up the row of each task. Only removed
        // achievements are kept for AddUnknown, since daily and weekly tasks are replaced
        // regularly anyway.
        auto unknown = RemoveUnknown<DRTaskLib>("task", Tasks(kind), &DBTaskProgress::taskId);
        if (kind == Achieve) m_UnknownAchievements = std::move(unknown);
        UpdateOutdatedGoals(Tasks(kind));
    }
    // A save without a time belongs to a player who is just starting. Its first day ends at the
    // next refresh.
    if (m_Saved.DailyRefreshTime == DateTime()) m_Saved.DailyRefreshTime = The<engine::Calendar>().NextRefresh();
    if (Tasks(Daily).empty() || Boxes(Daily).empty()) ReplaceTasks(Daily);
    CorrectSavedTime(m_Saved.WeekRefreshTime, TimeSpan::Days(7));
    // Lists can also be empty because their tasks have been removed from the table. A new week
    // then begins early.
    if (m_Saved.WeekRefreshTime == DateTime() || Tasks(Week).empty() || Boxes(Week).empty()) BeginWeek();
    for (const Kind kind : {Daily, Week}) ResetBoxGoals(kind);
    auto& achievements = Tasks(Achieve);
    for (DBTaskProgress& task : achievements) {
        if (task.taskState == RewardState::Taken) BeginNextGoal(task); // an update can have added a goal
    }
    // Adds the achievements that the save does not have yet: the whole category for a new player,
    // or those that an update brought.
    for (const DRTaskLib* row : GetDRTaskLibListByCategory(3)) {
        const auto isIt = [&](const DBTaskProgress& task) { return task.taskId == row->Id; };
        if (std::none_of(achievements.begin(), achievements.end(), isIt)) achievements.push_back(NewTask(*row));
    }
}

// Writes the achievements that this release does not know back into the save, so that their
// progress is not lost.
void TaskManager::AddUnknown(TaskSave& saved) const
{
    auto& all = saved.TaskAchieveProgressList;
    all.insert(all.end(), m_UnknownAchievements.begin(), m_UnknownAchievements.end());
}

void TaskManager::Subscribe()
{
    // Only called at the start, not after each load: while a cloud save is being restored, other managers can still
    // have the previous player's progress.
    if (UpdateReachedValues(false)) SaveSoon();
    The<LobbyEntries>().Add({.Slot = LobbySlot::Right,
                             .Order = 4,
                             .Form = UIFormId::TaskFrom,
                             .RequiredFunction = Function::Task,
                             .Picture = "main_Icon_renwu",
                             .TextKey = "text_main_btn_task",
                             .RedDot = RedDots::Tasks,
                             .Sound = 40005});
    ListenForActions(m_Scope, [this](const PlayerActions& actions) { CountActions(actions); });
    The<RedTags>().Check(RedDots::DailyTaskDone, [this] { return HasDailyTaskReward(); });
    The<RedTags>().Check(RedDots::WeeklyTaskDone, [this] { return HasWeekTaskReward(); });
    The<RedTags>().Check(RedDots::AchievementReached, [this] { return HasAchieveTaskReward(); });
}

// Makes sure that a saved goal exists in the table. ReceiveAchieve depends on this, because it
// finds the reward by the position of the goal.
void TaskManager::UpdateOutdatedGoals(std::vector<DBTaskProgress>& list) const
{
    for (DBTaskProgress& task : list) {
        const Ints& goals = GetDRTaskLib(task.taskId).TaskValues;
        const int goal = int(task.taskTotalProgress);
        if (Contains(goals, goal)) continue;
        // The saved goal was removed from the table: use the next higher one.
        const auto next = std::upper_bound(goals.begin(), goals.end(), goal);
        // With goals 10, 20 and 50, a saved goal of 30 becomes 50. A saved goal of 80 has no
        // higher one and falls back to the last, 50.
        task.taskTotalProgress = float(next == goals.end() ? goals.back() : *next);
    }
}

// Discards points, tasks and boxes and sets new tasks for the player's current task level. Rewards
// still waiting are lost here, so Tick calls GrantUncollected first.
void TaskManager::ReplaceTasks(Kind kind)
{
    Points(kind) = 0;
    Tasks(kind).clear();
    Boxes(kind).clear();
    const int level = The<PlayerManager>().GetPlayerInfo().TaskLevel;
    for (const int id : GetDRTaskDailyByLevel(kind, level).TaskLibIds)
        Tasks(kind).push_back(NewTask(GetDRTaskLib(id)));
    ResetBoxGoals(kind);
}

// Restores the index and the goal of each box, which may be damaged in the save.
void TaskManager::ResetBoxGoals(Kind kind)
{
    auto& boxes = Boxes(kind);
    // Fills up missing boxes and drops surplus ones, so that the index of a box always fits the
    // five goals.
    boxes.resize(5);
    // The goals are 20, 40, 60, 80 and 100. Only the state is taken from the save.
    for (int i = 0; i < 5; ++i) boxes[size_t(i)] = {i, 20 * (i + 1), boxes[size_t(i)].state};
}

void TaskManager::BeginWeek()
{
    // The next refresh ends the current day, and 6 more days complete the week. It thus ends
    // together with a daily refresh.
    m_Saved.WeekRefreshTime = The<engine::Calendar>().NextRefresh() + TimeSpan::Days(6);
    ReplaceTasks(Week);
}

// Counts calls as seconds, so it has to be called once a second for the online time to be right.
void TaskManager::Tick()
{
    // Totals the player has already reached must enter the new tasks before the save and before
    // the pages hear of the change.
    const auto finishReplacing = [this](Kind kind) {
        UpdateReachedValues(false);
        Save();
        Fire(DBTaskDailyRefreshEvent{{}, kind});
    };
    if (StartNewDay(m_Saved.DailyRefreshTime)) {
        const DBService::Transaction payment;
        // Counted before the tasks are replaced: a new task of this kind already starts at 1 for
        // today and would otherwise show 2.
        CountActions({{TaskEnum::TotalSignIn}});
        // Has to precede ReplaceTasks, which clears the list with the waiting rewards.
        GrantUncollected(Daily);
        ReplaceTasks(Daily);
        finishReplacing(Daily);
    }
    if (The<engine::Calendar>().IsPast(m_Saved.WeekRefreshTime)) {
        const DBService::Transaction payment;
        GrantUncollected(Week);
        BeginWeek();
        finishReplacing(Week);
    }
    // Every 60th call adds one to the tasks for online time.
    if (++m_Seconds < Minute) return;
    m_Seconds = 0;
    CountActions({{TaskEnum::OnLineTime}});
}

// ---- Progress

void TaskManager::CountActions(const PlayerActions& actions)
{
    bool isChanged = false;
    for (const Kind kind : {Daily, Week, Achieve}) {
        // The operator |= calls AddProgress even after an earlier change, so one action can
        // advance a daily task, a weekly task and an achievement.
        for (const PlayerAction& action : actions) isChanged |= AddProgress(kind, action);
    }
    // Runs even if no task fits the actions, because an action may have changed a total that a
    // task depends on.
    isChanged |= UpdateReachedValues(true);
    if (!isChanged) return;
    The<RedTags>().RefreshRedTag();
    SaveSoon();
}

bool TaskManager::AddProgress(Kind kind, const PlayerAction& action)
{
    auto& list = Tasks(kind);
    // Within a list, only the first fitting task that is not yet taken gets the progress.
    const auto task = std::find_if(list.begin(), list.end(), [&](const DBTaskProgress& one) {
        return one.taskState != RewardState::Taken && Fits(GetDRTaskLib(one.taskId), action);
    });
    // The check for the end must stay on the left, because the right side reads the task.
    return task != list.end() && RaiseProgress(*task, task->taskCurrentProgress + action.Value, true);
}

bool TaskManager::UpdateReachedValues(bool isAnnounced)
{
    bool isChanged = false;
    for (const Kind kind : {Daily, Week, Achieve}) {
        for (DBTaskProgress& task : Tasks(kind)) {
            // A taken task must not become ready again. For an achievement this state means that
            // its last goal is done.
            if (task.taskState == RewardState::Taken) continue;
            const DRTaskLib& row = GetDRTaskLib(task.taskId);
            // A target of 0 stands for tasks that accept anything.
            const auto reached =
                ReachedValue(row.TaskType, row.TaskRoleId.at(0) == DRTaskLib::Anything ? 0 : row.TaskRoleId.at(1));
            if (reached) isChanged |= RaiseProgress(task, float(*reached), isAnnounced);
        }
    }
    return isChanged;
}

// Adds the points and opens the boxes they now reach. From 30 points, 15 more make 45 and open the
// box at 40. Boxes already taken keep their state, so they cannot be collected twice.
void TaskManager::AddTaskActivity(Kind kind, int points)
{
    Points(kind) += points;
    for (DBTaskActivityProgress& box : Boxes(kind)) {
        if (box.state == RewardState::NotReached && box.progressValue <= Points(kind)) box.state = RewardState::Ready;
    }
}

// ---- Rewards

void TaskManager::ReceiveTaskReward(int taskType, int taskId, bool video)
{
    // The fivefold reward exists only for achievements. For daily and weekly tasks the video flag
    // has no effect.
    if (taskType == Achieve)
        ReceiveAchieve(taskId, video);
    else
        ReceiveDaily(Kind(taskType), taskId);
}

static DBTaskProgress& Find(std::vector<DBTaskProgress>& list, int taskId)
{
    const auto task = std::find_if(list.begin(), list.end(), [&](const auto& item) { return item.taskId == taskId; });
    if (task == list.end()) engine::Fail("task {0} not found, no reward granted", taskId);
    return *task;
}
// Gives the reason for a refusal, or null if the reward can be collected.
static const char* WhyNot(const DBTaskProgress& task)
{
    return task.taskState == RewardState::Taken        ? "任务奖励已领取！"
           : task.taskState == RewardState::NotReached ? "任务未完成！"
                                                       : nullptr;
}

// Pays a daily or weekly task, marks it as taken and adds its points, which can make boxes ready.
// Saving, events and popups are left to the callers, because GrantUncollected pays many items in
// one go.
CommonGetRewardFormData TaskManager::GrantReward(Kind kind, DBTaskProgress& task)
{
    const DRTaskLib& row = GetDRTaskLib(task.taskId);
    auto data = RewardUtility::ReceiveReward(row, row.TaskReward.at(0), kind == Daily ? "日常任务" : "周常任务",
                                             kind == Daily ? VipPrevilegeEnum::dailyMissionReward
                                                           : VipPrevilegeEnum::weeklyMissionReward);
    task.taskState = RewardState::Taken;
    AddTaskActivity(kind, row.TaskActivity);
    return data;
}

CommonGetRewardFormData TaskManager::GrantReward(Kind kind, DBTaskActivityProgress& box)
{
    // The reward depends on the task level at the time of collecting. The index selects its entry,
    // which is why ResetBoxGoals restores the indexes after loading.
    const DRTaskDaily& row = GetDRTaskDailyByLevel(kind, The<PlayerManager>().GetPlayerInfo().TaskLevel);
    auto data = RewardUtility::ReceiveReward(row, row.DailyActivityRewards.at(size_t(box.index)),
                                             kind == Daily ? "日常活跃度宝箱" : "周常活跃度宝箱");
    box.state = RewardState::Taken;
    return data;
}

// Pays the rewards that are ready when a day or week ends, and shows them together in one popup in
// the lobby. Tasks that were not finished give nothing.
void TaskManager::GrantUncollected(Kind kind)
{
    const bool areOpen =
        IsUnlocked(Function::Task) || The<FunctionUnlockManager>().UnlockCheck(GetDRGameBasic().TaskUnlock);
    if (!areOpen) return; // while tasks are locked, the player could not have collected anything
    std::vector<VOUIItemInfo> granted;
    const auto grantAll = [&](auto& list) {
        for (auto& item : list) {
            if (StateOf(item) != RewardState::Ready) continue;
            const auto data = GrantReward(kind, item);
            granted.insert(granted.end(), data.NewUIItemInfos->begin(), data.NewUIItemInfos->end());
        }
    };
    grantAll(Tasks(kind)); // first the tasks: their points can unlock boxes
    grantAll(Boxes(kind));
    if (granted.empty()) return;
    for (VOUIItemInfo& one : granted) one.IsVip = false; // clear the VIP mark, so that equal items are merged
    CommonGetRewardFormData popup;
    popup.OriginUIItemInfos = RewardUtility::GetRewardListExceptDuplicate(granted);
    // The number of the kind selects the title, such as "text_Task_left_1" for daily tasks.
    popup.Title = engine::Text("text_Task_left_" + std::to_string(kind));
    ShowGetRewardInLobby(std::move(popup));
}

void TaskManager::ReceiveDaily(Kind kind, int taskId)
{
    DBTaskProgress& task = Find(Tasks(kind), taskId);
    if (const char* why = WhyNot(task))
        return Fire(DBTaskDailyRewardReceiveEvent{{DBResponseResultEnum::FAILURE, why}, taskId, kind});
    // Starts only after the refusals and covers both the grant and the save.
    const DBService::Transaction transaction;
    auto data = GrantReward(kind, task);
    Save();
    // No popup is opened here: the row in TaskFrom reacts to this event and lets the items fly.
    Fire(DBTaskDailyRewardReceiveEvent{
        {DBResponseResultEnum::SUCCESS, "领取每日任务奖励成功！"}, taskId, kind, std::move(data)});
}

void TaskManager::ReceiveAchieve(int taskId, bool video)
{
    DBTaskProgress& task = Find(Tasks(Achieve), taskId);
    if (const char* why = WhyNot(task))
        return Fire(DBTaskAchieveRewardReceiveEvent{{DBResponseResultEnum::FAILURE, why}, taskId});
    const DRTaskLib& row = GetDRTaskLib(taskId);
    const Ints& goals = row.TaskValues;
    // The position of the current goal is the position of its reward: with goals 10, 20 and 50,
    // goal 20 gives step 1. It must be found before BeginNextGoal changes the goal.
    const auto step = size_t(std::find(goals.begin(), goals.end(), int(task.taskTotalProgress)) - goals.begin());
    // This is a copy, because the numbers may be multiplied below and the table row must stay as
    // it is.
    IntLists rewards = row.TaskReward.at(step);
    const DBService::Transaction transaction;
    CommonGetRewardFormData data;
    if (video) {
        // Only the last number of an entry is multiplied, so 20 becomes 100 and the numbers before
        // it stay the same.
        for (Ints& reward : rewards) reward.back() *= 5;
        data = RewardUtility::ReceiveReward(row, rewards, "成就任务5倍奖励");
        for (VOUIItemInfo& item : data.OriginUIItemInfos) item.PropSituation = PropSituation::Added;
        // The popup's second list has to be copied after the marks are set, so that both lists
        // show the items as added.
        data.NewUIItemInfos = data.OriginUIItemInfos;
    } else {
        data = RewardUtility::ReceiveReward(row, rewards, "成就任务奖励", VipPrevilegeEnum::AchievementReward);
    }
    // Follows the grant, because it moves the task to its next goal. If the progress already meets
    // that goal, the next reward can be collected at once.
    BeginNextGoal(task);
    Save();
    ShowGetReward(data);
    Fire(DBTaskAchieveRewardReceiveEvent{
        {DBResponseResultEnum::SUCCESS, "领取成就任务奖励成功!"}, taskId, std::move(data)});
}

void TaskManager::ReceiveTaskActivityReward(int taskType, int index)
{
    const Kind kind = Kind(taskType);
    const auto refuse = [&](const char* why) {
        Fire(DBTaskActivityRewardReceiveEvent{{DBResponseResultEnum::FAILURE, why}, index});
    };
    auto& boxes = Boxes(kind);
    const auto box = std::find_if(boxes.begin(), boxes.end(), [&](const auto& item) { return item.index == index; });
    // The kind is checked too, because Boxes gives the weekly boxes for an unknown kind, and one
    // of those could be found and paid.
    if ((kind != Daily && kind != Week) || box == boxes.end()) return refuse("奖励不存在！");
    if (box->state != RewardState::Ready) return refuse("当前奖励不可领取！");
    const DBService::Transaction transaction;
    auto data = GrantReward(kind, *box);
    data.PanelStatu = CommonGetRewardFormData::OffersDouble;
    data.RewardSource = kind == Daily ? "日常任务活跃度奖励双倍" : "周常任务活跃度奖励双倍";
    Save();
    ShowGetReward(data);
    Fire(DBTaskActivityRewardReceiveEvent{{DBResponseResultEnum::SUCCESS, "领取奖励成功！"}, index, std::move(data)});
}

// ---- For the pages

bool TaskManager::HasDailyTaskReward() const { return HasReadyReward(Tasks(Daily)) || HasReadyReward(Boxes(Daily)); }
bool TaskManager::HasWeekTaskReward() const { return HasReadyReward(Tasks(Week)) || HasReadyReward(Boxes(Week)); }
bool TaskManager::HasAchieveTaskReward() const { return HasReadyReward(Tasks(Achieve)); }

// Chooses the first kind with a waiting reward, in the order daily, weekly, achievements. If
// nothing is waiting, it is daily.
int TaskManager::GetShowTask() const
{
    return HasDailyTaskReward() ? Daily : HasWeekTaskReward() ? Week : HasAchieveTaskReward() ? Achieve : Daily;
}

std::vector<VOTaskProgressInfo> TaskManager::GetTaskProgressInfoList(int taskType) const
{
    std::vector<VOTaskProgressInfo> list;
    for (const DBTaskProgress& task : Tasks(Kind(taskType))) list.emplace_back(task);
    // Sorts the tasks: rewards ready to collect come first, then unfinished tasks, then rewards already collected.
    const auto rank = [](const VOTaskProgressInfo& task) {
        // Ready tasks get -1 and thus come first. The other two states sort by their own values,
        // so NotReached must stay below Taken.
        return task.TaskState == RewardState::Ready ? -1 : task.TaskState;
    };
    // Tasks with the same state keep their saved order, so that the list stays calm when it is
    // refreshed.
    std::stable_sort(list.begin(), list.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
    return list;
}

std::vector<VOTaskActivityProcess> TaskManager::GetTaskActivityProcessInfoList(int taskType) const
{
    std::vector<VOTaskActivityProcess> list;
    // Without this check, achievements would get the weekly boxes.
    if (taskType != Daily && taskType != Week) return list;
    const int level = The<PlayerManager>().GetPlayerInfo().TaskLevel;
    for (const DBTaskActivityProgress& box : Boxes(Kind(taskType))) list.emplace_back(box, taskType, level);
    return list;
}

int TaskManager::GetCurrentTaskActivity(int taskType) const
{
    return taskType == Daily  ? m_Saved.CurrentDailyTaskActivity
           : taskType == Week ? m_Saved.CurrentWeekTaskActivity
                              : -1;
}

TimeSpan TaskManager::GetWeekRefresh() const { return m_Saved.WeekRefreshTime - The<engine::Calendar>().Now(); }

// ---- Pages where tasks can be done

namespace {
struct TaskPage {
    using enum TaskEnum;
    TaskEnum First, Last;
    Jump To;
    // When it is false, the target opens on top and the task page stays open behind it.
    bool ClosesTaskPage = true; // true: opening this page closes the task page
    static const TaskPage All[];
};
// Ranges include both ends and depend on the order of TaskEnum. JumpUI takes the first range that
// fits, so overlapping entries would be decided by their position here.
const TaskPage TaskPage::All[] = {
    {AdNum, AdNum, Jump::VideoShop},
    {WeaponUp, WeaponStarUp, Jump::Roles},
    {OnLineTime, KillEliteMonster, Jump::Map},
    {Recruit, Recruit, Jump::Recruit, false},
    {DailyBook, DailyBook, Jump::Adventure},
    {StagePass, StagePass, Jump::Map},
    {HangUp, TaskEnum::OffLineReward, Jump::OffLine, false},
    {SignIn, SignIn, Jump::Signin},
    {DiamondSpend, DiamondSpend, Jump::HeroShop},
    {DiamondRecharge, DiamondRecharge, Jump::DiamondShop},
    {RoleSkillUp, RoleSkillUp, Jump::Roles},
    {TaskEnum::PlayerLevel, TaskEnum::PlayerLevel, Jump::Map},
    {TotalSignIn, TotalSignIn, Jump::Signin},
    {GetRoleNum, SpecificRolePlayNum, Jump::Roles},
    {NormalStage, NormalStage, Jump::Map},
    {DiffStage, DiffStage, Jump::HardMap},
    {ChallengeDailyBookSimple, ChallengeDailyBookHell, Jump::Adventure},
    {ShopBoxGifOpen, ShopBoxGifOpen, Jump::BoxShop},
    {ShopDiamondExchange, ShopDiamondExchange, Jump::HeroShop},
    {ShopHangupExchange, ShopHangupExchange, Jump::TrialLandShop},
    {DailyBookSweep, DailyBookSweep, Jump::Adventure},
    {CollectAirBox, CollectAirBox, Jump::Map},
    {DifficultModePassCount, DifficultModePassCount, Jump::HardMap},
    {ChallengeClimbingMode, TrialRoadPassCount, Jump::TrialLand},
    {SkillChipCount, SkillChipCount, Jump::Roles},
    {GetRelicNumber, RelicBoxOpenNumber, Jump::Relics},
    {RoleStarPhaseUp, RoleStarPhaseUp, Jump::Roles},
};
}

// Opens the page where a task of this type can be done. The result is false for a type without an
// entry; otherwise GoTo decides.
bool TaskManager::JumpUI(TaskEnum type) const
{
    const auto taskPage = std::find_if(std::begin(TaskPage::All), std::end(TaskPage::All),
                                       [&](const TaskPage& one) { return type >= one.First && type <= one.Last; });
    if (taskPage == std::end(TaskPage::All)) return false;
    // The list names the forms to close on the way. It stays empty for the entries that leave the
    // task page open.
    return GoTo(taskPage->To, taskPage->ClosesTaskPage ? std::vector{UIFormId::TaskFrom} : std::vector<UIFormId>());
}

}
